#include "kernel/surfaces/soil/SurfaceBalance.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Mean.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/model/grid/GridLoops.h"
#include "kernel/numerics/BalanceSearch.h"
#include "kernel/numerics/Emission.h"
#include "kernel/numerics/LatentHeat.h"
#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

namespace {

// The surface of one column: what it receives, and what it gives away at a trial temperature, W/m².
class GroundBalance {
 public:
  GroundBalance(int i, int j) : i_(i), j_(j), air_(TerrainLevel(i, j) + 1), soil_(SoilOfLayer(i, j, 1)) {
    kind_ = SoilKindOfLayer(i, j, 1);
    dry_ = SealedSurface(i, j) && !Irrigated(i, j);
    exchange_ = SurfExchange(i, j) / (DZ[air_] / 2);
    const double direct = LambertFactor(i, j) * DirectSW(i, j, air_);
    const double diffuse = DiffuseSWAtCell(i, j, air_) + RadiationFields[ViewUp](i, j, air_);
    reflected_ = (direct + diffuse) * SurfAlbedo(i, j);
    // Water takes the rest of the light below its surface.
    absorbed_ = kind_ == WaterBody ? 0.45 * (direct * (1 - SurfAlbedo(i, j)) + 0.9 * diffuse)
                                   : (direct + diffuse) * (1 - SurfAlbedo(i, j));
  }

  double operator()(double T) {
    const int above = AirCell(i_, j_, air_ + 1) ? air_ + 1 : air_;  // a passage may be one cell high
    humidity_ =
        HumidityOverGround(kind_, Irrigated(i_, j_), T, SoilWater(i_, j_, 1), soil_.nfc, SpecHumField(i_, j_, above));
    const double leastExchange = KhMin / (DZ[air_] / 2);
    sensible_ = RhoCp * std::max(leastExchange, exchange_) * (T - PotTemp(i_, j_, air_));
    latent_ = dry_ ? 0 : CalcLatentHeatFlux(T, VapourFlux(humidity_));
    toSoil_ = TopSoilConductivity(i_, j_) * (T - SoilTemp(i_, j_, 1)) / (SoilLayerThickness[1] / 2);
    longwave_ = LWFluxes[ViewUp](i_, j_, air_) - EmittedLongwave(T);
    return absorbed_ + longwave_ - latent_ - sensible_ - toSoil_;
  }

  void StoreFluxes() const {
    SurfSWReflected(i_, j_) = reflected_;
    SensHeatFlux(i_, j_) = sensible_, LatHeatFlux(i_, j_) = latent_, SoilHeatFlux(i_, j_) = toSoil_;
    LWBudget(i_, j_) = longwave_;
  }

  void StoreSurface(double T, double humidity) const {
    PotTemp(i_, j_, 0) = T, SpecHumField(i_, j_, 0) = humidity;
    LWEmitted(i_, j_) = EmittedLongwave(T);
    WaterFlux(i_, j_) = SealedSurface(i_, j_) ? 0 : float(AirDensity * VapourFlux(humidity) / 1000);
  }

  double Humidity() const { return humidity_; }

 private:
  // (g/kg) m/s
  double VapourFlux(double humidity) const { return exchange_ * (humidity - SpecHumField(i_, j_, air_)); }
  double EmittedLongwave(double T) const { return CalcEmission(SurfEmissivity(i_, j_), T); }

  int i_, j_, air_;  // the column and its first air level
  const tSoilDataRec& soil_;
  tSoilKind kind_;
  bool dry_;
  double exchange_;  // m/s
  double absorbed_, reflected_;
  double humidity_ = 0, sensible_ = 0, latent_ = 0, toSoil_ = 0, longwave_ = 0;  // at the last trial temperature
};

bool HasGroundSurface(int i, int j) {
  return (BuildingHeight(i, j) == 0 || BuildingBottom(i, j) > 0) && TerrainLevel(i, j) < NZ;
}

void CalcSurfaceTemperature(int i, int j, std::vector<FailedSearch>& failed) {
  FollowExchange(SurfExchange(i, j), KhVert(i, j, 0));
  GroundBalance balance(i, j);
  const BalanceRoot root = FindBalanceTemperature(PotTemp(i, j, 0), 0.5, 0.01, [&](double T) { return balance(T); });
  balance.StoreFluxes();
  const bool possible = root.temperature >= SurfTLowerLimit && root.temperature <= HottestSurface;
  const bool givenUp = root.steps >= FalsePositionMaxSteps;
  if (possible) balance.StoreSurface(root.temperature, balance.Humidity());
  if (!possible || givenUp) failed.push_back({i, j, !possible, givenUp});
}

double WaterAlbedo() {
  const double height = SunPosition.height;
  return height > 5 ? 0.0467 * std::tan((90 - height) * std::numbers::pi / 180) - 0.0139 : 0.4;
}

double AlbedoOfSoil(double water, double saturation) {
  const double wet = water / (saturation + MinValue);
  return wet <= 0.5 ? 0.31 - 0.34 * wet : 0.14;
}

}  // namespace

void CalcSurfaceAlbedo() {
  const double ofWater = WaterAlbedo();
  ParallelFor(1, NX, [=](int i) {
    for (int j = 1; j <= NY; ++j) {
      const tSoilKind kind = SoilKindOfLayer(i, j, 1);
      if (kind == WaterBody || Irrigated(i, j))
        SurfAlbedo(i, j) = ofWater;
      else if (kind == NaturalSoil)
        SurfAlbedo(i, j) = AlbedoOfSoil(SoilWater(i, j, 1), SoilOfLayer(i, j, 1).ns);
    }
  });
}

std::vector<FailedSearch> CalcSurfaceTemperatures() {
  CalcSurfaceAlbedo();
  std::vector<std::vector<FailedSearch>> failed(NX + 1);  // by row, so that the reports come in the order of the grid
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j)
      if (HasGroundSurface(i, j)) CalcSurfaceTemperature(i, j, failed[i]);
  });
  std::vector<FailedSearch> all;
  for (const auto& row : failed) all.insert(all.end(), row.begin(), row.end());
  return all;
}

void ResetSurface(int i, int j) { GroundBalance(i, j).StoreSurface(SurfTResetValue, 7.0); }

double GetMeanSurfaceTemperature() {
  Mean mean;
  ForEachColumn([&](int i, int j) {
    if (BuildingHeight(i, j) == 0) mean.Add(PotTemp(i, j, 0));
  });
  return mean.ValueOr(293);
}

}  // namespace quorvel
