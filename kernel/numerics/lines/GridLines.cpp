#include "kernel/numerics/lines/GridLines.h"

#include <algorithm>
#include <memory>

#include "kernel/model/grid/Grid.h"

namespace quorvel {

Field3<double> AdiNew, AdiRateA;
Field3<double> AdiCoefSouth, AdiCoefCentreY, AdiCoefNorth;
Field3<double> AdiCoefBelow, AdiCoefCentreZ, AdiCoefAbove;

namespace {

constexpr Field3<double>* WorkFields[] = {&AdiNew,       &AdiRateA,     &AdiCoefSouth,   &AdiCoefCentreY,
                                          &AdiCoefNorth, &AdiCoefBelow, &AdiCoefCentreZ, &AdiCoefAbove};

}  // namespace

void AllocateLineWorkFields() {
  for (auto* field : WorkFields) field->Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
}

void ResetLineWorkFields() {
  for (auto* field : WorkFields) field->Fill(0);
}

GridLines& GridLines::OfThisThread() {
  thread_local std::unique_ptr<GridLines> lines;
  const int longest = std::max({NXAlloc, NYAlloc, NZAlloc}) + 1, levels = NZAlloc + 1;
  if (!lines || lines->longest_ != longest || lines->levels_ != levels) lines.reset(new GridLines(longest, levels));
  return *lines;
}

GridLines::GridLines(int longest, int levels)
    : longest_(longest),
      levels_(levels),
      rows_(4 + WorkRows, levels),
      equations_{&rows_(0, 0), &rows_(1, 0), &rows_(2, 0), &rows_(3, 0)},
      batches_(RowsTogether, LineBatch(longest, levels)),
      tile_(levels) {}

void GridLines::SetEnd(const LineEnd& end, Range levels, double* inner) const {
  for (int k = levels.first; k <= levels.last; ++k) {
    equations_.diagonal[k] = 1;
    inner[k] = end.followsNeighbour ? -1 : 0;
    equations_.rhs[k] = end.values ? end.values[k] : 0;
  }
}

}  // namespace quorvel
