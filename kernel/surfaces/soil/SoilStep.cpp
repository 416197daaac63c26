#include <algorithm>
#include <atomic>
#include <cmath>
#include <limits>
#include <string>
#include <thread>
#include <vector>

#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/surfaces/soil/SoilModel.h"
#include "kernel/surfaces/soil/SoilStrip.h"

namespace quorvel {

namespace {

std::vector<SoilStrip> Strips;  // one for each thread, kept between the steps

// The threads take the strips in their order. With its heat, a strip stays behind the one before it: a column needs the
// new values of the row before its own, which must have read the old ones. The strip that another waits for is always
// under way.
void AdvanceStrips(double dt, double rain) {
  constexpr int piece = 4;  // diagonals between two looks at the strip before
  const int strips = (NX + SoilStrip::Rows - 1) / SoilStrip::Rows, diagonals = NY + SoilStrip::Rows - 1;
  const int threads = std::min(ActiveThreads(), strips);
  Strips.resize(threads);
  std::vector<std::atomic<int>> done(strips);  // diagonals
  std::atomic<int> next = 0;
  ParallelFor(0, threads - 1, [&](int thread) {
    SoilStrip& strip = Strips[thread];
    strip.StartStep(dt, rain);
    for (int s; (s = next++) < strips;) {
      strip.AdvanceWater(1 + s * SoilStrip::Rows);
      for (int start = 1; start <= diagonals; start += piece) {
        const int end = std::min(start + piece - 1, diagonals), needed = std::min(end + SoilStrip::Rows - 1, diagonals);
        if (s > 0)
          while (done[s - 1] < needed) std::this_thread::yield();
        for (int diagonal = start; diagonal <= end; ++diagonal) strip.AdvanceHeat(diagonal);
        done[s] = end;
      }
    }
  });
}

void ReportLayersWithoutPores() {
  const auto withoutPores = [](const tSoilDataRec& soil) { return soil.versiegelung == NaturalSoil && soil.ns <= 0; };
  const auto& soils = SoilDB.Data;
  if (std::none_of(soils.begin(), soils.begin() + SoilDB.NumDBUsed, withoutPores)) return;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= SoilLayers; ++k)
        if (withoutPores(SoilOfLayer(i, j, k)))
          PostLogLine("Error: Saturation humidity soil = 0 at " + CellText(i, j, k), fStError);
}

}  // namespace

void CalcSoil(double dt) {
  ReportLayersWithoutPores();
  AdvanceStrips(dt, ForcePrecip ? GetForcedPrecipitation(dt) / dt : 0);
  MaxDeltaTSoil = MaxDeltaQSoil = 0;
  for (const SoilStrip& strip : Strips) {
    MaxDeltaTSoil = LargerChange(strip.LargestHeatChange, MaxDeltaTSoil);
    MaxDeltaQSoil = LargerChange(strip.LargestWaterChange, MaxDeltaQSoil);
  }
  for (double* change : {&MaxDeltaTSoil, &MaxDeltaQSoil})
    if (!std::isfinite(*change)) *change = std::numeric_limits<double>::infinity();
}

}  // namespace quorvel
