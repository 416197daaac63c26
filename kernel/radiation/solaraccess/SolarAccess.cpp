#include "kernel/radiation/solaraccess/SolarAccess.h"

#include "kernel/model/ParallelFor.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/radiation/RayTracer.h"

namespace quorvel {

namespace {

bool IsSunny(int i, int j, int k, const tSunPaths& toSun) {
  return AirCell(i, j, k) == 1 && !IsCellShaded(toSun[k], i, j);
}

}  // namespace

int GroundLevel(int i, int j) { return TerrainLevel(i, j) + 1; }
int PedestrianLevel(int i, int j) { return BioClimateLevel(i, j); }

tGroundSun CalcGroundShading(const tSunPeriod& period) {
  RayGrid.Update();
  tGroundSun sunny{.ground = Field2<int>(NX + 1, NY + 1), .pedestrian = Field2<int>(NX + 1, NY + 1)};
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

}  // namespace quorvel
