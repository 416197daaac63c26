#include "kernel/atmosphere/AirBorders.h"

#include <algorithm>

#include "kernel/model/Settings.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

void CopyInnerLevels(const double* from, double* to) { std::copy(from + 1, from + NZ, to + 1); }

// Both borders along an axis, at 1 and at last. inflow is the one where the wind comes in; 0 = none. copy(from, to)
// gives a border the values of another place, takeColumn(to) those of the column.
template <class Copy, class TakeColumn>
void SetEnds(int inflow, int last, int boundaryType, const Copy& copy, const TakeColumn& takeColumn) {
  const auto follow = [&](int end) { copy(end == 1 ? 2 : last - 1, end); };
  if (inflow == 0) {
    follow(last);
    follow(1);
    return;
  }
  const int outflow = inflow == 1 ? last : 1;
  follow(outflow);
  switch (boundaryType) {
    case OpenBorders:
      follow(inflow);
      break;
    case ForcedBorders:
      takeColumn(inflow);
      break;
    case CyclicBorders:
      copy(outflow, inflow);
      break;
  }
}

template <class Field>
void SetTopOfBorders(Field& field, double top) {
  for (int i = 1; i <= NX; ++i) field(i, 1, NZ) = field(i, NY, NZ) = top;
  for (int j = 1; j <= NY; ++j) field(1, j, NZ) = field(NX, j, NZ) = top;
}

}  // namespace

void SetBordersByType(Field3<double>& field, int boundaryType, const std::vector<double>& column) {
  const auto setEnds = [&](int inflow, int last, const auto& columnAt) {
    SetEnds(
        inflow, last, boundaryType, [&](int from, int to) { CopyInnerLevels(columnAt(from), columnAt(to)); },
        [&](int to) { CopyInnerLevels(column.data(), columnAt(to)); });
  };
  for (int j = 1; j <= NY; ++j) setEnds(InflowI, NX, [&](int i) { return field.Column(i, j); });
  for (int i = 1; i <= NX; ++i) setEnds(InflowJ, NY, [&](int j) { return field.Column(i, j); });
  SetTopOfBorders(field, column[NZ]);
}

void SetBordersOfLevel(RowField& field, int k, int boundaryType, double ofColumn) {
  const float inflow = static_cast<float>(ofColumn);
  SetEnds(
      InflowI, NX, boundaryType, [&](int from, int to) { std::copy_n(&field(from, 1, k), NY, &field(to, 1, k)); },
      [&](int to) { std::fill_n(&field(to, 1, k), NY, inflow); });
  for (int i = 1; i <= NX; ++i) {
    float* row = field.Row(i, k);
    SetEnds(
        InflowJ, NY, boundaryType, [=](int from, int to) { row[to] = row[from]; }, [=](int to) { row[to] = inflow; });
  }
}

template <class Field>
void SetBordersFromNesting(Field& field, float (tInflowProfile::*valueAt)(int level) const,
                           const std::vector<double>& column) {
  UpdateNestingInflow();
  const auto take = [&](const tInflowProfile& profile, int i, int j) {
    for (int k = 0; k <= NZ; ++k) field(i, j, k) = (profile.*valueAt)(k);
  };
  for (int i = 1; i <= NX; ++i) {
    take(NestStepNow.fInflowFront[i - 1], i, 1);
    take(NestStepNow.fInflowRear[i - 1], i, NY);
  }
  for (int j = 1; j <= NY; ++j) {
    take(NestStepNow.fInflowLeft[j - 1], 1, j);
    take(NestStepNow.fInflowRight[j - 1], NX, j);
  }
  SetTopOfBorders(field, column[NZ]);
}

template void SetBordersFromNesting(Field3<double>&, float (tInflowProfile::*)(int) const, const std::vector<double>&);
template void SetBordersFromNesting(RowField&, float (tInflowProfile::*)(int) const, const std::vector<double>&);

}  // namespace quorvel
