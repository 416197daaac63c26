#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/model/Clock.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/ObjectCode.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

// Against the value of the undisturbed column at the same height.
tCellValue Normalised(const Field3<double>& field, const std::vector<double>& column) {
  return [&](int i, int j, int k) { return field(i, j, k) / (column[k] + MinValue); };
}

double BuildingNumber(int i, int j, int k) { return GetOrgBuildingNr(BuildingNrGrid(i, j, k)); }

// The spray is kept in grams; the files tell micrograms, as of all that sources emit.
tCellValue InMicrograms(const Field3<double>& grams) {
  return [&](int i, int j, int k) { return grams(i, j, k) * 1e6; };
}
double SpraySourceOfCell(int i, int j, int k) { return SpraySource(i, j, k) * 1e6 * DX[i] * DY[j] * DZ[k]; }

}  // namespace

std::vector<tQuantity> WindQuantities() {
  return {
      {"Flow u (m/s)", ValueOf(UWind)},
      {"Flow v (m/s)", ValueOf(VWind)},
      {"Flow w (m/s)", ValueOf(WWind)},
      {"Wind Speed (m/s)", WindSpeedAtCell},
      {"Wind Speed Change (%)", WindSpeedChangeAtCell},
      {"Wind Direction (deg)", WindDirectionAtCell},
  };
}

std::vector<tQuantity> AtmosphereQuantities() {
  std::vector<tQuantity> quantities{{"Objects ( )", AtmosphereFileObjectCode}};
  Append(quantities, WindQuantities());
  Append(quantities, {
                         {"Pressure Perturbation (Diff)", ValueOf(PressurePert), InAir, 0},
                         {"Potential Air Temperature (°C)", AirTemperatureAtCell, InAir},
                         {"Air Temperature Delta (K)", TemperatureDeltaAtCell, InAir},
                         {"Air Temperature Change (K/h)", TemperatureChangeAtCell},
                         {"Spec. Humidity (g/kg)", ValueOf(SpecHumField)},
                         {"Relative Humidity (%)", RelativeHumidityAtCell, InAir},
                         {"TKE (m²/m³)", ValueOf(TKEField)},
                         {"Dissipation (m³/m³)", ValueOf(DissipationField)},
                         {"Vertical Exchange Coef. Impuls (m²/s)", ValueOf(KmVert)},
                         {"Horizontal Exchange Coef. Impuls (m²/s)", ValueOf(KmHor)},
                         {"Vegetation LAD (m²/m³)", ValueOf(LADField)},
                         {"Direct Sw Radiation (W/m²)", ValueOf(DirectSW)},
                         {"Diffuse Sw Radiation (W/m²)", DiffuseSWAtCell},
                         {"Reflected Sw Radiation (W/m²)", ReflectedSWAtCell, InAir},
                         {"Temperature Flux (K*m/s)", LeafHeatFluxAtCell, InLeaves},
                         {"Vapour Flux (g/kg*m/s)", LeafVapourFluxAtCell, InLeaves},
                         {"Water on Leafes (g/m²)", LeafWaterAtCell, InLeaves},
                         {"Leaf Temperature (°C)", LeafTemperatureAtCell, InLeaves},
                         {"Local Mixing Length (m)", ValueOf(MixingLength)},
                         {"Mean Radiant Temp. (°C)", MeanRadiantTempAtCell},
                         {"TKE normalised 1D ( )", Normalised(TKEField, TKE1D)},
                         {"Dissipation normalised 1D ( )", Normalised(DissipationField, Eps1D)},
                         {"Km normalised 1D ( )", Normalised(KmVert, Km1D)},
                         {"TKE Mechanical Turbulence Prod. ( )", ShearProductionAtCell},
                         {"Stomata Resistance (s/m)", ValueOf(StomataRes), InLeaves},
                         {"CO2 (mg/m3)", CO2AtCell},
                         {"CO2 (ppm)", CO2ppmAtCell, InAir, 0},
                         {"Plant CO2 Flux (mg/m²s)", LeafCO2FluxAtCell, InLeaves, 0},
                         {"Div Rlw Temp change (K/h)", LongwaveHeatingAtCell},
                         {"Building Number ()", BuildingNumber},
                     });
  if (SprayActive)
    Append(quantities, {{"Spray source (ug/s)", SpraySourceOfCell},
                        {"Spray concentration (ug/m³)", InMicrograms(SprayConc)},
                        {"Spray evaporation (ug/(m³s)", InMicrograms(SprayEvaporation)},
                        {"Spray cooling (K/s)", ValueOf(SprayCooling)}});
  return quantities;
}

void PrepareAtmosphereQuantities() {
  if (ModelTime == 0) ModelTime = 1;  // changes are told per hour
  CalcMixingLength3D();
}

void WriteAtmosphereQDX(const std::string& name, const std::string& title, tSimFileState state) {
  PrepareAtmosphereQuantities();
  WriteResultPair(AtmosphereFolder, name, ResultHeader(fcAtmosphere, "_AT_", title, state), AtmosphereQuantities());
}

}  // namespace quorvel
