#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/ObjectCode.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/surfaces/plants/Isoprene.h"
#include "kernel/surfaces/plants/PlantModel.h"

namespace quorvel {

namespace {

double PlantType(int i, int j, int k) {
  const int plant = PlantOwner(i, j, k);
  const bool isTree = plant >= 0 && PlantList[plant].PlantGeometry == Plant3D;
  return isTree ? Plant3DDB.CodeOf(PlantList[plant].DBIndex) : Missing;
}

// N/m³
double LocalDrag(int i, int j, int k) {
  const auto speed = static_cast<float>(WindSpeedAtCell(i, j, k));
  return double(speed) * speed * AirDensity * PlantDragCoef * LADField(i, j, k) * 0.5;
}

double IsopreneFlux(int i, int j, int k) { return IsopreneActive ? GetIsopreneFluxPerHour(i, j, k) : 0; }

}  // namespace

std::vector<tQuantity> VegetationQuantities() {
  return {
      {"Objects ( )", VegetationFileObjectCode},
      {"Plant Index ( )", ValueOf(PlantOwner)},
      {"Plant Type ID ()", PlantType},
      {"Flow u (m/s)", ValueOf(UWind)},
      {"Flow v (m/s)", ValueOf(VWind)},
      {"Flow w (m/s)", ValueOf(WWind)},
      {"Wind Speed at Vegetation (m/s)", WindSpeedAtCell, InLeaves},
      {"Wind Speed Change at Vegetation (%)", WindSpeedChangeAtCell, InLeaves},
      {"Wind Direction at Vegetation (deg)", WindDirectionAtCell, InLeaves},
      {"Local Drag at Vegetation (N/m³)", LocalDrag, InLeaves},
      {"Horizontal Drag at Vegetation (N)", ValueOf(WindLoadLevel), InLeaves},
      {"Horizontal Drag at Vegetation Vertical Sum (N)", ValueOf(WindLoadCumulative), InLeaves},
      {"Air Temperature at Vegetation (°C)", AirTemperatureAtCell, InLeaves},
      {"Spec. Humidity at Vegetation (g/kg)", ValueOf(SpecHumField), InLeaves},
      {"Relative Humidity at Vegetation (%)", RelativeHumidityAtCell, InLeaves},
      {"TKE at Vegetation (m²/m³)", ValueOf(TKEField), InLeaves},
      {"Vegetation LAD (m²/m³)", ValueOf(LADField)},
      {"Direct Sw Radiation (W/m²)", ValueOf(DirectSW), InLeaves},
      {"Diffuse Sw Radiation (W/m²)", DiffuseSWAtCell, InLeaves},
      {"Reflected Sw Radiation (W/m²)", ReflectedSWAtCell, InLeaves},
      {"Mean Radiant Temp. (°C)", MeanRadiantTempAtCell, InLeaves},
      {"Temperature Flux (K*m/s)", LeafHeatFluxAtCell, InLeaves},
      {"Vapour Flux (g/kg*m/s)", LeafVapourFluxAtCell, InLeaves},
      {"Water on Leafes (g/m²)", LeafWaterAtCell, InLeaves},
      {"Leaf Temperature (°C)", LeafTemperatureAtCell, InLeaves},
      {"Aerodynamic Resistance (s/m)", ValueOf(AeroResistance), InLeaves},
      {"Stomata Resistance (s/m)", ValueOf(StomataRes), InLeaves},
      {"Plant CO2 Flux (mg/(m²*s))", LeafCO2FluxAtCell, InLeaves, 0},
      {"Plant Isoprene Flux (mg/cell*h)", IsopreneFlux, InLeaves, 0},
      {"PAR (micro mol m-2 s-1)", CalcPAR, InLeaves, 0},
  };
}

void WriteVegetationQDX(const std::string& name, const std::string& title, tSimFileState state) {
  CalcPlantWindLoad();
  WriteResultPair(VegetationFolder, name, ResultHeader(fcVegetation, "_VEG_", title, state), VegetationQuantities());
}

}  // namespace quorvel
