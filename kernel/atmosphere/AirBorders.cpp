#include "kernel/atmosphere/AirBorders.h"

#include <algorithm>

#include "kernel/model/Settings.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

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

template <class Field>
void SetBordersByType(Field& field, int boundaryType, const std::vector<double>& column) {
  // A solid cell has nothing to give: the air beside it takes that above it.
  const auto copy = [&](int fromI, int fromJ, int i, int j) {
    auto above = field(fromI, fromJ, NZ);
    for (int k = NZ - 1; k >= 1; --k) {
      const auto beside = field(fromI, fromJ, k);
      if (AirCell(fromI, fromJ, k)) above = beside;
      field(i, j, k) = AirCell(i, j, k) ? above : beside;
    }
  };
  const auto take = [&](int i, int j) {
    for (int k = 1; k < NZ; ++k) field(i, j, k) = column[k];
  };
  for (int j = 1; j <= NY; ++j)
    SetEnds(
        InflowI, NX, boundaryType, [&](int from, int to) { copy(from, j, to, j); }, [&](int to) { take(to, j); });
  for (int i = 1; i <= NX; ++i)
    SetEnds(
        InflowJ, NY, boundaryType, [&](int from, int to) { copy(i, from, i, to); }, [&](int to) { take(i, to); });
  SetTopOfBorders(field, column[NZ]);
}

template void SetBordersByType(Field3<double>&, int, const std::vector<double>&);
template void SetBordersByType(RowField&, int, const std::vector<double>&);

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

bool HasSolidBorders() {
  const auto isSolid = [](int i, int j) {
    return std::ranges::count(AirCell.Column(i, j) + 1, AirCell.Column(i, j) + NZ, 0) > 0;
  };
  for (int j = 1; j <= NY; ++j)
    for (const int i : {1, 2, NX - 1, NX})
      if (isSolid(i, j)) return true;
  for (int i = 1; i <= NX; ++i)
    for (const int j : {1, 2, NY - 1, NY})
      if (isSolid(i, j)) return true;
  return false;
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
