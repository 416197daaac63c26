#include "kernel/surfaces/buildings/WallFaces.h"

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

Field2<std::vector<WallFace>> WallFacesOfColumn;

namespace {

constexpr const Field3<double>* Distances[] = {&DistXMinus, &DistYPlus, &DistXPlus,
                                               &DistYMinus, &DistZPlus, &DistZMinus};  // by tViewDir

void AddWallFaces(const tGridCell& cell, std::vector<WallFace>& faces) {
  for (const tViewDir side : {ViewEast, ViewWest, ViewNorth, ViewSouth, ViewUp, ViewDown}) {
    const int element = WallElementAtSide(cell, side), axis = FaceOfViewDir(side);
    const bool liesOnGround = side == ViewUp && IsTerrainCell(cell.i, cell.j, cell.k - 1);
    if (element < 0 || liesOnGround) continue;
    const double distance = (*Distances[side])(cell.i, cell.j, cell.k);
    faces.push_back({element, cell.k, axis, distance, GetSizeAcrossFace(cell, axis)});
  }
}

}  // namespace

bool HasWallAtSide(const tGridCell& cell, tViewDir side) {
  const tGridCell behind = CellBehindWall(cell, side), face = CellOfWallFace(cell, side);
  return IsBuildingCell(behind.i, behind.j, behind.k) ||
         FaceFields[FaceOfViewDir(side)].SingleWall(face.i, face.j, face.k);
}

int WallElementAtSide(const tGridCell& cell, tViewDir side) {
  return HasWallAtSide(cell, side) ? WallElementOnFace(CellOfWallFace(cell, side), side) : Missing;
}

int WallElementOnFace(const tGridCell& cell, int viewDir) {
  // The face names its last element. One on the other side stands right before it.
  const int last = GetFaceWallElementIndex(cell, FaceOfViewDir(viewDir));
  if (last <= 0 || WallElements[last].ViewDir == viewDir) return last;
  const TBuildingWall& other = WallElements[last - 1];
  return other.WallCell == cell && other.ViewDir == viewDir ? last - 1 : last;
}

void FindWallFaces() {
  WallFacesOfColumn.Fill({});
  for (int i = 2; i < NX; ++i)
    for (int j = 2; j < NY; ++j)
      for (int k = 1; k < NZ; ++k)
        if (AirCell(i, j, k)) AddWallFaces({i, j, k}, WallFacesOfColumn(i, j));
}

int GetFaceSingleWallMaterialIndex(const tGridCell& cell, int direction) {
  return SingleWallDB.Data[GetFaceWallDBIndex(cell, direction)].MaterialIndex;
}

}  // namespace quorvel
