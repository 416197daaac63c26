#include "kernel/model/grid/GridLogic.h"

#include <algorithm>

#include "kernel/model/fields/FaceFields.h"

namespace quorvel {

namespace {

bool IsFace(int direction) { return direction >= 0 && direction <= 2; }

}  // namespace

tGridCell2D ClampToModelArea2D(tGridCell2D column) {
  return {std::clamp(column.i, 1, NX), std::clamp(column.j, 1, NY)};
}

int GetKIndexOfHeight(double height) {
  if (height <= 0) return 0;
  const auto end = ZFace.begin() + NZ + 2;
  const auto face = std::lower_bound(ZFace.begin() + 1, end, height);
  return face == end ? 0 : static_cast<int>(face - ZFace.begin());
}

void SetTerrainCell(int i, int j, int k) { AirCell(i, j, k) = 0, CellKind(i, j, k) = 1; }
void SetBuildingCell(int i, int j, int k) { AirCell(i, j, k) = 0, CellKind(i, j, k) = 2; }

void CloseFaces(int i, int j, int k) {
  FaceOpenX(i, j, k) = FaceOpenY(i, j, k) = FaceOpenZ(i, j, k) = 0;
  FaceOpenX(i + 1, j, k) = FaceOpenY(i, j + 1, k) = FaceOpenZ(i, j, k + 1) = 0;
}

int RoofOrGroundLevel(int i, int j) {
  return BuildingHeight(i, j) == 0 ? TerrainLevel(i, j) : std::max(TerrainLevel(i, j), BuildingTopLevel(i, j));
}

bool HasBuildingNeighbour(int i, int j, int k, int side) {
  if (side < ViewEast || side > ViewUp || IsOutsideModelArea(i, j, k) || AirCell(i, j, k) != 1) return false;
  const tGridCell n = CellBehindWall({i, j, k}, side);
  return !IsOutsideModelArea(n.i, n.j, n.k) && IsBuildingCell(n.i, n.j, n.k);
}

tGridCell GetFaceNeighbour(const tGridCell& cell, int direction) {
  return {cell.i - (direction == 0), cell.j - (direction == 1), cell.k - (direction == 2)};
}

int GetFaceWallDBIndex(const tGridCell& cell, int direction) {
  return IsFace(direction) ? FaceFields[direction].WallDBIndex(cell.i, cell.j, cell.k) : -1;
}

int GetFaceWallElementIndex(const tGridCell& cell, int direction) {
  return IsFace(direction) ? FaceFields[direction].WallElementIndex(cell.i, cell.j, cell.k) : -1;
}

double GetFaceArea(const tGridCell& cell, int direction) {
  switch (direction) {
    case 0:
      return DY[cell.j] * DZ[cell.k];
    case 1:
      return DX[cell.i] * DZ[cell.k];
    case 2:
      return DX[cell.i] * DY[cell.j];
  }
  return -1;
}

double GetSizeAcrossFace(const tGridCell& cell, int direction) {
  return direction == 0 ? DX[cell.i] : direction == 1 ? DY[cell.j] : DZ[cell.k];
}

}  // namespace quorvel
