#include <functional>

#include "kernel/model/Constants.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

using Wall = TBuildingWall;
// A member of the wall element, or what a function makes of it.
template <class Value>
tFaceValue OfWall(const Value& value) {
  return [=](const tFace& face) -> double {
    const Wall* wall = face.Element();
    return wall ? std::invoke(value, *wall) : Missing;
  };
}

tFaceValue WallNode(int node) {
  return OfWall([=](const Wall& wall) { return wall.Twallnodes[node] - ZeroCelsius; });
}

// A wall that gets less than half of the direct light above the model is in the shade.
double IsShaded(const Wall& wall) {
  return DirectSWTop <= 0 || static_cast<float>(wall.WallMicroClimate.Rad_Sw_Dir) / DirectSWTop < 0.5;
}

// The element of a single wall holds what its sides receive, but what one of them emits.
double LongwaveBalance(const Wall& wall) { return wall.Rad_lw_input_Wall - wall.SidesInAir * wall.Rad_lw_emitted_Wall; }

int BuildingBehindWall(const tFace& face) { return face.HasWall() ? face.Building() : 0; }

double EnergyToIndoor(const tFace& face) {
  const int building = BuildingBehindWall(face);
  return building > 0 ? BuildingStates[building].Energyflux.toIndoor : Missing;
}

tFaceQuantity IndoorQuantity() {
  if (IndoorTempConst)
    return {"Building: Energy to keep Air Temperature building constant (inside) (W)", EnergyToIndoor};
  return {"Building: Temperature of building (inside) (°C)", BuildingTemperatureAtFace};
}

}  // namespace

double BuildingTemperatureAtFace(const tFace& face) {
  const int building = BuildingBehindWall(face);
  return building > 0 ? BuildingStates[building].Temp - ZeroCelsius : Missing;
}

std::vector<tFaceQuantity> WallQuantities() {
  return {
      {"Wall shading flag ()", OfWall(IsShaded)},
      {"Wall: Temperature Node 1/ outside (°C)", WallNode(0)},
      {"Wall: Temperature Node 2 (°C)", WallNode(1)},
      {"Wall: Temperature Node 3 (°C)", WallNode(2)},
      {"Wall: Temperature Node 4 (°C)", WallNode(3)},
      {"Wall: Temperature Node 5 (°C)", WallNode(4)},
      {"Wall: Temperature Node 6 (°C)", WallNode(5)},
      {"Wall: Temperature Node 7/ inside (°C)", WallNode(6)},
      {"Building: Sum Humidity Flux at facade (g/s*m3)",
       OfWall([](const Wall& wall) { return wall.q_FluxWall * AirDensity; })},
      {"Wall: Longwave radiation emitted by facade (W/m2)", OfWall(&Wall::Rad_lw_emitted_Wall)},
      {"Wall: Wind Speed in front of facade (m/s)",
       OfWall([](const Wall& wall) { return wall.WallMicroClimate.WindSpeed; })},
      {"Wall: Air Temperature in front of facade (°C)",
       OfWall([](const Wall& wall) { return wall.WallMicroClimate.Tair - ZeroCelsius; })},
      {"Wall: Shortwave radiation received at facade (W/m2)", OfWall(&Wall::Rad_Sw_input_Sum_Wall)},
      {"Wall: Absorbed direct shortwave radiation (W/m2)", OfWall(&Wall::Rad_sw_absorbed_Wall)},
      {"Wall: Incoming longwave radiation (W/m2)", OfWall(&Wall::Rad_lw_input_Wall)},
      {"Wall: Reflected shortwave radiation facade (W/m2)", OfWall(&Wall::Rad_sw_reflected_Wall)},
      {"Wall: Sensible Heat transmission coefficient outside (W/m2K)", OfWall(&Wall::HC)},
      {"Wall: Longwave Energy Balance (W/m2)", OfWall(LongwaveBalance)},
      {"Wall: Sensible Heat Flux (W/m2)", OfWall(&Wall::H_Facade)},
      {"Wall: Latent Heat Flux (W/m2)", OfWall(&Wall::LE_Facade)},
      IndoorQuantity(),
      {"Building: Reflected shortwave radiation (W/m2)", OfWall(&Wall::GetSWReflected)},
      {"Building: Longwave radiation emitted (W/m2)", OfWall(&Wall::GetLWEmitted)},
  };
}

void WriteBuildingQDX(const std::string& name, const std::string& title, tSimFileState state) {
  std::vector<tFaceQuantity> quantities = WallQuantities();
  if (GreeningsPresent) Append(quantities, GreeningQuantities());
  WriteFacePair(BuildingsDynamicFolder, name, ResultHeader(fcFacade, "_BLDG_", title, state), quantities);
}

}  // namespace quorvel
