#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "common/system/Field.h"
#include "kernel/surfaces/buildings/BuildingList.h"

namespace quorvel {

class TBuildingWall;

// Building of a cell and of a column: the number of the area input, and from RenumberBuildings on the position in
// BuildingStates. 0 = none.
extern Field3<int> BuildingNrGrid;
extern Field2<int> BuildingNrGrid2D;

// 1 = the heights of the column's building count from the model base, not from the terrain. By the area-input loader
extern Field2<std::uint8_t> FixedHeight;

// Sums over the wall elements of a building in the last building step, W
struct TEnergyFlux {
  double toIndoor = 0;    // into the indoor air
  double conduction = 0;  // its part through the inner surface
  double SWtransmitted = 0;
  double SWfacadeIncoming = 0;
  double LWfacadeAbsorbed = 0;
  double LWFacadeout = 0;
  double SWfacadeAbsorbed = 0;
  double Houtside = 0;  // from the outside air to the facade
};

// The same, g/s
struct TVapourFlux {
  double fromGreening = 0;
  double fromSubstrate = 0;
};

struct TBuildingModelstate {
  bool ispresent = false;  // has at least one cell
  int orgBuildingNr = -1;  // number in the area input
  std::string name;
  double volume = 0;                // m³
  double surroundingAirVolume = 0;  // of the cells in front of the envelope, m³
  double Facadesurface = 0;         // envelope, m²
  double Temp = 0;                  // indoor air, K
  double TempCompensateAirCon = 0;  // K
  double Tair_at_facade = 0;        // sum of element area times air temperature, K m²
  TEnergyFlux Energyflux;
  TVapourFlux VapourFlux;
};

// The buildings from 1 to BuildingCount; entry 0 stands for walls without a numbered building and is never present.
extern std::vector<TBuildingModelstate> BuildingStates;
extern int BuildingCount;
extern tBuildingList AreaBuildingList;  // written by the area-input loader

extern double LastBuildingUpdateTime;    // ModelTime of the last building step, s
extern float MeanWallTemperature;        // of the outer surfaces of all facades, K
extern Field3<double> AirConHeatSource;  // waste heat in front of facades, K/s; sized when AirConHeat is set

void AllocateBuildingArrays();

// Sets up buildings and wall elements from the gridded area.
void SetupBuildings();
void RenumberBuildings();
void CalcBuildingVolumes();
void CalcBuildingEnvelopes();
void SetIndoorTemperature(double temperature);
void ResetBuildingFluxes(int building);
void FreeBuildingWalls();

int GetOrgBuildingNr(int building);  // -999 = no such building

// Means over the wall elements of a building; over all elements when it has 10 or fewer.
double GetBuildingMeanLWEmitted(int building);
double GetBuildingMeanSWReflected(int building);
double GetBuildingMeanWallTemperature(int building);
// Such means of all buildings in one pass, by position in BuildingStates.
std::vector<double> GetBuildingMeans(double (*valueOf)(const TBuildingWall& wall));

// One step of all walls and buildings.
void UpdateBuildings();
// Renews MeanWallTemperature and returns it.
double CalcMeanWallTemperature();

}  // namespace quorvel
