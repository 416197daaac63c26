#include "kernel/surfaces/GridLogic.h"

#include <algorithm>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Log.h"
#include "kernel/surfaces/Buildings.h"

namespace quorvel {

namespace {

bool IsFace(int direction) { return direction >= 0 && direction <= 2; }

constexpr const char* FaceName[] = {" (X Wall)", " (Y Wall)", " (Z Wall)"};

std::string Quoted(const std::string& text) { return '"' + text + '"'; }

// Record of a wall; of the default item when there is no such wall.
int WallIndexOrDefault(const std::string& id, int direction, bool isSingleWall) {
  const tQuorvelDB& database = isSingleWall ? static_cast<tQuorvelDB&>(SingleWallDB) : WallDB;
  const int index = database.GetDBIndexbyID(id);
  if (index != Missing) return index;
  PostLogLine((isSingleWall ? " Undefined SingleWall material " : " Undefined Wall material ") + Quoted(id) +
                  FaceName[direction] + ". Replacing with -00 Default Item",
              fStError);
  return std::max(0, database.GetDBIndexbyID("000000"));  // without a default item the first record stands in
}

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

int GetFaceSingleWallMaterialIndex(const tGridCell& cell, int direction) {
  return SingleWallDB.Data[GetFaceWallDBIndex(cell, direction)].MaterialIndex;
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

void AssignWallMaterials(int i, int j, int k, const std::string& idX, const std::string& idY, const std::string& idZ,
                         bool isSingleWall) {
  const std::string* const ids[] = {&idX, &idY, &idZ};
  for (int direction = 0; direction < 3; ++direction) {
    const auto& face = FaceFields[direction];
    if (!ids[direction]->empty()) {
      face.WallDBIndex(i, j, k) =
          static_cast<std::int16_t>(WallIndexOrDefault(*ids[direction], direction, isSingleWall));
      face.SingleWall(i, j, k) = isSingleWall;
    }
    HasSingleWalls = HasSingleWalls || face.SingleWall(i, j, k);
  }
}

void AssignGreeningMaterials(int i, int j, int k, const std::string& idX, const std::string& idY,
                             const std::string& idZ) {
  const std::string* const ids[] = {&idX, &idY, &idZ};
  for (int direction = 0; direction < 3; ++direction) {
    const std::string& id = *ids[direction];
    if (id.empty()) continue;
    const auto& face = FaceFields[direction];
    const auto deleteGreening = [&](const char* reason) {
      PostLogLine(reason + Quoted(id) + (direction == 2 ? " (Z Roof)" : FaceName[direction]) + ". Deleting Greening",
                  fStError);
      return Missing;
    };
    int greening = GreeningDB.GetDBIndexbyID(id);
    if (greening == Missing) greening = deleteGreening(" Undefined Greening material ");
    if (face.WallDBIndex(i, j, k) == Missing) greening = deleteGreening(" Greening defined without wall ID ");
    face.GreeningDBIndex(i, j, k) = static_cast<std::int16_t>(greening);
  }
}

}  // namespace quorvel
