#include "kernel/pollutants/Photochemistry.h"

#include <cmath>

#include "kernel/atmosphere/AirFields.h"
#include "kernel/pollutants/PollutantFields.h"
#include "kernel/radiation/RadiationFields.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/surfaces/GridLogic.h"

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

// Nitrogen oxides and ozone: light splits NO2, and the parts find together again. J is the rate of the splitting.
Mixture ReactNitrogenOxides(const Mixture& c, double J, double T) {
  const double k = RateNOplusO3(T) * MoleculesPerMole;
  return {.NO = -k * c.NO * c.O3 / MassO3 + J * c.NO2 * (MassNO / MassNO2),
          .NO2 = k * (MassNO2 / (MassNO * MassO3)) * c.NO * c.O3 - J * c.NO2,
          .O3 = -k * c.NO * c.O3 / MassNO + J * c.NO2 * (MassO3 / MassNO2)};
}

// What isoprene and its products add.
void ReactIsoprene(const Mixture& c, double T, Mixture& change) {
  const double K = MoleculesPerMole;
  const double isopreneOH = RateIsopreneOH(T) * K * OH * c.isoprene;
  const double RO2NO = RateRO2plusNO(T) * K * c.RO2 * c.NO, HO2NO = RateHO2plusNO(T) * K * c.HO2 * c.NO;
  const double RO2HO2 = RateRO2plusHO2(T) * K * c.RO2 * c.HO2, HO2HO2 = RateHO2plusHO2(T) * K * c.HO2 * c.HO2;
  const double OHO3 = RateOHplusO3(T) * K * OH * c.O3, HO2O3 = RateHO2plusO3(T) * K * c.HO2 * c.O3;
  const double OHNO2 = RateOHplusNO2 * K * OH * c.NO2;

  change.NO += -RO2NO / MassRO2 - HO2NO / MassHO2;
  change.NO2 +=
      0.883 * RO2NO * (MassNO2 / (MassRO2 * MassNO)) + HO2NO * (MassNO2 / (MassHO2 * MassNO)) - OHNO2 / MassOH;
  change.O3 += -OHO3 / MassOH - HO2O3 / MassHO2;
  change.isoprene = -isopreneOH / MassOH;
  change.RO2 = isopreneOH * (MassRO2 / (MassOH * MassIsoprene)) - RO2NO / MassNO - RO2HO2 / MassHO2;
  change.HO2 = 0.803 * RO2NO * (MassHO2 / (MassRO2 * MassNO)) - HO2NO / MassNO - RO2HO2 / MassRO2 +
               OHO3 * (MassHO2 / (MassOH * MassO3)) - HO2O3 / MassO3 - 2 * HO2HO2 / MassHO2;
}

void ReactInCell(int i, int j, int k) {
  const auto C = [=](int s) -> double { return static_cast<float>(PollutantConc[s](i, j, k)); };
  const auto store = [=](int s, double rate) { ReactionRate[s](i, j, k) = static_cast<float>(rate); };

  const double light = DirectSW(i, j, k) + DiffuseSWAtCell(i, j, k) + RadiationFields[ViewUp](i, j, k);
  const double J = PhotolysisRate(i, j, k) = CalcNO2Photolysis(light), T = PotTemp(i, j, k);
  Mixture air{.NO = C(SpNO), .NO2 = C(SpNO2), .O3 = C(SpO3)};
  Mixture change = ReactNitrogenOxides(air, J, T);
  if (IsopreneActive) {
    air.isoprene = C(SpIsoprene), air.RO2 = C(SpRO2), air.HO2 = C(SpHO2);
    ReactIsoprene(air, T, change);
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

void CalcPhotochemistry() {
  if (!ChemistryActive || !MultiplePollutants) return;
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k) ReactInCell(i, j, k);
  });
}

}  // namespace quorvel
