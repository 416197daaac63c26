#include "kernel/atmosphere/AirBorders.h"

#include <algorithm>

#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

void CopyInnerLevels(const double* from, double* to) { std::copy(from + 1, from + NZ, to + 1); }

// Both borders of one row of columns, from 1 to last. inflow is the end where the wind comes in; 0 = none.
template <class ColumnAt>
void SetRowEnds(int inflow, int last, int boundaryType, const std::vector<double>& column, const ColumnAt& columnAt) {
  const auto follow = [&](int end) { CopyInnerLevels(columnAt(end == 1 ? 2 : last - 1), columnAt(end)); };
  if (inflow == 0) {
    follow(last);
    follow(1);
    return;
  }
  const int outflow = inflow == 1 ? last : 1;
  follow(outflow);
  switch (boundaryType) {
    case 1:
      follow(inflow);
      break;
    case 2:
      CopyInnerLevels(column.data(), columnAt(inflow));
      break;
    case 3:
      CopyInnerLevels(columnAt(outflow), columnAt(inflow));
      break;
  }
}

void SetTopOfBorders(Field3<double>& field, double top) {
  for (int i = 1; i <= NX; ++i) field(i, 1, NZ) = field(i, NY, NZ) = top;
  for (int j = 1; j <= NY; ++j) field(1, j, NZ) = field(NX, j, NZ) = top;
}

}  // namespace

void SetBordersByType(Field3<double>& field, int boundaryType, const std::vector<double>& column) {
  for (int j = 1; j <= NY; ++j)
    SetRowEnds(InflowI, NX, boundaryType, column, [&](int i) { return field.Column(i, j); });
  for (int i = 1; i <= NX; ++i)
    SetRowEnds(InflowJ, NY, boundaryType, column, [&](int j) { return field.Column(i, j); });
  SetTopOfBorders(field, column[NZ]);
}

void SetBordersFromNesting(Field3<double>& field, float (tInflowProfile::*valueAt)(int level) const,
                           const std::vector<double>& column) {
  UpdateNestingInflow();
  const auto take = [&](const tInflowProfile& profile, double* column) {
    for (int k = 0; k <= NZ; ++k) column[k] = (profile.*valueAt)(k);
  };
  for (int i = 1; i <= NX; ++i) {
    take(NestStepNow.fInflowFront[i - 1], field.Column(i, 1));
    take(NestStepNow.fInflowRear[i - 1], field.Column(i, NY));
  }
  for (int j = 1; j <= NY; ++j) {
    take(NestStepNow.fInflowLeft[j - 1], field.Column(1, j));
    take(NestStepNow.fInflowRight[j - 1], field.Column(NX, j));
  }
  SetTopOfBorders(field, column[NZ]);
}

}  // namespace quorvel
