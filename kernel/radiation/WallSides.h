#pragma once

#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/GridLogic.h"

namespace quorvel {

// A wall that an air cell touches: where its view and its radiation are kept, and where it looks to.
struct tWallSide {
  tGridCell cell;  // for buildings the cell that carries the face, for single walls the air cell itself
  int face;        // of that cell: 0 = x, 1 = y, 2 = z; 3 to 5 = its upper ones, which only single walls use
  int viewDir;     // tViewDir

  // A roof, or a wall above or below the air cell: what it receives is what the cell gets from that half of the sphere.
  bool SharesHemisphere(const tGridCell& airCell) const { return viewDir >= ViewDown && cell == airCell; }
};

// Calls visit(side) for every building face and single wall around an air cell.
template <class Visit>
void ForEachWallSide(int i, int j, int k, const Visit& visit) {
  const tGridCell here{i, j, k};
  for (int viewDir = ViewEast; viewDir <= ViewUp; ++viewDir)
    if (HasBuildingNeighbour(i, j, k, viewDir))
      visit(tWallSide{CellOfWallFace(here, viewDir), FaceOfViewDir(viewDir), viewDir});
  if (!HasSingleWalls) return;
  if (SingleWallX(i, j, k)) visit(tWallSide{here, 0, ViewEast});
  if (SingleWallY(i, j, k)) visit(tWallSide{here, 1, ViewNorth});
  if (SingleWallZ(i, j, k)) visit(tWallSide{here, 2, ViewUp});
  if (i < NX && SingleWallX(i + 1, j, k)) visit(tWallSide{here, 3, ViewWest});
  if (j < NY && SingleWallY(i, j + 1, k)) visit(tWallSide{here, 4, ViewSouth});
  if (k < NZ && SingleWallZ(i, j, k + 1)) visit(tWallSide{here, 5, ViewDown});
}

}  // namespace quorvel
