#include "kernel/surfaces/soil/SoilModel.h"

#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

namespace {

// The value of the layer's group: 1-7, 8-11, 12-14 or 15-19.
double OfGroup(int layer, double upper, double middle, double deep, double bedrock) {
  return layer <= 7 ? upper : layer <= 11 ? middle : layer <= 14 ? deep : bedrock;
}

template <class Action>
void ForEachLayer(const Action& action) {
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= SoilLayers; ++k) action(i, j, k);
  });
}

}  // namespace

void InitSoilMoisture() {
  ForEachLayer([](int i, int j, int k) {
    const double percent = OfGroup(k, SoilWaterUpper, SoilWaterMiddle, SoilWaterDeep, SoilWaterBedrock);
    const tSoilKind kind = SoilKindOfLayer(i, j, k);
    SoilWater(i, j, k) = kind == NaturalSoil ? StartWaterContent(SoilOfLayer(i, j, k), percent)
                         : kind == WaterBody ? 1
                                             : 0;
  });
}

void InitSoilTemperature() {
  ForEachLayer([](int i, int j, int k) {
    SoilTemp(i, j, k) = OfGroup(k, SoilTempUpper, SoilTempMiddle, SoilTempDeep, SoilTempBedrock);
  });
}

double GetSoilWaterAvailability(int i, int j, int layer) {
  const tSoilDataRec& soil = SoilOfLayer(i, j, layer);
  if (soil.versiegelung != NaturalSoil) return 0;
  return SoilTemp(i, j, layer) < Frozen ? LeastWaterAvail : AvailableShare(soil, SoilWater(i, j, layer));
}

void UpdateSoilWaterAvail() {
  ForEachLayer([](int i, int j, int k) { SoilWaterAvail(i, j, k) = GetSoilWaterAvailability(i, j, k); });
}

void IrrigateSoilProfile(const std::vector<std::string>& event) {
  if (event.size() < 2 || event[1] != "IrrigateSoilProfile") return;
  double percent[3]{};
  bool valid = event.size() >= 6;
  for (int n = 0; valid && n < 3; ++n) percent[n] = ReadReal(event[3 + n], &valid);
  if (!valid) {
    PostLogLine("!! An irrigation event needs a soil profile and three percentages. It is left out.", fStError);
    return;
  }
  ForEachLayer([&](int i, int j, int k) {
    if (ProfileDB.Data[ProfileIndex(i, j)].Code != event[2]) return;
    const double ofLayer = OfGroup(k, percent[0], percent[1], percent[2], SoilWaterBedrock);
    SoilWater(i, j, k) = WaterContent(SoilOfLayer(i, j, k), ofLayer / 100);
  });
}

}  // namespace quorvel
