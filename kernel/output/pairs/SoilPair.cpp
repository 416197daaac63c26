#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

namespace {

// Share of the water between two limits of a natural soil, %. Sealed ground holds none, water is full.
template <class Lower, class Upper>
tCellValue Wetness(const Lower& lowerOf, const Upper& upperOf) {
  return [=](int i, int j, int layer) -> double {
    const tSoilDataRec& soil = SoilOfLayer(i, j, layer);
    if (soil.versiegelung == SealedSoil) return 0;
    if (soil.versiegelung != NaturalSoil) return soil.versiegelung == WaterBody ? 100 : -1;
    const double lower = lowerOf(soil), upper = upperOf(soil);
    if (upper <= lower) return SoilWater(i, j, layer) >= upper ? 100 : 0;
    return (SoilWater(i, j, layer) - lower) / (upper - lower) * 100;
  };
}

}  // namespace

std::vector<tQuantity> SoilQuantities() {
  const auto none = [](const tSoilDataRec&) { return 0; };
  const auto wiltingPoint = [](const tSoilDataRec& soil) { return soil.nwilt; };
  const auto fieldCapacity = [](const tSoilDataRec& soil) { return soil.nfc; };
  const auto saturation = [](const tSoilDataRec& soil) { return soil.ns; };
  return {
      {"Temperature (°C)", [](int i, int j, int layer) { return SoilTemp(i, j, layer) - ZeroCelsius; }},
      {"Volumetic Water Content (m3 H20/m3)", ValueOf(SoilWater)},
      {"Relative Soil Wetness related to sat (%)", Wetness(none, saturation)},
      {"Relative Soil Wetness related to av. field capacity (%)", Wetness(wiltingPoint, fieldCapacity)},
      {"Local RAD (normalized) (m²/m³)", ValueOf(RootAreaDensity)},
      {"Local RAD Owner ()", ValueOf(RootOwner)},
      {"Root Water Uptake (g H20/m3*1/s)",
       [](int i, int j, int layer) { return RootWaterUptake(i, j, layer) * WaterDensity * 1000; }},
  };
}

void WriteSoilQDX(const std::string& name, const std::string& title, tSimFileState state) {
  TQDXFile header = ResultHeader(fcSoil, "_SO_", title, state);
  header.zZeroAtTop = true;
  header.GridsK = SoilLayers;
  header.sizedz.assign(SoilLayerThickness.begin() + 1, SoilLayerThickness.end());
  WriteResultPair(SoilFolder, name, header, SoilQuantities());
}

}  // namespace quorvel
