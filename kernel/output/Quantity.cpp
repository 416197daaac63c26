#include "kernel/output/Quantity.h"

#include <algorithm>

#include "kernel/model/ParallelFor.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/output/FiniteValues.h"

namespace quorvel {

namespace {

constexpr int ColumnsAtOnce = 16;  // fields lie column by column, files level by level: a tile that the cache holds

bool IsDefined(tDefinedIn where, int i, int j, int k) {
  return where == Everywhere || (where == InAir ? AirCell(i, j, k) == 1 : IsPlantCell(i, j, k));
}

}  // namespace

int tResultCells::Columns() const { return NX - 2 * border; }
int tResultCells::Rows() const { return NY - 2 * border; }

void CollectValues(const tQuantity& quantity, const tResultCells& cells, std::vector<float>& values) {
  values.resize(cells.Count());
  const int lastColumn = NX - cells.border;
  ParallelFor(cells.border + 1, NY - cells.border, [&](int j) {
    for (int first = cells.border + 1; first <= lastColumn; first += ColumnsAtOnce)
      for (int k = 1; k <= cells.levels; ++k) {
        float* value = &values[cells.Place(first, j, k)];
        for (int i = first; i <= std::min(first + ColumnsAtOnce - 1, lastColumn); ++i)
          *value++ = static_cast<float>(IsDefined(quantity.definedIn, i, j, k) ? quantity.valueAt(i, j, k)
                                                                               : quantity.elsewhere);
      }
  });
  WatchValues(values, quantity.text);
}

}  // namespace quorvel
