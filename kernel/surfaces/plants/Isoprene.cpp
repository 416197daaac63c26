#include "kernel/surfaces/plants/Isoprene.h"

#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/plants/PlantModel.h"

namespace quorvel {

namespace {

// Emission of a cell, µg/h.
double Emission(int i, int j, int k) {
  if (LADField(i, j, k) == 0 || !Is3DPlantCell(i, j, k)) return 0;
  const tPlant3DDataRec& plant = Plant3DDB.Data[GetPlantDBIndexAtCell(i, j, k)];
  const double leafArea = LADField(i, j, k) * GridSpacingX * GridSpacingY * DZ[k];
  return plant.IsopreneEmission * plant.LeafWeightm2 * leafArea * CalcIsopreneSoilMoistureFactor(i, j, k) *
         CalcIsopreneLightFactor(i, j, k) * CalcIsopreneTemperatureFactor(Missing, i, j, k);
}

}  // namespace

float GetIsopreneFluxPerHour(int i, int j, int k) { return float(Emission(i, j, k) / 1000); }
float GetIsopreneFluxPerSecond(int i, int j, int k) { return float(Emission(i, j, k) / 3600); }

// The factors are those of Guenther's emission models.

float CalcIsopreneLightFactor(int i, int j, int k) {
  constexpr double alpha = 0.0027;
  const double par = CalcPAR(i, j, k);
  return float(0.0028782 * par / std::sqrt(1 + alpha * alpha * par * par));
}

float CalcIsopreneTemperatureFactor(double T24, int i, int j, int k) {
  constexpr double growth = 95, decline = 230, gasConstant = 0.00831;  // kJ/mol, kJ/mol, kJ/(mol K)
  const bool known = std::abs(T24 - Missing) > CompareEpsilon;
  const double best = known ? 312.5 + 0.5 * (T24 - 301) : 312.5;
  const double atBest = known ? 1.9 * std::exp(0.125 * (T24 - 301)) : 1.9;
  const double leafTemp = LeafTemp(i, j, k), x = leafTemp != 0 ? (1 / best - 1 / leafTemp) / gasConstant : 1;
  return float(atBest * decline * std::exp(growth * x) / (decline - growth * (1 - std::exp(decline * x))));
}

float CalcIsopreneSoilMoistureFactor(int i, int j, int k) {
  if (PlantOwner(i, j, k) < 0) return 0;
  constexpr double range = 0.06;  // m³/m³ above the wilting point
  const tPlantListItem& plant = PlantList[PlantOwner(i, j, k)];
  const double water = plant.WaterAvailabilityNorm, wilting = plant.WiltingNorm;
  if (water > wilting + range) return 1;
  return water > wilting && water < wilting + range ? float((water - wilting) / range) : 0;
}

}  // namespace quorvel
