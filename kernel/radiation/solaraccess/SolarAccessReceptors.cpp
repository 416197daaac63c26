#include <vector>

#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/SunIncidence.h"
#include "kernel/radiation/solaraccess/SolarAccess.h"
#include "kernel/surfaces/plants/Seasons.h"

namespace quorvel {

namespace {

constexpr int Days = 365, StepsPerDay = 144;

float SunAt(const tReceptor& receptor, const tSunVector& sun) {
  if (sun.height <= 0) return SunDown;
  const auto& [name, i, j] = receptor;
  const tRayPath toSun(RoofOrGroundLevel(i, j) + 1, {sun.height, sun.azimuth});
  const double transmission = TraceRayTransmission(toSun, i, j, DirectSunMode());
  return transmission < ShadeLimit ? PointShaded : float(LambertFactorOfColumn(i, j, sun) * 100 * transmission);
}

}  // namespace

// The leaves change with the season, so all receptors go through the year together.
std::vector<tSunSeries> CalcSolarPointAnalysis() {
  std::vector<tSunSeries> series(ReceptorList.size(), tSunSeries(Days * StepsPerDay));
  for (int day = 0; day < Days; ++day) {
    const DateTime midnight = MakeDateTime(ClockYear, 1, 1) + std::chrono::days(day);
    ApplySeasonalLAD(midnight);
    RayGrid.Update();
    for (std::size_t r = 0; r < series.size(); ++r) {
      ShowHeader3("Calculating point analysis for " + ReceptorList[r].name + "...");
      ParallelFor(0, StepsPerDay - 1, [&](int step) {
        const tSunVector sun = CalcSunPosition(midnight + step * std::chrono::minutes(10));
        series[r][day * StepsPerDay + step] = SunAt(ReceptorList[r], sun);
      });
    }
  }
  ApplySeasonalLAD(ModelDateTime);
  return series;
}

}  // namespace quorvel
