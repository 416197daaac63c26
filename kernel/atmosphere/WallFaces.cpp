#include "kernel/atmosphere/WallFaces.h"

namespace quorvel {

int NextCellBesideSolid(int i, int j, int k) {
  const auto *air = AirCell.Column(i, j);
  const auto *west = AirCell.Column(i - 1, j), *east = AirCell.Column(i + 1, j);
  const auto *south = AirCell.Column(i, j - 1), *north = AirCell.Column(i, j + 1);
  const auto isAmidAir = [&] { return west[k] & east[k] & south[k] & north[k] & air[k - 1] & air[k + 1]; };
  while (k < NZ && (!air[k] || (isAmidAir() && !HasSingleWalls))) ++k;
  return k;
}

}  // namespace quorvel
