#include "common/database/PlantRecords.h"

#include <algorithm>

namespace quorvel {

TLADMatrixDyn::TLADMatrixDyn(const TLADMatrixDyn& from) : Field3(from.SizeI(), from.SizeJ(), from.SizeK()) {
  for (int i = 0; i < SizeI(); ++i)
    for (int j = 0; j < SizeJ(); ++j) std::copy_n(from.Column(i, j), SizeK(), Column(i, j));
}

bool TLADMatrixDyn::operator==(const TLADMatrixDyn& other) const {
  if (SizeI() != other.SizeI() || SizeJ() != other.SizeJ() || SizeK() != other.SizeK()) return false;
  for (int i = 0; i < SizeI(); ++i)
    for (int j = 0; j < SizeJ(); ++j)
      if (!std::equal(Column(i, j), Column(i, j) + SizeK(), other.Column(i, j))) return false;
  return true;
}

double MatrixCells(int xyCells, int zCells) {
  constexpr double mostOfPlant = 2e7;
  constexpr int perLine = 16;  // a column begins a new line of the cache
  if (xyCells < 1 || zCells < 1) return 0;
  const double cells = 1.0 * xyCells * xyCells * ((zCells - 1) / perLine + 1) * perLine;
  return cells > mostOfPlant ? 0 : cells;
}

}  // namespace quorvel
