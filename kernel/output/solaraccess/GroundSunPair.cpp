#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/solaraccess/SolarAccessFiles.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/radiation/solaraccess/SolarAccess.h"

namespace quorvel {

namespace {

// The quantities of a column. Without air at their level there are neither sunny nor shady hours.
std::vector<tQuantity> Quantities(const tSunPeriod& period, const tGroundSun& sunny) {
  const auto sunHours = [&](const Field2<int>& steps) {
    return [&](int i, int j, int) { return period.Hours(steps(i, j)); };
  };
  const auto shadowHours = [&](const Field2<int>& steps, int (&levelOf)(int, int)) {
    return [&](int i, int j, int) {
      return AirCell(i, j, levelOf(i, j)) == 1 ? period.Hours(sunny.daylight - steps(i, j)) : 0;
    };
  };
  const std::string& label = period.label;
  return {
      {"z Topo (m)", ValueOf(TerrainHeight)},
      {"Buildings (Flag)", [](int i, int j, int) { return BuildingHeight(i, j) > 0; }},
      {"Building Height (m)", ValueOf(BuildingHeight)},
      {"Index z node Terrain ()", ValueOf(TerrainLevel)},
      {"Index z node Rudida ()", ValueOf(BioClimateLevel)},
      {"z Rudida absolute (m)", [](int i, int j, int) { return ZLevel[BioClimateLevel(i, j)]; }},
      {"SkyViewFactor  ()", [](int i, int j, int) { return ViewShedGrid(i, j, GroundLevel(i, j)).Sky; }},
      {"Sun hours Terrain level " + label + " (h)", sunHours(sunny.ground)},
      {"Shadow hours Terrain level " + label + " (h)", shadowHours(sunny.ground, GroundLevel)},
      {"Sun hours Rudida level " + label + " (h)", sunHours(sunny.pedestrian)},
      {"Shadow hours Rudida level " + label + " (h)", shadowHours(sunny.pedestrian, PedestrianLevel)},
  };
}

// This file never covers the nesting border.
TQDXFile MakeHeader() {
  TQDXFile header = ResultHeader(fcSolarAccess, "_SA_", SimName, fsNormal, {NestingGrids, 1});
  header.filetype = 1, header.SpatialDimensions = 2;
  header.sizedz = {0};
  return header;
}

void Analyse(const tSunPeriod& period) {
  const tGroundSun sunny = CalcGroundShading(period);
  const TQDXFile header = MakeHeader();
  WriteResultPair(SolarAccessFolder, header.SimBaseID + period.label, header, Quantities(period, sunny));
}

}  // namespace

void CalcSolarAccessDay(DateTime dayStart) {
  if (!OutputSolarAccess) return;
  const tSunPeriod day = SunDay(dayStart);
  ShowHeader3("Calculating sunhours on ground for " + day.label + "...");  // one pass serves both levels
  ShowHeader3("Calculating sunhours in rudida level " + day.label + "...");
  Analyse(day);
}

void CalcSolarAccessYear() {
  if (!OutputSolarAccess) return;
  ShowHeader3("Calculating sunhours on ground and in rudida level for the whole year" + SunYear().label + "...");
  Analyse(SunYear());
}

}  // namespace quorvel
