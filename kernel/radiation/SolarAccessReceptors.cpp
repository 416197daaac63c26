#include <cstdio>
#include <vector>

#include "common/system/Files.h"
#include "common/text/Numbers.h"
#include "common/workspace/Installation.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"
#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/SolarAccess.h"
#include "kernel/runcontrol/state/Clock.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Log.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/runcontrol/state/RunInfo.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/setup/Plants.h"
#include "kernel/setup/Terrain.h"

namespace quorvel {

namespace {

constexpr int Days = 365, StepsPerDay = 144;
constexpr float PointShaded = -997, SunDown = -994;

// The direct sun of a year by day and step: percent of the beam on the surface, or one of the marks above.
using tSunSeries = std::vector<float>;

// The cell above the roof or the ground of the receptor's column.
int SurfaceLevel(const tReceptor& receptor) {
  const auto& [name, i, j] = receptor;
  return (BuildingHeight(i, j) != 0 ? BuildingTopLevel(i, j) : TerrainLevel(i, j)) + 1;
}

float SunAt(const tReceptor& receptor, const tSunVector& sun) {
  if (sun.height <= 0) return SunDown;
  const auto& [name, i, j] = receptor;
  const tRayPath toSun(SurfaceLevel(receptor), {sun.height, sun.azimuth});
  const double transmission = TraceRayTransmission(toSun, i, j, DirectSunMode());
  return transmission < ShadeLimit ? PointShaded : float(LambertFactorOfColumn(i, j, sun) * 100 * transmission);
}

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

// In the exponent notation that the readers of the file know: " 2.00000000000000E+0000".
std::string ExponentText(double value) {
  char mantissa[40];
  std::snprintf(mantissa, sizeof mantissa, "%.14E", value);
  std::string text = mantissa;
  text.insert(text.find('E') + 2, "00");
  return std::string(text.size() < 23 ? 23 - text.size() : 0, ' ') + text;
}

std::vector<std::string> InformationLines(const std::string& title) {
  const std::string rotation = FixedText(ModelRotation, 2, 2);
  return {"\\ Type of .SD-Filei (1=XY-Grid 2=XY-Diagram 3=Horizont 4=Building analysis 5=Text format)",
          "2",
          "\\ Number of Grids X and Y",
          "365  {= days}",
          "144  {= 24 h with dt 10 min}",
          "\\ Grid resolution in m",
          ExponentText(GridSpacingX),
          "\\ Min and max of data ",
          "0",
          "100",
          "\\ Title ",
          title,
          "\\ Title data key ",
          "Direct radiation",
          "\\ Data unit ",
          "%",
          "\\ Simulation date (optional)",
          " ",
          "\\ Simulation time (optional)",
          " ",
          " \\ Rotation out of grid north",
          rotation,
          "\\ -----------------------------------------------------------",
          rotation,
          "\\ created with " + ProductBanner};
}

}  // namespace

void CalcSolarAccessReceptors() {
  if (!OutputSolarAccess || ReceptorList.empty()) return;
  const std::vector<tSunSeries> series = CalcSolarPointAnalysis();
  for (std::size_t r = 0; r < series.size(); ++r) {
    const auto& [name, i, j] = ReceptorList[r];
    const std::string fileName = OutputBaseName + "_SAPOINT at " + name;
    const std::string title = "Solar analysis at receptor " + name + " (" + IntText(i) + "," + IntText(j) + ")";
    WriteResultFile(SolarAccessFolder, fileName + ".SD", [&](const std::string& path) {
      WriteFileBytes(path, {reinterpret_cast<const char*>(series[r].data()), series[r].size() * sizeof(float)});
    });
    WriteResultFile(SolarAccessFolder, fileName + ".SI",
                    [&](const std::string& path) { WriteTextLines(path, InformationLines(title)); });
  }
}

}  // namespace quorvel
