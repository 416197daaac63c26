#include "kernel/surfaces/Buildings.h"

#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/surfaces/BuildingWall.h"

namespace quorvel {

Field3<std::int16_t> WallDBIndexX, WallDBIndexY, WallDBIndexZ;
Field3<std::uint8_t> SingleWallX, SingleWallY, SingleWallZ;
Field3<std::int16_t> GreeningDBIndexX, GreeningDBIndexY, GreeningDBIndexZ;
Field3<int> WallElementIndexX, WallElementIndexY, WallElementIndexZ;
bool HasSingleWalls = false;

Field3<int> BuildingNrGrid;
Field2<int> BuildingNrGrid2D;
Field2<std::uint8_t> FixedHeight;

std::vector<TBuildingModelstate> BuildingStates;
int BuildingCount = 0;
tBuildingList AreaBuildingList;

float MeanWallTemperature = 293;
Field3<double> AirConHeatSource;

void AllocateBuildingArrays() {
  const int ni = NXAlloc + 1, nj = NYAlloc + 1, nk = NZAlloc + 2;
  for (auto* index :
       {&WallDBIndexX, &WallDBIndexY, &WallDBIndexZ, &GreeningDBIndexX, &GreeningDBIndexY, &GreeningDBIndexZ})
    index->Resize(ni, nj, nk);
  for (auto* flag : {&SingleWallX, &SingleWallY, &SingleWallZ}) flag->Resize(ni, nj, nk);
  for (auto* index : {&WallElementIndexX, &WallElementIndexY, &WallElementIndexZ, &BuildingNrGrid})
    index->Resize(ni, nj, nk);
  BuildingNrGrid2D.Resize(ni, nj);
  FixedHeight.Resize(ni, nj);
  if (AirConHeat) AirConHeatSource.Resize(ni, nj, NZAlloc + 1);
}

// PENDING
void SetupBuildings() {}
void RenumberBuildings() {}
void CalcBuildingVolumes() {}
void CalcBuildingEnvelopes() {}
void SetIndoorTemperature(double) {}
void ResetBuildingStates() {}
void ResetBuildingFluxes(int) {}
void FreeBuildingWalls() {}
int GetOrgBuildingNr(int) { return -999; }
double GetBuildingMeanLWEmitted(int) { return 0; }
double GetBuildingMeanSWReflected(int) { return 0; }
double GetBuildingMeanWallTemperature(int) { return 0; }
void UpdateBuildings() {}
double CalcMeanWallTemperature() { return MeanWallTemperature; }

}  // namespace quorvel
