#include "kernel/surfaces/GridLogic.h"

#include <algorithm>

#include "kernel/surfaces/Buildings.h"

namespace quorvel {

namespace {

constexpr tGridCell StepOf[] = {{1, 0, 0}, {0, -1, 0}, {-1, 0, 0}, {0, 1, 0}, {0, 0, -1}, {0, 0, 1}};  // by tViewDir

}  // namespace

tGridCell2D ClampToModelArea2D(tGridCell2D column) {
  return {std::clamp(column.i, 1, NX), std::clamp(column.j, 1, NY)};
}

int GetKIndexOfHeight(double height) {
  if (height <= 0) return 0;
  for (int k = 1; k <= NZ + 1; ++k)
    if (ZFace[k - 1] < height && height <= ZFace[k]) return k;
  return 0;
}

void SetTerrainCell(int i, int j, int k) { AirCell(i, j, k) = 0, CellKind(i, j, k) = 1; }
void SetBuildingCell(int i, int j, int k) { AirCell(i, j, k) = 0, CellKind(i, j, k) = 2; }

tGridCell CellBehindWall(tGridCell free, int viewDir) {
  const tGridCell step = StepOf[viewDir];
  return {free.i - step.i, free.j - step.j, free.k - step.k};
}

tGridCell CellOfWallFace(tGridCell free, int viewDir) {
  const tGridCell behind = CellBehindWall(free, viewDir);
  return {std::max(free.i, behind.i), std::max(free.j, behind.j), std::max(free.k, behind.k)};
}

bool HasBuildingNeighbour(int i, int j, int k, int side) {
  if (side < ViewEast || side > ViewUp || IsOutsideModelArea(i, j, k) || AirCell(i, j, k) != 1) return false;
  const tGridCell n = CellBehindWall({i, j, k}, side);
  return n.i > 1 && n.i <= NX && n.j > 1 && n.j <= NY && n.k > 0 && n.k <= NZ && IsBuildingCell(n.i, n.j, n.k);
}

tGridCell GetFaceNeighbour(const tGridCell& cell, int direction) {
  return {cell.i - (direction == 0), cell.j - (direction == 1), cell.k - (direction == 2)};
}

int GetFaceWallDBIndex(const tGridCell& cell, int direction) {
  switch (direction) {
    case 0:
      return WallDBIndexX(cell.i, cell.j, cell.k);
    case 1:
      return WallDBIndexY(cell.i, cell.j, cell.k);
    case 2:
      return WallDBIndexZ(cell.i, cell.j, cell.k);
  }
  return -1;
}

int GetFaceWallElementIndex(const tGridCell& cell, int direction) {
  switch (direction) {
    case 0:
      return WallElementIndexX(cell.i, cell.j, cell.k);
    case 1:
      return WallElementIndexY(cell.i, cell.j, cell.k);
    case 2:
      return WallElementIndexZ(cell.i, cell.j, cell.k);
  }
  return -1;
}

float GetFaceArea(const tGridCell& cell, int direction) {
  switch (direction) {
    case 0:
      return static_cast<float>(DY[cell.j] * DZ[cell.k]);
    case 1:
      return static_cast<float>(DX[cell.i] * DZ[cell.k]);
    case 2:
      return static_cast<float>(DX[cell.i] * DY[cell.j]);
  }
  return -1;
}

// PENDING
bool IsPlantCell(int, int, int) { return false; }
int GetFaceSingleWallMaterialIndex(const tGridCell&, int) { return 0; }
void AssignWallMaterials(int, int, int, const std::string&, const std::string&, const std::string&, bool) {}
void AssignGreeningMaterials(int, int, int, const std::string&, const std::string&, const std::string&) {}

}  // namespace quorvel
