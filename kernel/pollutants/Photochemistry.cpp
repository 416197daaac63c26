#include "kernel/pollutants/Photochemistry.h"

#include <algorithm>
#include <cmath>

#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"

namespace quorvel {

namespace {

// In single precision, but widened before they meet. Molar masses in g/mol
constexpr double MassNO = 30.006F, MassNO2 = 46.006F, MassO3 = 48, MassIsoprene = 68.12F, MassOH = 17.00734F,
                 MassRO2 = 117.1232F, MassHO2 = 33.01F;
constexpr double Avogadro = 6.022e23F;

// A concentration in µg/kg over its molar mass, times this: molecules per cm³.
constexpr double MoleculesPerMole = Avogadro * 1e-12 * AirDensity;

// OH is always there in the same amount, µg/kg.
constexpr double OH = 1 / double(AirDensity) * 5e13 * (1 / Avogadro) * MassOH * 1e7;
constexpr double RateOHplusNO2 = 3.5e-11;

// Concentrations or their changes in a cell, µg/kg and µg/(kg s).
struct Mixture {
  double NO = 0, NO2 = 0, O3 = 0, isoprene = 0, RO2 = 0, HO2 = 0;
};

double ValidTemperature(double T) { return std::abs(T) < CompareEpsilon ? 293 : T; }

// Nitrogen oxides and ozone: light splits NO2, and the parts find together again, as far as there are any. J is the
// rate of the splitting.
Mixture ReactNitrogenOxides(const Mixture& c, double J, double T, double dt) {
  const double NO = c.NO / MassNO, O3 = c.O3 / MassO3, split = J * c.NO2 / MassNO2;
  const double joined = std::min(RateNOplusO3(T) * MoleculesPerMole * NO * O3, std::min(NO, O3) / dt);
  return {.NO = MassNO * (split - joined), .NO2 = MassNO2 * (joined - split), .O3 = MassO3 * (split - joined)};
}

// What a step leaves of a species that is made at a steady rate and of which a share `lossRate` reacts per second.
double AfterStep(double before, double made, double lossRate, double dt) {
  return (before + made * dt) / (1 + lossRate * dt);
}

// What isoprene and its products add. RO2 and HO2 live for less than a step. What the step leaves of them takes part,
// not what it finds: that would react many times over.
void ReactIsoprene(const Mixture& c, double T, double dt, Mixture& change) {
  const double K = MoleculesPerMole;
  const double kRO2NO = RateRO2plusNO(T) * K, kHO2NO = RateHO2plusNO(T) * K, kRO2HO2 = RateRO2plusHO2(T) * K;
  const double kHO2O3 = RateHO2plusO3(T) * K, kHO2HO2 = RateHO2plusHO2(T) * K;
  const double isopreneOH = RateIsopreneOH(T) * K * OH * c.isoprene;
  const double OHO3 = RateOHplusO3(T) * K * OH * c.O3, OHNO2 = RateOHplusNO2 * K * OH * c.NO2;

  const double madeRO2 = isopreneOH * (MassRO2 / (MassOH * MassIsoprene));
  const double RO2 = AfterStep(c.RO2, madeRO2, kRO2NO * c.NO / MassNO + kRO2HO2 * c.HO2 / MassHO2, dt);
  const double RO2NO = kRO2NO * RO2 * c.NO;

  const double madeHO2 = 0.803 * RO2NO * (MassHO2 / (MassRO2 * MassNO)) + OHO3 * (MassHO2 / (MassOH * MassO3));
  const double lossOfHO2 =
      kHO2NO * c.NO / MassNO + kRO2HO2 * RO2 / MassRO2 + kHO2O3 * c.O3 / MassO3 + 2 * kHO2HO2 * c.HO2 / MassHO2;
  const double HO2 = AfterStep(c.HO2, madeHO2, lossOfHO2, dt);
  const double HO2NO = kHO2NO * HO2 * c.NO, HO2O3 = kHO2O3 * HO2 * c.O3;

  change.NO += -RO2NO / MassRO2 - HO2NO / MassHO2;
  change.NO2 +=
      0.883 * RO2NO * (MassNO2 / (MassRO2 * MassNO)) + HO2NO * (MassNO2 / (MassHO2 * MassNO)) - OHNO2 / MassOH;
  change.O3 += -OHO3 / MassOH - HO2O3 / MassHO2;
  change.isoprene = -isopreneOH / MassOH;
  change.RO2 = (RO2 - c.RO2) / dt;
  change.HO2 = (HO2 - c.HO2) / dt;
}

void ReactInCell(int i, int j, int k, double dt) {
  const auto C = [=](int s) -> double { return static_cast<float>(PollutantConc[s](i, j, k)); };
  const auto store = [=](int s, double rate) { ReactionRate[s](i, j, k) = static_cast<float>(rate); };

  const double light = DirectSW(i, j, k) + DiffuseSWAtCell(i, j, k) + RadiationFields[ViewUp](i, j, k);
  const double J = PhotolysisRate(i, j, k) = CalcNO2Photolysis(light), T = PotTemp(i, j, k);
  Mixture air{.NO = C(SpNO), .NO2 = C(SpNO2), .O3 = C(SpO3)};
  Mixture change = ReactNitrogenOxides(air, J, T, dt);
  if (IsopreneActive) {
    air.isoprene = C(SpIsoprene), air.RO2 = C(SpRO2), air.HO2 = C(SpHO2);
    ReactIsoprene(air, T, dt, change);
    store(SpIsoprene, change.isoprene), store(SpRO2, change.RO2), store(SpHO2, change.HO2);
  }
  store(SpNO, change.NO), store(SpNO2, change.NO2), store(SpO3, change.O3);
}

}  // namespace

double CalcNO2Photolysis(double Q) { return Q < CompareEpsilon ? 0 : 8e-4 * std::exp(-10 / Q) + 7.4e-6 * Q; }

double RateNOplusO3(double T) { return 2.2e-12 * std::exp(-1430 / ValidTemperature(T)); }
double RateIsopreneOH(double T) { return 3.1e-11 * std::exp(350 / ValidTemperature(T)); }
double RateRO2plusNO(double T) { return 2.7e-12 * std::exp(350 / ValidTemperature(T)); }
double RateHO2plusNO(double T) { return 3.3e-12 * std::exp(270 / ValidTemperature(T)); }
double RateRO2plusHO2(double T) { return 2.91e-13 * std::exp(1300 / ValidTemperature(T)) * (1 - std::exp(-0.245 * 5)); }
double RateOHplusO3(double T) { return 1.7e-12 * std::exp(-940 / ValidTemperature(T)); }
double RateHO2plusHO2(double T) { return 2.2e-13 * std::exp(600 / ValidTemperature(T)); }
double RateHO2plusO3(double T) {
  T = ValidTemperature(T);
  return 2.03e-16 * std::pow(T / 300, 4.57) * std::exp(693 / T);
}

void CalcPhotochemistry(double dt) {
  if (!ChemistryActive || !MultiplePollutants) return;
  ParallelFor(1, NX, [=](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k) ReactInCell(i, j, k, dt);
  });
}

}  // namespace quorvel
