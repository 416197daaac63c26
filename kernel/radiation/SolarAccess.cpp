#include "kernel/radiation/SolarAccess.h"

#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/SolarAccessFiles.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/runcontrol/state/Settings.h"

namespace quorvel {

namespace {

int GroundLevel(int i, int j) { return TerrainLevel(i, j) + 1; }
int PedestrianLevel(int i, int j) { return BioClimateLevel(i, j); }

bool IsSunny(int i, int j, int k, const tSunPaths& toSun) {
  return AirCell(i, j, k) == 1 && !IsCellShaded(toSun[k], i, j);
}

struct tGroundSun {
  Field2<int> ground{NX + 1, NY + 1}, pedestrian{NX + 1, NY + 1};  // steps with sun
  int daylight = 0;                                                // steps with the sun above the horizon
};

tGroundSun CountSunSteps(const tSunPeriod& period) {
  RayGrid.Update();
  tGroundSun sunny;
  sunny.daylight = ForEachSunStep(period, "Getting shading for ", [&](const tSunVector& sun) {
    const tSunPaths toSun(sun);
    ParallelForUneven(1, NX, [&](int i) {
      for (int j = 1; j <= NY; ++j) {
        sunny.ground(i, j) += IsSunny(i, j, GroundLevel(i, j), toSun);
        sunny.pedestrian(i, j) += IsSunny(i, j, PedestrianLevel(i, j), toSun);
      }
    });
  });
  return sunny;
}

TQDXFile HeaderOf(const std::string& label) {
  TQDXFile header = SolarAccessHeader("_SA_", NestingGrids);
  header.filetype = 1, header.fileContent = fcSolarAccess;
  header.SpatialDimensions = 2, header.DataPerVariable = 1;
  header.GridsK = 1, header.sizedz = {0};
  header.nameVars = {"z Topo (m)",
                     "Buildings (Flag)",
                     "Building Height (m)",
                     "Index z node Terrain ()",
                     "Index z node Rudida ()",
                     "z Rudida absolute (m)",
                     "SkyViewFactor  ()",
                     "Sun hours Terrain level " + label + " (h)",
                     "Shadow hours Terrain level " + label + " (h)",
                     "Sun hours Rudida level " + label + " (h)",
                     "Shadow hours Rudida level " + label + " (h)"};
  header.numberVars = static_cast<int>(header.nameVars.size());
  return header;
}

void Analyse(const tSunPeriod& period) {
  const tGroundSun sunny = CountSunSteps(period);

  std::vector<float> data;
  const auto append = [&](const auto& valueOf) {
    for (int j = NestingGrids + 1; j <= NY - NestingGrids; ++j)
      for (int i = NestingGrids + 1; i <= NX - NestingGrids; ++i) data.push_back(float(valueOf(i, j)));
  };
  const auto appendHours = [&](const Field2<int>& steps, int (&levelOf)(int, int)) {
    append([&](int i, int j) { return period.Hours(steps(i, j)); });
    append([&](int i, int j) {
      return AirCell(i, j, levelOf(i, j)) == 1 ? period.Hours(sunny.daylight - steps(i, j)) : 0;
    });
  };
  append([](int i, int j) { return TerrainHeight(i, j); });
  append([](int i, int j) { return BuildingHeight(i, j) > 0; });
  append([](int i, int j) { return BuildingHeight(i, j); });
  append([](int i, int j) { return TerrainLevel(i, j); });
  append([](int i, int j) { return BioClimateLevel(i, j); });
  append([](int i, int j) { return ZLevel[BioClimateLevel(i, j)]; });
  append([](int i, int j) { return ViewShedGrid(i, j, GroundLevel(i, j)).Sky; });
  appendHours(sunny.ground, GroundLevel);
  appendHours(sunny.pedestrian, PedestrianLevel);
  WriteSolarAccessPair(HeaderOf(period.label), period.label, data);
}

}  // namespace

void CalcSolarAccessDay(DateTime dayStart) {
  if (OutputSolarAccess) Analyse(SunDay(dayStart));
}

void CalcSolarAccessYear() {
  if (OutputSolarAccess) Analyse(SunYear());
}

}  // namespace quorvel
