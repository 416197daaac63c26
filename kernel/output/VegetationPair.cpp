#include "kernel/atmosphere/AirFields.h"
#include "kernel/atmosphere/FlowFields.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/ObjectCode.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/ResultPair.h"
#include "kernel/output/TopicWriters.h"
#include "kernel/radiation/RadiationFields.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/surfaces/Isoprene.h"
#include "kernel/surfaces/PlantFields.h"
#include "kernel/surfaces/PlantModel.h"

namespace quorvel {

namespace {

constexpr int FirstPlant3DNumber = 9000;  // of the legend that names the plants on maps

double PlantType(int i, int j, int k) {
  const int plant = PlantOwner(i, j, k);
  const bool isTree = plant >= 0 && PlantList[plant].PlantGeometry == 3;
  return isTree ? FirstPlant3DNumber + PlantList[plant].DBIndex : Missing;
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
      {"Wind Speed at Vegetation (m/s)", WindSpeedAtCell, LeafCells},
      {"Wind Speed Change at Vegetation (%)", WindSpeedChangeAtCell, LeafCells},
      {"Wind Direction at Vegetation (deg)", WindDirectionAtCell, LeafCells},
      {"Local Drag at Vegetation (N/m³)", LocalDrag, LeafCells},
      {"Horizontal Drag at Vegetation (N)", ValueOf(WindLoadLevel), LeafCells},
      {"Horizontal Drag at Vegetation Vertical Sum (N)", ValueOf(WindLoadCumulative), LeafCells},
      {"Air Temperature at Vegetation (°C)", AirTemperatureAtCell, LeafCells},
      {"Spec. Humidity at Vegetation (g/kg)", ValueOf(SpecHumField), LeafCells},
      {"Relative Humidity at Vegetation (%)", RelativeHumidityAtCell, LeafCells},
      {"TKE at Vegetation (m²/m³)", ValueOf(TKEField), LeafCells},
      {"Vegetation LAD (m²/m³)", ValueOf(LADField)},
      {"Direct Sw Radiation (W/m²)", ValueOf(DirectSW), LeafCells},
      {"Diffuse Sw Radiation (W/m²)", DiffuseSWAtCell, LeafCells},
      {"Reflected Sw Radiation (W/m²)", ReflectedSWAtCell, LeafCells},
      {"Mean Radiant Temp. (°C)", MeanRadiantTempAtCell, LeafCells},
      {"Temperature Flux (K*m/s)", LeafHeatFluxAtCell, LeafCells},
      {"Vapour Flux (g/kg*m/s)", LeafVapourFluxAtCell, LeafCells},
      {"Water on Leafes (g/m²)", LeafWaterAtCell, LeafCells},
      {"Leaf Temperature (°C)", LeafTemperatureAtCell, LeafCells},
      {"Aerodynamic Resistance (s/m)", ValueOf(AeroResistance), LeafCells},
      {"Stomata Resistance (s/m)", ValueOf(StomataRes), LeafCells},
      {"Plant CO2 Flux (mg/(m²*s))", LeafCO2FluxAtCell, LeafCells, 0},
      {"Plant Isoprene Flux (mg/cell*h)", IsopreneFlux, LeafCells, 0},
      {"PAR (micro mol m-2 s-1)", CalcPAR, LeafCells, 0},
  };
}

void WriteVegetationQDX(const std::string& name, const std::string& title, tSimFileState state) {
  CalcPlantWindLoad();
  WriteResultPair(VegetationFolder, name, ResultHeader(fcVegetation, "_VEG_", title, state), VegetationQuantities());
}

}  // namespace quorvel
