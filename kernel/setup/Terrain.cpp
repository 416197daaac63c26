#include "kernel/setup/Terrain.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "common/text/Numbers.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/Log.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

int HighestTerrain = 0;

namespace {

// The way down to a neighbour column; of equal drops the first one counts.
struct tSlopeDirection {
  int di, dj;
  int exposition;  // degrees
};
constexpr tSlopeDirection SlopeDirections[] = {{0, 1, 0},    {0, -1, 180}, {1, 0, 90},    {-1, 0, 270},
                                               {1, -1, 135}, {1, 1, 45},   {-1, -1, 225}, {-1, 1, 315}};

void SlopeOfColumn(int i, int j) {
  int largestDrop = 0;
  for (const auto& way : SlopeDirections) {
    const int drop = TerrainHeight(i, j) - TerrainHeight(i + way.di, j + way.dj);
    if (drop <= largestDrop) continue;
    largestDrop = drop;
    const double distance = std::hypot(way.di * DX[i], way.dj * DY[j]);
    SurfaceExposition(i, j) = way.exposition;
    SurfaceInclination(i, j) = static_cast<float>(ArcTanDeg(drop / distance));
  }
}

}  // namespace

void GetMaxTerrainHeight() {
  HighestTerrain = 0;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) HighestTerrain = std::max(HighestTerrain, TerrainHeight(i, j));
}

void CalcTerrainSlopeAndExposition() {
  ShowHeader3("Calculating terrain slope and exposition...");
  SurfaceExposition.Fill(Missing);
  SurfaceInclination.Fill(0);
  for (int i = 3; i <= NX - 2; ++i)
    for (int j = 3; j <= NY - 2; ++j) SlopeOfColumn(i, j);
}

void WriteDEMInformation() {
  PostLogLine("*");
  if (!DEMPresent) {
    PostLogLine("$$ DEM Terrain Model Information:     No DEM used.");
    return;
  }
  PostLogLine("$$ ----------------------------------------------");
  PostLogLine("$$ DEM Terrain Model Information:     ");
  PostLogLine("$$ ----------------------------------------------");
  PostLogLine("$$     Maximum height:" + IntText(HighestTerrain, 2) + " m.");
  PostLogLine("*");
}

}  // namespace quorvel
