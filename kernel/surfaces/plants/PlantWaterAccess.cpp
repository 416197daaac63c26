#include "kernel/surfaces/plants/PlantWaterAccess.h"

#include <algorithm>
#include <string>

#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/LatentHeat.h"
#include "kernel/surfaces/plants/Isoprene.h"
#include "kernel/surfaces/plants/PlantModel.h"
#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

namespace {

constexpr double RoofPlantWaterAccess = 1;

// Columns that a crown or a root zone of some width can reach from the plant's own one.
int ReachInColumns(double width) { return int(0.5 * width / std::min(GridSpacingX, GridSpacingY)) + 1; }

const tPlant3DDataRec* RecordOfTree(const tPlantListItem& plant) {
  return plant.PlantGeometry == Plant3D && plant.DBIndex >= 0 ? &Plant3DDB.Data[plant.DBIndex] : nullptr;
}

template <class Action>
void ForEachColumnAround(const tGridCell& root, int reach, const Action& action) {
  for (int i = std::max(1, root.i - reach); i <= std::min(NX, root.i + reach); ++i)
    for (int j = std::max(1, root.j - reach); j <= std::min(NY, root.j + reach); ++j) action(i, j);
}

// The leaf cells of plant n with their volume, m³.
template <class Action>
void ForEachLeafCell(int n, const Action& action) {
  const tPlantListItem& plant = PlantList[n];
  const tPlant3DDataRec* tree = RecordOfTree(plant);
  ForEachColumnAround(plant.RootCell, tree ? ReachInColumns(tree->width) : 0, [&](int i, int j) {
    for (int k = 0; k <= NZ; ++k)
      if (PlantOwner(i, j, k) == n && LADField(i, j, k) > 0) action(i, j, k, GridSpacingX * GridSpacingY * DZ[k]);
  });
}

// The root cells of plant n with their volume, m³.
template <class Action>
void ForEachRootCell(int n, const Action& action) {
  const tPlantListItem& plant = PlantList[n];
  const tPlant3DDataRec* tree = RecordOfTree(plant);
  ForEachColumnAround(plant.RootCell, tree ? ReachInColumns(tree->rootdiameter) : 0, [&](int i, int j) {
    for (int m = 1; m <= SoilLayers; ++m)
      if (RootOwner(i, j, m) == n && RootAreaDensity(i, j, m) > 0)
        action(i, j, m, GridSpacingX * GridSpacingY * SoilLayerThickness[m]);
  });
}

void CalcLeafStatistics(int n) {
  double transpiration = 0, resistance = 0, temperature = 0, latentHeat = 0, isoprene = 0, par = 0;
  double coldest = 9999, warmest = -9999;
  int cells = 0;
  ForEachLeafCell(n, [&](int i, int j, int k, double volume) {
    const double T = LeafTemp(i, j, k), lad = LADField(i, j, k);
    transpiration += Transpiration(i, j, k) * lad * volume * AirDensity;
    resistance += StomataRes(i, j, k);
    temperature += T;
    coldest = std::min(coldest, T), warmest = std::max(warmest, T);
    latentHeat += CalcLatentHeatFlux(T, LeafVapourFlux(i, j, k) / lad);
    if (IsopreneActive) isoprene += GetIsopreneFluxPerHour(i, j, k);
    par += CalcPAR(i, j, k);
    ++cells;
  });

  const double count = std::max(1, cells);
  tPlantListItem& plant = PlantList[n];
  plant.TranspirationFlux = float(transpiration);
  plant.rsAverage = float(resistance / count);
  plant.TLeafAverage = float(temperature / count);
  plant.TLeafmin = float(coldest), plant.TLeafmax = float(warmest);
  plant.LatentHeatFluxAvg = float(latentHeat / count);
  plant.IsopreneFluxTotal = float(isoprene), plant.IsopreneFluxAvg = float(isoprene / count);
  plant.ReceivedPARAvg = float(par / count);
}

// Roots draw more where they are dense and the soil gives its water easily.
double RootPull(int i, int j, int m) {
  return RootAreaDensity(i, j, m) * SoilHydCond(i, j, m) * SoilWaterAvail(i, j, m);
}

void DrawWater(int n) {
  double pull = 0;
  ForEachRootCell(n, [&](int i, int j, int m, double volume) { pull += RootPull(i, j, m) * volume; });
  if (pull == 0) pull = 0.1;

  tPlantListItem& plant = PlantList[n];
  const double demand = plant.TranspirationFlux / 1000 / WaterDensity;  // m³/s
  double available = 0, water = 0, atWilting = 0, atCapacity = 0;
  ForEachRootCell(n, [&](int i, int j, int m, double volume) {
    const tSoilDataRec& soil = SoilOfLayer(i, j, m);
    RootWaterUptake(i, j, m) = demand * RootPull(i, j, m) / pull;
    available += RootAreaDensity(i, j, m) * volume / plant.RootSurface * SoilWaterAvail(i, j, m);
    water += SoilWater(i, j, m) * volume;
    atWilting += soil.nwilt * volume, atCapacity += soil.nfc * volume;
  });

  if (atCapacity != atWilting) plant.WaterAccessFactorNew = float((water - atWilting) / (atCapacity - atWilting));
  plant.WaterAccessFactor = float(plant.OnRoof ? RoofPlantWaterAccess : available);
  plant.WaterAvailabilityNorm = float(water / plant.AffectedSoilArea);
  plant.WiltingNorm = float(atWilting / plant.AffectedSoilArea);
  plant.WaterAvailabilityTotal = float(water);
}

void ReportNegativeUptake(int n) {
  const tPlantListItem& plant = PlantList[n];
  const tGridCell& root = plant.RootCell;
  ForEachRootCell(n, [&](int i, int j, int m, double) {
    if (RootWaterUptake(i, j, m) < 0)
      PostLogLine("Plant: " + std::to_string(n) + " = " + plant.name + " Rootcell at = " + std::to_string(root.i) +
                      ";" + std::to_string(root.j) + ";" + std::to_string(root.k) +
                      " Water loss is = " + FixedText(RootWaterUptake(i, j, m), 4) + " m3/m3 * 1/s)",
                  fStSmall);
  });
}

}  // namespace

void CalcPlantLeafStatistics() {
  ParallelForUneven(0, int(PlantList.size()) - 1, [](int n) {
    double leafSurface = 0, rootSurface = 0, soilVolume = 0;
    int cells = 0;
    ForEachLeafCell(n, [&](int i, int j, int k, double volume) { leafSurface += LADField(i, j, k) * volume, ++cells; });
    ForEachRootCell(n, [&](int i, int j, int m, double volume) {
      rootSurface += RootAreaDensity(i, j, m) * volume;
      soilVolume += volume;
    });
    tPlantListItem& plant = PlantList[n];
    plant.LeafCells = cells, plant.LeafSurface = float(leafSurface);
    plant.RootSurface = rootSurface == 0 ? 0.1f : float(rootSurface);
    plant.AffectedSoilArea = soilVolume == 0 ? 0.1f : float(soilVolume);
  });
}

void CalcPlantWaterAccess() {
  RootWaterUptake.Fill(0);  // once for all plants: their root zones overlap
  ParallelForUneven(0, int(PlantList.size()) - 1, [](int n) {
    CalcLeafStatistics(n);
    DrawWater(n);
  });
  for (int n = 0; n < int(PlantList.size()); ++n)
    if (PlantList[n].TranspirationFlux < 0) ReportNegativeUptake(n);
}

}  // namespace quorvel
