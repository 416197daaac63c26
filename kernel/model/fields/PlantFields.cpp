#include "kernel/model/fields/PlantFields.h"

#include "kernel/model/Constants.h"
#include "kernel/model/Mean.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLoops.h"

namespace quorvel {

std::vector<tPlantListItem> PlantList;
std::vector<tPlantPositionItem> PlantPositions;
Field2<std::string> SimplePlantID;
Field2<int> SimplePlantIndex;

Field3<double> LADField, LADBase, RootAreaDensity;
Revision LeafRevision;
Field2<std::uint8_t> LeafColumn;
Field3<int> PlantOwner, RootOwner;

Field3<float> LeafTemp, AeroResistance, StomataRes, LeafWater, WetLeafFraction;
Field3<float> LeafSensFlux, Transpiration, LeafEvaporation;
Field3<double> LeafHeatFlux, LeafVapourFlux;
Field3<float> WindLoadLevel, WindLoadCumulative;

namespace {

const auto LeafStates = {&LeafTemp,     &AeroResistance, &StomataRes,      &LeafWater,     &WetLeafFraction,
                         &LeafSensFlux, &Transpiration,  &LeafEvaporation, &WindLoadLevel, &WindLoadCumulative};
const auto LeafFields = {&LADField, &LADBase, &LeafHeatFlux, &LeafVapourFlux};

// The plant whose leaves fill a cell; null when there is none.
const tPlantListItem* PlantAtCell(int i, int j, int k) {
  if (!(LADField(i, j, k) > 0)) return nullptr;
  const int owner = PlantOwner(i, j, k);
  return owner >= 0 && owner < static_cast<int>(PlantList.size()) ? &PlantList[owner] : nullptr;
}

bool HasGeometry(const tPlantListItem* plant, int geometry) { return plant && plant->PlantGeometry == geometry; }

}  // namespace

void AllocatePlantArrays() {
  const int ni = NXAlloc + 1, nj = NYAlloc + 1, nk = NZAlloc + 1;
  for (auto* field : LeafStates) field->Resize(ni, nj, nk);
  for (auto* field : LeafFields) field->Resize(ni, nj, nk);
  PlantOwner.Resize(ni, nj, nk);
  RootAreaDensity.Resize(ni, nj, SoilLayers + 1);
  RootOwner.Resize(ni, nj, SoilLayers + 1);
  SimplePlantID.Resize(ni, nj);
  SimplePlantIndex.Resize(ni, nj);
  LeafColumn.Resize(ni, nj);
}

void ResetPlantArrays() {
  LeafColumn.Fill(0);
  for (auto* field : LeafStates) field->Fill(0);
  for (auto* field : LeafFields) field->Fill(0);
  RootAreaDensity.Fill(0);
  PlantOwner.Fill(Missing);
  RootOwner.Fill(Missing);
  SimplePlantIndex.Fill(Missing);
  PlantList.clear();
}

void InitLeafTemperature() {
  ForEachCell([](int i, int j, int k) {
    if (LADField(i, j, k) != 0) LeafTemp(i, j, k) = float(PotTemp(i, j, k));
  });
}

double GetMeanLeafTemperature() {
  Mean mean;
  ForEachCell([&](int i, int j, int k) {
    if (LeafTemp(i, j, k) != 0) mean.Add(LeafTemp(i, j, k));
  });
  return mean.ValueOr(0);
}

int GetPlantDBIndexAtCell(int i, int j, int k) {
  const tPlantListItem* plant = PlantAtCell(i, j, k);
  return plant ? plant->DBIndex : -1;
}

bool IsSimplePlantCell(int i, int j, int k) { return HasGeometry(PlantAtCell(i, j, k), SimplePlant); }

bool Is3DPlantCell(int i, int j, int k) { return HasGeometry(PlantAtCell(i, j, k), Plant3D); }

}  // namespace quorvel
