#include "kernel/surfaces/plants/Photosynthesis.h"

#include <algorithm>
#include <cmath>

#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/surfaces/plants/LeafTraits.h"

namespace quorvel {

namespace {

// A quantity that grows with the leaf's temperature and is inhibited by cold and by heat, °C.
struct TemperatureResponse {
  double at25, q10, cold, hot;

  double Growth(double celsius) const { return at25 * std::pow(q10, (celsius - 25) / 10); }
  double operator()(double celsius) const {
    return Growth(celsius) / ((1 + std::exp(0.3 * (cold - celsius))) * (1 + std::exp(0.3 * (celsius - hot))));
  }
};

struct Pathway {
  TemperatureResponse compensation;  // concentration at which uptake and respiration are equal, ppm; no inhibition
  TemperatureResponse mesophyll;     // conductance of the mesophyll, mm/s
  TemperatureResponse maxUptake;     // mg/(m² s)
  double efficiency;                 // initial use of light, mg/J
  double internalRatio;              // of internal to outer CO2 in saturated air
};

constexpr Pathway C3{{45, 1.5, 0, 0}, {5, 2, 5, 36}, {2.2, 2, 8, 36}, 0.017, 0.85};
constexpr Pathway C4{{2.8, 1.5, 0, 0}, {17.5, 2, 13, 36}, {1.7, 2, 13, 38}, 0.014, 0.5};

constexpr double CuticularConductance = 0.25;  // mm/s
constexpr double MaxDeficit = 45;              // largest humidity deficit that a leaf bears, g/kg

}  // namespace

double CO2ConversionFactor(double airTemp, double humidity) {
  constexpr double gasConstantAir = 287.05, gasConstantVapour = 461.05;  // J/(kg K)
  constexpr double pressure = 101300;                                    // Pa
  constexpr double molarMassCO2 = 44.0, molarMassAir = 28.9;             // g/mol
  const double moistFactor = 1 + (gasConstantVapour / gasConstantAir - 1) * humidity / 1000;
  const double density = pressure / (gasConstantAir * std::max(airTemp, 273.13) * moistFactor);
  return molarMassCO2 / molarMassAir * density;
}

// The A-gs model after Jacobs.
AgsLeaf CalcAgsLeaf(const AgsInput& leaf) {
  const Pathway& pathway = leaf.co2Type == 1 ? C4 : C3;
  const double celsius = leaf.leafTemp - 273.13, gc = CuticularConductance;
  const double rho = CO2ConversionFactor(leaf.airTemp, leaf.humidity);

  const double deficit = std::max(0.0, CalcQSat(leaf.leafTemp) - leaf.humidity);  // none under dew
  const double dryness = deficit >= MaxDeficit ? 0.99 : deficit / MaxDeficit;

  const double gamma = pathway.compensation.Growth(celsius);
  const double gm = pathway.mesophyll(celsius) * leaf.waterStress;
  const double maxUptake = pathway.maxUptake(celsius);

  const double f = pathway.internalRatio * (1 - dryness) + gc / (gc + gm) * dryness;
  const double internal = f * leaf.co2 + (1 - f) * gamma;
  const double leastInternal = (gc * leaf.co2 + gm * gamma) / (gc + gm);

  const double efficiency = pathway.efficiency * (internal - gamma) / (internal + 2 * gamma);
  const double brightUptake = maxUptake * (1 - std::exp(-gm * (internal - gamma) * rho / (1000 * maxUptake)));
  const double respiration = brightUptake / 9, gross = brightUptake + respiration;
  const double net = gross * (1 - std::exp(-efficiency * leaf.par / gross)) - respiration;

  const double light = (net + respiration) / gross;
  const double throughCuticle = gm / 1000 * (leastInternal - gamma) * rho * dryness * light;
  const double forCO2 = (net - throughCuticle + respiration * (1 - light)) / ((leaf.co2 - internal) * rho);  // m/s
  return {1600 * forCO2 + gc, net};
}

void CalcAgsGrid() {
  constexpr double leastWater = 0.05;
  const PlantLeaves leaves;
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        if (!(LADField(i, j, k) > 0)) {
          StomataRes(i, j, k) = -1, CO2SourceField(i, j, k) = 0;
          continue;
        }
        const int owner = PlantOwner(i, j, k);
        const double airTemp = PotTemp(i, j, k), humidity = SpecHumField(i, j, k);
        const AgsLeaf leaf = CalcAgsLeaf({
            .co2Type = leaves.Of(owner).co2Type,
            .waterStress = std::max<double>(leastWater, owner < 0 ? 1 : PlantList[owner].WaterAccessFactor),
            .airTemp = airTemp,
            .leafTemp = LeafTemp(i, j, k),
            .humidity = humidity,
            .co2 = CO2Field(i, j, k) * AirDensity / CO2ConversionFactor(airTemp, humidity),
            .par = ParOfLight * LightAtLeaves(i, j, k),
        });
        StomataRes(i, j, k) = float(1000 / leaf.conductance);
        CO2SourceField(i, j, k) = -leaf.assimilation * LADField(i, j, k) / AirDensity;
      }
  });
}

}  // namespace quorvel
