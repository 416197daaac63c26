#include "kernel/radiation/ViewScape.h"

#include <string>

#include "common/text/Numbers.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/radiation/RayTracer.h"

namespace quorvel {

namespace {

// Brings the sum of the shares to 1: all that are seen at all change by the same amount.
void NormalizeViewshed(tViewScapeRecord& view) {
  const auto members = {&view.Sky, &view.Soil, &view.Vegetation, &view.Building};
  const auto sum = [&] { return view.Sky + view.Soil + view.Vegetation + view.Building; };
  int positive = 0;
  for (const double* share : members) positive += *share > 0;
  view.Sum = sum();
  if (view.Sum == 0 || positive == 0) return;
  const double excess = (view.Sum - 1) / positive;
  for (double* share : members)
    if (*share > 0) *share -= excess;
  view.Sum = sum();
}

void LookFromLevel(const tReceptor& receptor, int k, tZadiRuzevColumnHires& column) {
  static const tViewRings rings = MakeViewRings(1, 1);
  const auto& [name, i, j] = receptor;
  const bool isAir = AirCell(i, j, k) == 1;
  ParallelForUneven(0, tZadiRuzevColumnHires::Rings - 1, [&](int ring) {
    const int directions = static_cast<int>(rings[ring].size());
    int slot = (tZadiRuzevColumnHires::Slots - directions) / 2;
    for (const tTraceAngle& direction : rings[ring]) {
      tViewScapeRecord& view = column(ring, slot++, k);
      view = {};
      if (!isAir) continue;
      static_cast<tUpperViewshed&>(view) = TraceRayViewshed(tRayPath(k, direction), i, j);
      NormalizeViewshed(view);
    }
  });
}

}  // namespace

tZadiRuzevColumnHires::tZadiRuzevColumnHires(int levels) : records_(std::size_t(levels + 1) * Rings * Slots) {
  for (auto& record : records_) record.Sum = Missing;
}

tZadiRuzevColumnHires CalcViewScape(const tReceptor& receptor) {
  tZadiRuzevColumnHires column(NZ);
  for (int k = 1; k <= NZ; ++k) {
    ShowHeader3("Working on Receptor  " + receptor.name + ": " + FixedText(100.0 * (k - 1) / NZ, 0) + "% ...");
    LookFromLevel(receptor, k, column);
  }
  return column;
}

}  // namespace quorvel
