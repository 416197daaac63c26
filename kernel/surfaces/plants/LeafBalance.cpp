#include "kernel/surfaces/plants/LeafBalance.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/BalanceSearch.h"
#include "kernel/numerics/Emission.h"
#include "kernel/numerics/LatentHeat.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/surfaces/plants/LeafTraits.h"
#include "kernel/surfaces/plants/PlantModel.h"

namespace quorvel {

namespace {

constexpr double LeafEmissivity = 0.96;
constexpr double DirectSWLeafFactor = 0.5;  // share of the direct beam that a leaf receives
constexpr double BothSides = 1.1;           // heat exchange of both sides of a leaf over that of one

template <class Action>
void ForEachLeafCell(const Action& action) {
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j) {
      if (!LeafColumn(i, j)) continue;
      for (int k = 1; k <= NZ; ++k)
        if (LADField(i, j, k) > 0) action(i, j, k);
    }
  });
}

// Water that the leaves of a cell can hold, kg per m² of ground.
double LeafWaterCapacity(int i, int j, int k) { return 0.2 * LADField(i, j, k) * DZ[k]; }

// Finds the leaf temperature of a cell and stores it with the fluxes. False when the search was given up.
bool CalcLeafTemperature(const LeafTraits& leaf, int i, int j, int k) {
  const double airTemp = PotTemp(i, j, k), q = SpecHumField(i, j, k);
  const double ra = AeroResistance(i, j, k), rs = StomataRes(i, j, k), wet = WetLeafFraction(i, j, k);
  const double absorbed = (1 - (leaf.albedo + leaf.transmittance)) * LightAtLeaves(i, j, k, DirectSWLeafFactor);
  const double longwave = LWFluxes[ViewUp](i, j, k) + LWFluxes[ViewDown](i, j, k);

  const double last = LeafTemp(i, j, k) > 0 ? LeafTemp(i, j, k) : airTemp;
  const BalanceRoot root = FindBalanceTemperature(last, 0.5, CompareEpsilon, [&](double T) {
    return absorbed + longwave - 2 * LeafEmittedLongwave(T) - LeafSensibleHeatFlux(T, airTemp, ra) -
           LeafLatentHeatFlux(CalcQSat(T), q, T, ra, rs, wet);
  });

  const double T = root.temperature, deficit = CalcQSat(T) - q;
  const double sensible = (T - airTemp) * BothSides / ra;
  const double evaporation = (deficit >= 0 ? wet : 1) * deficit / ra;  // dew falls on the whole leaf
  const double transpiration = deficit >= 0 ? (1 - wet) * deficit / (ra + rs) : 0;
  LeafTemp(i, j, k) = float(T);
  LeafSensFlux(i, j, k) = float(sensible);
  LeafEvaporation(i, j, k) = float(evaporation);
  Transpiration(i, j, k) = float(transpiration);
  LeafHeatFlux(i, j, k) = LADField(i, j, k) * sensible;
  LeafVapourFlux(i, j, k) = LADField(i, j, k) * (transpiration + evaporation);
  return root.steps < FalsePositionMaxSteps;
}

// Hands what the leaves of a level cannot hold down to the next one, and from the lowest one to the soil.
void DripDown(int i, int j, double dt) {
  float* water = LeafWater.Column(i, j);
  double dripping = 0;
  for (int k = NZ; k >= 1; --k) {
    const double onLeaves = water[k] + dripping, capacity = LeafWaterCapacity(i, j, k);
    dripping = std::max(0.0, onLeaves - capacity);
    water[k] = float(std::min(onLeaves, capacity));
  }
  WaterInput(i, j) = float(dripping / dt);
}

}  // namespace

double LeafEmittedLongwave(double leafTemp) { return CalcEmission(LeafEmissivity, leafTemp); }

double LeafSensibleHeatFlux(double leafTemp, double airTemp, double ra) {
  return RhoCp * BothSides * (leafTemp - airTemp) / ra;
}

double LeafLatentHeatFlux(double leafQSat, double airHumidity, double leafTemp, double ra, double rs,
                          double wetFraction) {
  const double deficit = std::max(0.0, leafQSat - airHumidity);
  return CalcLatentHeatFlux(leafTemp, deficit * (wetFraction / ra + (1 - wetFraction) / (ra + rs)));
}

void CalcAeroResistance(const PlantLeaves& leaves) {
  ForEachLeafCell([&](int i, int j, int k) {
    const double speed = WindSpeedAtCell(i, j, k);
    const tLeafGeometry geometry = leaves.Of(PlantOwner(i, j, k)).geometry;
    AeroResistance(i, j, k) = float(ResistanceInUnitWind(geometry) / std::sqrt(speed + MinValue));
  });
}

void CalcWetLeafFraction() {
  ForEachLeafCell([](int i, int j, int k) {
    const double held = LeafWater(i, j, k) / LeafWaterCapacity(i, j, k);
    WetLeafFraction(i, j, k) = held > 0 ? float(std::min(1.0, std::pow(held, 0.6666))) : 0;
  });
}

void CalcLeafTemperatures(const PlantLeaves& leaves) {
  std::vector<int> givenUp(NX + 1);  // by row
  ForEachLeafCell([&](int i, int j, int k) {
    if (!CalcLeafTemperature(leaves.Of(PlantOwner(i, j, k)), i, j, k)) ++givenUp[i];
  });
  for (int cells = std::accumulate(givenUp.begin(), givenUp.end(), 0); cells > 0; --cells)
    PostLogLine("!! Problem: Max iterations for t_leaf reached", fStError);
}

void InterceptPrecipitation(double amount) {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      if (VegetationTop(i, j) > 0) LeafWater(i, j, VegetationTop(i, j)) += float(amount);
}

void CalcLeafWaterBalance(double dt) {
  ParallelFor(1, NX, [=](int i) {
    for (int j = 1; j <= NY; ++j) {
      for (int k = 1; k <= NZ; ++k) {
        const double evaporated = AirDensity * LADField(i, j, k) * DZ[k] * LeafEvaporation(i, j, k) / 1000 * dt;
        LeafWater(i, j, k) = float(std::max(0.0, LeafWater(i, j, k) - evaporated));
      }
      DripDown(i, j, dt);
    }
  });
}

}  // namespace quorvel
