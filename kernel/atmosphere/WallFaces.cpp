#include "kernel/atmosphere/WallFaces.h"

#include "kernel/runcontrol/state/Constants.h"

namespace quorvel {

namespace {

constexpr const Field3<double>* Distances[] = {&DistXMinus, &DistYPlus, &DistXPlus,
                                               &DistYMinus, &DistZPlus, &DistZMinus};  // by tViewDir

}  // namespace

bool HasWallAtSide(const tGridCell& cell, tViewDir side) {
  const tGridCell behind = CellBehindWall(cell, side), face = CellOfWallFace(cell, side);
  return IsBuildingCell(behind.i, behind.j, behind.k) ||
         FaceFields[FaceOfViewDir(side)].SingleWall(face.i, face.j, face.k);
}

int WallElementAtSide(const tGridCell& cell, tViewDir side) {
  return HasWallAtSide(cell, side) ? GetFaceWallElementIndex(CellOfWallFace(cell, side), FaceOfViewDir(side)) : Missing;
}

double DistanceToSide(const tGridCell& cell, tViewDir side) { return (*Distances[side])(cell.i, cell.j, cell.k); }

}  // namespace quorvel
