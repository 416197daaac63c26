#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/system/Field.h"
#include "kernel/model/Revision.h"
#include "kernel/model/grid/GridCell.h"

namespace quorvel {

// A three-dimensional plant of the area input. DBIndex is filled by the plant gridding.
struct tPlantPositionItem {
  int rootcell_i = 0, rootcell_j = 0, rootcell_k = 0;  // without the nesting border
  std::string plantID;
  int DBIndex = -999;
  std::string name;
  bool Observe = false;  // write a time series
};

enum tPlantGeometry { PlantNotPlaced = 0, SimplePlant = 1, Plant3D = 3 };

// A plant on the grid. The first group is written by the plant gridding, the rest by CalcPlantLeafStatistics,
// CalcPlantWaterAccess and CalcPlantWindLoad.
struct tPlantListItem {
  std::string name;
  std::uint8_t PlantGeometry = PlantNotPlaced;  // tPlantGeometry
  int DBIndex = -999;                           // in the database of its kind
  bool isLSystemBased = false;
  bool OnRoof = false;
  bool Observe = false;
  tGridCell RootCell;

  float LeafSurface = 0;  // m²
  int LeafCells = 0;
  float RootSurface = 0;             // m²
  float AffectedSoilArea = 0;        // soil volume with roots, m³
  float TranspirationFlux = 0;       // g/s
  float WaterAccessFactor = 0;       // available share of the water at the roots, weighted by root area, 0 to 1
  float WaterAccessFactorNew = 0;    // the same from the sums over the root zone
  float WaterAvailabilityNorm = 0;   // mean water content of the root zone, m³/m³
  float WaterAvailabilityTotal = 0;  // m³
  float WiltingNorm = 0;             // mean wilting point of the root zone, m³/m³
  float rsAverage = 0;               // s/m
  float TLeafAverage = 0, TLeafmin = 0, TLeafmax = 0;  // K
  float DragAtStem = 0;                                // N
  float LatentHeatFluxAvg = 0;                         // W/m²
  float IsopreneFluxAvg = 0, IsopreneFluxTotal = 0;    // mg/h, per leaf cell and of the plant
  float ReceivedPARAvg = 0;                            // µmol/(m² s)
};

extern std::vector<tPlantListItem> PlantList;           // by the plant gridding; PlantOwner and RootOwner point into it
extern std::vector<tPlantPositionItem> PlantPositions;  // by the area-input loader

// Simple plants of the columns
extern Field2<std::string> SimplePlantID;  // empty = none. By the area-input loader
extern Field2<int> SimplePlantIndex;       // record in the plant database, -999 = none. By LinkSimplePlants

// Leaves, by cell. Written by the plant gridding and ApplySeasonalLAD.
extern Field3<double> LADField;          // leaf area density of the day, m²/m³
extern Field3<double> LADBase;           // the same in full leaf
extern Revision LeafRevision;            // of LADField within a run
extern Field3<int> PlantOwner;           // plant in PlantList that owns the leaves, -999 = none
extern Field2<std::uint8_t> LeafColumn;  // 1 = has leaves at some time of the year; only there leaves give anything

// Roots, (i, j, soil layer). Written by the plant gridding.
extern Field3<double> RootAreaDensity;  // m²/m³
extern Field3<int> RootOwner;           // plant in PlantList that owns the roots, -999 = none

// State of the leaves, by cell. Written by the plant model.
extern Field3<float> LeafTemp;         // K; 0 in cells that never had leaves
extern Field3<float> AeroResistance;   // s/m
extern Field3<float> StomataRes;       // s/m; -1 in cells without leaves
extern Field3<float> LeafWater;        // water on the leaves, kg per m² of ground
extern Field3<float> WetLeafFraction;  // wet share of the leaf surface, 0 to 1

// What leaves give to the air. Written by the plant model. The first three are per leaf area.
extern Field3<float> LeafSensFlux;     // K m/s
extern Field3<float> Transpiration;    // (g/kg) m/s
extern Field3<float> LeafEvaporation;  // (g/kg) m/s; negative = dew
extern Field3<double> LeafHeatFlux;    // K/s, source of the air temperature
extern Field3<double> LeafVapourFlux;  // g/kg per s, source of the humidity

// Wind load of three-dimensional plants, N. Written by CalcPlantWindLoad.
extern Field3<float> WindLoadLevel;       // on the plant's leaves at the cell's level
extern Field3<float> WindLoadCumulative;  // on the plant from its top down to that level

void AllocatePlantArrays();
// Clears everything but the identifiers and PlantPositions, which the area input has written by then.
void ResetPlantArrays();

// The leaves take the temperature of their air.
void InitLeafTemperature();

// Mean over all cells with leaves, K; 0 when there are none. A full pass: once per update, never per cell.
double GetMeanLeafTemperature();

// The plant that owns a cell with leaves.
int GetPlantDBIndexAtCell(int i, int j, int k);  // -1 = none
bool IsSimplePlantCell(int i, int j, int k);
bool Is3DPlantCell(int i, int j, int k);

}  // namespace quorvel
