#include "kernel/model/fields/SoilFields.h"

#include "kernel/model/grid/Grid.h"

namespace quorvel {

Field2<std::string> ProfileID;
Field2<std::uint16_t> ProfileIndex;
Field3<std::uint16_t> SoilType;
Field2<std::uint8_t> Irrigated, SealedSurface;
Field2<double> SurfAlbedo, SurfEmissivity;

Field3<double> SoilTemp, SoilWater, SoilHeatDiff, SoilHydCond, SoilWaterAvail, RootWaterUptake;

Field2<double> SensHeatFlux, LatHeatFlux, SoilHeatFlux, LWBudget, LWEmitted, SurfSWReflected, SurfExchange;
Field2<float> WaterFlux, WaterInput;
Field2<double> TopSoilConductivity;

double MaxDeltaTSoil = 0, MaxDeltaQSoil = 0;

namespace {

const auto LayerFields = {&SoilTemp, &SoilWater, &SoilHeatDiff, &SoilHydCond, &SoilWaterAvail, &RootWaterUptake};
const auto SurfaceFields = {&SurfAlbedo, &SurfEmissivity, &SensHeatFlux,    &LatHeatFlux,  &SoilHeatFlux,
                            &LWBudget,   &LWEmitted,      &SurfSWReflected, &SurfExchange, &TopSoilConductivity};

}  // namespace

void AllocateSoilArrays() {
  const int ni = NXAlloc + 1, nj = NYAlloc + 1;
  for (auto* field : LayerFields) field->Resize(ni, nj, SoilLayers + 1);
  for (auto* field : SurfaceFields) field->Resize(ni, nj);
  for (auto* field : {&WaterFlux, &WaterInput}) field->Resize(ni, nj);
  for (auto* field : {&Irrigated, &SealedSurface}) field->Resize(ni, nj);
  SoilType.Resize(ni, nj, SoilLayers + 1);
  ProfileID.Resize(ni, nj);
  ProfileIndex.Resize(ni, nj);
}

void ResetSoilArrays() {
  for (auto* field : LayerFields) field->Fill(0);
  for (auto* field : SurfaceFields) field->Fill(0);
  for (auto* field : {&WaterFlux, &WaterInput}) field->Fill(0);
  for (auto* field : {&Irrigated, &SealedSurface}) field->Fill(0);
  SoilWaterAvail.Fill(1);
  SoilType.Fill(0);
  ProfileIndex.Fill(0);
  MaxDeltaTSoil = MaxDeltaQSoil = 0;
}

}  // namespace quorvel
