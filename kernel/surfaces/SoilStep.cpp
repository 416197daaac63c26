#include <algorithm>
#include <cmath>
#include <limits>
#include <string>

#include "kernel/atmosphere/AirFields.h"
#include "kernel/atmosphere/ColumnDiffusion.h"
#include "kernel/boundary/Forcing.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/radiation/RadiationFields.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Log.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/surfaces/GridLogic.h"
#include "kernel/surfaces/SoilLayers.h"
#include "kernel/surfaces/SoilModel.h"

namespace quorvel {

namespace {

struct LargestRates {
  double temperature = 0, water = 0;
  void Take(const LargestRates& other) {
    temperature = std::max(temperature, other.temperature);
    water = std::max(water, other.water);
  }
};

// The step of one soil column. One object serves many columns, one after the other.
class ColumnStep {
 public:
  ColumnStep(const std::vector<SoilConstants>& soils, double dt, double rain) : records_(soils), dt_(dt), rain_(rain) {}

  LargestRates Advance(int i, int j) {
    soils_.Take(i, j, records_);
    i_ = i, j_ = j;
    temp_ = SoilTemp.Column(i, j), water_ = SoilWater.Column(i, j);
    if (Irrigated(i, j)) Irrigate();
    CalcHydraulics();
    CalcThermal();
    return {AdvanceTemperature(), AdvanceWater()};
  }

 private:
  void Irrigate() {
    constexpr int last = 13;
    for (int k = 1; k <= last; ++k)
      if (soils_.IsNatural(k)) water_[k] = std::max(water_[k], soils_.watered[k]);
  }

  void CalcHydraulics() {
    double* hydCond = SoilHydCond.Column(i_, j_);
    for (int k = 1; k <= SoilLayers; ++k) {
      const double w = std::clamp(water_[k], 1e-4, soils_.ns[k]);
      const double content = w / soils_.ns[k], power = std::pow(content, soils_.b[k]);
      const double cubed = content * content * content;
      const bool frozen = temp_[k] < 273.15;
      const double cond = frozen ? 1e-6 : soils_.hydCond[k] * cubed * power * power;
      const double diff = frozen ? 1e-6 : soils_.hydDiff[k] / w * cubed * power;
      const bool natural = soils_.natural[k] != 0;
      hydCond[k] = natural ? cond : InactiveNode;
      hydDiff_[k] = natural ? diff : InactiveNode;
      if (natural) water_[k] = w;
    }
    hydDiff_[0] = hydDiff_[1];
  }

  void CalcThermal() {
    double* heatDiff = SoilHeatDiff.Column(i_, j_);
    for (int k = 1; k <= SoilLayers; ++k) {
      const double w = std::clamp(water_[k], 0.001, soils_.ns[k]);
      const double pF = soils_.pF[k] - soils_.b[k] * std::log10(w / soils_.ns[k]);
      const double moist = pF <= 5.1 ? 419 * std::exp(-(pF + 2.7)) : 0.172;
      const double lambda = soils_.heatCond[k] != 0 || !soils_.natural[k] ? soils_.heatCond[k] : moist;
      const double waterCap = temp_[k] < FrozenSoil ? CpIceVol : CpWaterVol;
      heatDiff[k] = lambda / (soils_.heatCap[k] + soils_.natural[k] * w * waterCap);
      if (k == 1) TopSoilConductivity(i_, j_) = lambda;
    }
    heatDiff[0] = heatDiff[1];
  }

  void AddLateral(int i, int j, double size, double sizeThere) {
    const double* temp = SoilTemp.Column(i, j);
    const double* diff = SoilHeatDiff.Column(i, j);
    const double* diffHere = SoilHeatDiff.Column(i_, j_);
    const double factor = 2 / ((size + sizeThere) * (size + sizeThere) * size);
    for (int k = 1; k <= SoilLayers; ++k)
      source_[k] += (sizeThere * diffHere[k] + size * diff[k]) * factor * (temp[k] - temp_[k]);
  }

  double AdvanceTemperature() {
    source_.fill(0);
    if (i_ > 1) AddLateral(i_ - 1, j_, DX[i_], DX[i_ - 1]);
    if (i_ < NX) AddLateral(i_ + 1, j_, DX[i_], DX[i_ + 1]);
    if (j_ > 1) AddLateral(i_, j_ - 1, DY[j_], DY[j_ - 1]);
    if (j_ < NY) AddLateral(i_, j_ + 1, DY[j_], DY[j_ + 1]);
    temp_[0] = PotTemp(i_, j_, 0);
    return SolveDiffusion1DSource(0, SoilLayers, SoilLayerThickness.data(), SoilHeatDiff.Column(i_, j_), temp_,
                                  source_.data(), dt_, HeldEnd, HeldEnd, temp_);
  }

  double AdvanceWater() {
    const double* hydCond = SoilHydCond.Column(i_, j_);
    const double* uptake = RootWaterUptake.Column(i_, j_);
    for (int k = 1; k < SoilLayers; ++k) source_[k] = -uptake[k] - hydCond[k] * 1e-6;
    return SolveDiffusion1DSource(0, SoilLayers, SoilLayerThickness.data(), hydDiff_.data(), water_, source_.data(),
                                  dt_, ColumnEnd{true, 0}, HeldEnd, water_);
  }

  const std::vector<SoilConstants>& records_;
  const double dt_, rain_;
  ColumnSoils soils_;
  int i_ = 0, j_ = 0;
  double *temp_ = nullptr, *water_ = nullptr;
  SoilNodes hydDiff_, source_;
};

}  // namespace

void CalcSoil(double dt) {
  std::vector<SoilConstants> soils(SoilDB.Data.begin(), SoilDB.Data.end());
  LargestRates largest;
  ColumnStep step(soils, dt, 0);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) largest.Take(step.Advance(i, j));
  MaxDeltaTSoil = largest.temperature, MaxDeltaQSoil = largest.water;
}

}  // namespace quorvel
