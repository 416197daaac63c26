#include "kernel/setup/WallLogic.h"

#include <cmath>
#include <set>
#include <string>

#include "common/database/WallRecords.h"
#include "common/text/Numbers.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/surfaces/buildings/BuildingWall.h"

namespace quorvel {

namespace {

// The wall of a building cell against the cell across its lower face is inside a building.
bool IsInternalWall(const tGridCell& cell, int direction) {
  if (GetFaceWallDBIndex(cell, direction) == Missing) return false;
  const tGridCell n = GetFaceNeighbour(cell, direction);
  if (IsBuildingCell(n.i, n.j, n.k) && !FaceFields[direction].SingleWall(cell.i, cell.j, cell.k)) return true;
  return direction == 2 && cell.k == 1 && IsBuildingCell(cell.i, cell.j, 2);  // a floor on the ground
}

// Gives the wall that looks into a free cell the first construction of the database when it has none.
void CreateMissingWalls(const tGridCell& free, int viewDir) {
  static constexpr const char* Name[] = {"East", "South", "West", "North", "Downward", "Upward"};  // by tViewDir
  const tGridCell cell = CellOfWallFace(free, viewDir);
  std::int16_t& wall = FaceFields[FaceOfViewDir(viewDir)].WallDBIndex(cell.i, cell.j, cell.k);
  if (wall != Missing) return;
  PostLogLine(" Logic Error: A wall is required at " + CellText(cell) + " Type: " + Name[viewDir] +
                  " but does not exist. Quorvel have created and linked it to WallMaterial #0 ",
              fStSmallError);
  wall = 0;
}

bool IsCaptured(int i, int j, int k) {
  return AirCell(i, j, k) && !AirCell(i - 1, j, k) && !AirCell(i + 1, j, k) && !AirCell(i, j - 1, k) &&
         !AirCell(i, j + 1, k);
}

}  // namespace

void RemoveInternalWalls() {
  PostLogLine("*");
  PostLogLine("$$ Removing non-required internal building walls..");
  for (int i = 1; i <= NX - 1; ++i)
    for (int j = 1; j <= NY - 1; ++j)
      for (int k = 1; k <= NZ; ++k) {
        if (!IsBuildingCell(i, j, k)) continue;
        for (int direction = 0; direction < 3; ++direction)
          if (IsInternalWall({i, j, k}, direction)) {
            FaceFields[direction].WallDBIndex(i, j, k) = Missing;
            FaceFields[direction].GreeningDBIndex(i, j, k) = Missing;
          }
      }
}

void CheckWallLogic() {
  PostLogLine("*");
  PostLogLine("$$ Cross-checking wall logic and wall DB linking...");
  for (int i = 2; i <= NX - 1; ++i)
    for (int j = 2; j <= NY - 1; ++j)
      for (int k = 1; k <= NZ - 1; ++k) {
        if (!AirCell(i, j, k)) continue;
        for (const int viewDir : {ViewEast, ViewWest, ViewNorth, ViewSouth, ViewUp, ViewDown}) {
          const tGridCell n = CellBehindWall({i, j, k}, viewDir);
          if (IsBuildingCell(n.i, n.j, n.k)) CreateMissingWalls({i, j, k}, viewDir);
        }
      }
}

void CheckMaterialShares() {
  constexpr float tolerance = 0.01f;
  std::set<const tMaterialDataRec*> surfaces;
  for (const TBuildingWall& wall : WallElements) surfaces.insert(&wall.GetLayerMaterial(0));
  for (const tMaterialDataRec* material : surfaces) {
    const float sum = material->absorption + material->transmission + material->reflection;
    if (std::abs(sum - 1) > tolerance + CompareEpsilon)
      PostLogLine("** MATERIAL " + material->ID + ": Absorption, Transmission and Reflection sum to " +
                      FixedText(sum, 2) + " instead of 1. Each is used as it stands",
                  fStWarning);
  }
}

bool CheckCapturedPoints() {
  bool found = false;
  for (int k = 1; k <= NZ - 1; ++k)
    for (int i = 2; i <= NX - 1; ++i)
      for (int j = 2; j <= NY - 1; ++j) {
        if (!IsCaptured(i, j, k)) continue;
        found = true;
        PostLogLine("$$ Warning in Grid: Captured Point at " + CellText(i, j, k) + " !");
      }
  return found;
}

}  // namespace quorvel
