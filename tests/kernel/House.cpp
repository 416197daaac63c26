#include "tests/kernel/House.h"

#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {

namespace {

constexpr Block Columns{4, 5, 4, 5};
constexpr int Levels = 3;

tMaterialDataRec Material(float conductivity, float density, float specificHeat) {
  tMaterialDataRec material;
  material.heattransmission = conductivity, material.Density = density, material.specificHeat = specificHeat;
  material.absorption = 0.7F, material.reflection = 0.3F, material.emissivity = 0.9F;
  return material;
}

}  // namespace

tMaterialDataRec Brick() { return Material(0.8F, 1600, 900); }
tMaterialDataRec Insulation() { return Material(0.04F, 30, 1400); }
tMaterialDataRec Concrete() { return Material(2, 2300, 1000); }

tMaterialDataRec Glass() {
  tMaterialDataRec glass = Material(1, 2500, 800);
  glass.absorption = 0.1F, glass.reflection = 0.1F, glass.transmission = 0.8F;
  return glass;
}

void BuildHouse(const std::array<Layer, 3>& layers, double cellSize) {
  EmptyWorld(8, 8, 8, cellSize);
  CPUSettings.SetActiveCores(1);  // a small world, many steps: threads would only wait for one another
  DefineGround({Loam()});
  AddBuilding(Columns, Levels);
  AddBrickWalls();
  tWallDataRec& wall = WallDB.Data[0];
  wall.transmissionWall = 1;
  for (int layer = 0; layer < 3; ++layer) {
    MaterialDB.Data[layer] = layers[layer].material;
    wall.materialIndex[layer] = layer, wall.thicknessLayer[layer] = layers[layer].thickness;
    wall.transmissionWall *= layers[layer].material.transmission;
  }
  for (int i = Columns.i1; i <= Columns.i2; ++i)
    for (int j = Columns.j1; j <= Columns.j2; ++j)
      for (int k = 1; k <= Levels; ++k) BuildingNrGrid(i, j, k) = 7;
  SetupBuildings();
  SurfTLowerLimit = 250;
  SetWeather({});
}

tGreeningDataRec Greening(float leafArea, float layer, float airGap) {
  tGreeningDataRec greening;
  greening.LAI = leafArea, greening.SimplePlantThickness = 0.2F, greening.LeafAngleDistribution = 0.5F;
  greening.hasSubstrate = layer > 0, greening.sthicknessLayer.fill(layer), greening.AirGap = airGap;
  greening.SubstrateEmis = 0.95F, greening.SubstrateAlbedo = 0.3F, greening.WateringCoefficient = 0.8F;
  return greening;
}

void GreenHouse(const tGreeningDataRec& greening) {
  GreeningDB.Data[0] = greening;
  PlantDB.Data[0].leafGeometry = LT_DECIDUOUS;
  PlantDB.Data[0].Albedo = 0.2F, PlantDB.Data[0].Transmittance = 0.1F;
  GreeningDBIndexX(Columns.i1, Columns.j1, Levels) = GreeningDBIndexZ(Columns.i1, Columns.j1, Levels + 1) = 0;
  SetupBuildings();
}

TBuildingWall& WestWall(bool greened) {
  return WallElements[WallElementIndexX(Columns.i1, greened ? Columns.j1 : Columns.j2, Levels)];
}
TBuildingWall& Roof(bool greened) {
  return WallElements[WallElementIndexZ(Columns.i1, greened ? Columns.j1 : Columns.j2, Levels + 1)];
}

void SetWeather(const HouseWeather& weather) {
  PotTemp.Fill(weather.T), SpecHumField.Fill(weather.q), CO2Field.Fill(568);
  SetWind(Wind{weather.wind, 0, 0});
  SunPosition = {.height = 45, .azimuth = 270};
  DirectSW.Fill(weather.sun), DiffuseSWTop = weather.diffuse, DiffuseSWFactor.Fill(1);
  for (auto& flux : LWFluxes) flux.Fill(float(weather.longwave));
}

void StepHouse(int steps, double dt) {
  for (int step = 0; step < steps; ++step) {
    ModelTime += dt;
    CalcWallExchange();
    UpdateBuildings();
  }
}

}  // namespace quorvel
