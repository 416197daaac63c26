#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/radiation/ViewFactors.h"

namespace quorvel {

namespace {

double SoilProfile(int i, int j, int k) { return AirCell(i, j, k) ? ProfileDB.CodeOf(ProfileIndex(i, j)) : -1; }

double Exposition(int i, int j, int) {
  if (SurfaceExposition(i, j) == Missing) return Missing;
  return DirectionOnMap(SurfaceExposition(i, j));
}

double DirectOnSurface(int i, int j, int k) { return DirectSW(i, j, k) * LambertFactor(i, j); }
double DirectOnHorizontal(int i, int j, int k) { return DirectSW(i, j, k) * DirectSWHorFactor(i, j); }

}  // namespace

std::vector<tQuantity> SurfaceQuantities() {
  return {
      {"Index Surface Grid ()", ValueOf(TerrainLevel)},
      {"Soil Profile Type ()", AboveSurface(SoilProfile)},
      {"z Topo (m)", ValueOf(TerrainHeight)},
      {"Surface inclination (°)", ValueOf(SurfaceInclination)},
      {"Surface exposition (°)", Exposition},
      {"Shadow Flag ()", [](int i, int j, int) -> double { return ShadowFlag(i, j) == 1; }},
      {"T Surface (°C)", OnSurface(AirTemperatureAtCell)},
      {"T Surface Diff. (K)", SurfaceTemperatureDelta},
      {"T Surface Change (K/h)", OnSurface(TemperatureChangeAtCell)},
      {"q Surface (g/kg)", OnSurface(ValueOf(SpecHumField))},
      {"uv above Surface (m/s)", AboveSurface(HorizontalWindSpeedAtCell)},
      {"Sensible heat flux (W/m2)", ValueOf(SensHeatFlux)},
      {"Exchange Coeff. Heat (m2/s)", OnSurface(ValueOf(KhVert))},
      {"Latent heat flux (W/m2)", ValueOf(LatHeatFlux)},
      {"Soil heat Flux (W/m2)", ValueOf(SoilHeatFlux)},
      {"Q_Sw Direct (W/m2)", AboveSurface(DirectOnSurface)},
      {"Q_Sw Direct Horizontal (W/m2)", AboveSurface(DirectOnHorizontal)},
      {"Q_Sw Diffuse Horizontal (W/m2)", AboveSurface(DiffuseSWAtCell)},
      {"Q_Sw Reflected Received Horizontal (W/m2)", AboveSurface(ValueOf(RadiationFields[ViewUp]))},
      {"Lambert Factor ()", ValueOf(LambertFactor)},
      {"Q_Lw emitted (W/m2)", ValueOf(LWEmitted)},
      {"Q_Lw budget (W/m2)", ValueOf(LWBudget)},
      {"Q_Lw Sum all Fluxes (W/m2)", AboveSurface(ValueOf(LWFluxes[ViewUp]))},
      {"Water Flux (g/m2s)", [](int i, int j, int) { return WaterFlux(i, j) * 1000.0; }},
      {"Sky-View-Faktor ()", AboveSurface([](int i, int j, int k) { return ViewShedGrid(i, j, k).Sky; })},
      {"Building Height (m)", ValueOf(BuildingHeight)},
      {"Surface Albedo ()", ValueOf(SurfAlbedo)},
      {"Deposition Speed (mm/s)", [](int i, int j, int) { return ValueIfSized(DepositionSpeed[1], i, j, 0) * 1000; }},
      {"Mass Deposed (µg/m2)", [](int i, int j, int) { return ValueIfSized(MassDeposed[1], i, j, 0); }},
      {"z node Rudida ()", ValueOf(BioClimateLevel)},
      {"z Rudida (m)", AtPedestrian([](int, int, int k) { return ZLevel[k]; })},
      {"T Air Rudida (°C)", AtPedestrian(AirTemperatureAtCell)},
      {"q Air Rudida (g/kg)", AtPedestrian(ValueOf(SpecHumField))},
      {"TMRT Rudida (°C)", AtPedestrian(MeanRadiantTempAtCell)},
      {"Wind Speed Rudida (m/s)", AtPedestrian(WindSpeedAtCell)},
      {"Mass Rudida (ug/m3)", AtPedestrian(UserPollutantAtCell)},
      {"Receptors ()", [](int i, int j, int) { return HasReceptor(i, j); }},
  };
}

void WriteSurfaceQDX(const std::string& name, const std::string& title, tSimFileState state) {
  WriteResultPair(SurfaceFolder, name, SurfaceHeader("_FX_", title, state), SurfaceQuantities());
}

}  // namespace quorvel
