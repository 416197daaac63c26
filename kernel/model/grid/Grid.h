#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// The model grid. Cells are i = 1..NX (eastwards), j = 1..NY (northwards), k = 1..NZ (upwards), nesting border
// included; level 0 of a field holds the surface value of its column. The x, y and z faces of a cell are its lower
// faces, so that a face belongs to the cell with the higher index. Fields are sized with the allocation sizes + 1:
// the indices NX + 1, NY + 1 and NZ + 1 are valid everywhere.

// Sizes. Written by the area-input loader (NZ1D: by the grid definition).
extern int NX, NY, NZ;
extern int NXAlloc, NYAlloc, NZAlloc;      // NX + 5, NY + 5, NZ + 1
extern int NZ1D, NZ1DAlloc;                // last level of the one-dimensional column, NZ + 15; its allocation size
extern int NestingGrids;                   // width of the nesting border in cells, each side
extern double GridSpacingX, GridSpacingY;  // horizontal cell size of the area input, m
extern double ModelRotation;               // of the grid against north, degrees
double DirectionOnMap(double onGrid);      // from north, of one from the grid's +y; degrees, 0 to below 360

// Spacing, m. Written by the grid definition.
extern std::vector<double> DX, DY, DZ;     // cell sizes by column i, row j, level k (DZ up to NZ1D)
extern std::vector<double> RDX, RDY, RDZ;  // their reciprocals, rounded to six decimals
extern std::vector<double> ZLevel;         // height of the centre of a level, up to NZ1D
extern std::vector<double> ZFace;          // height of the top face of a level; ZFace[0] = 0
extern int Level2m;                        // level at 2 m height, at least 1

// Masks. Written by SetBuildingCell and SetTerrainCell; the faces by the gridding.
extern Field3<std::uint8_t> AirCell;                          // 1 = air, 0 = solid
extern Field3<std::uint8_t> CellKind;                         // 0 air, 1 terrain, 2 building
extern Field3<std::uint8_t> FaceOpenX, FaceOpenY, FaceOpenZ;  // 1 = the face to the cell before is open to flow

// Distance from the centre of an air cell to the centre of its neighbour, or to the face when that is solid, m.
// Written by CalcCellFaceDistances.
extern Field3<double> DistXMinus, DistXPlus, DistYMinus, DistYPlus, DistZMinus, DistZPlus;

// Columns. Written by the area-input loader and the gridding.
extern Field2<int> TerrainHeight;     // m
extern Field2<int> TerrainLevel;      // level of the terrain surface; the first air level is the next one
extern Field2<int> BuildingHeight;    // top of the building, m; 0 = none
extern Field2<int> BuildingBottom;    // lower edge of a raised building, m
extern Field2<int> BuildingTopLevel;  // level of the highest building cell; 0 = none
extern Field2<int> BioClimateLevel;   // pedestrian level
extern Field2<int> VegetationTop;     // highest level with leaves; -1 = a building above, 0 = none
extern Field2<double> Z0Grid;         // roughness length, m. Written by LinkSoilDatabases
extern double ColumnZ0;               // mean roughness length of the border, m. Written by LinkSoilDatabases
extern double HighestObjectTop;       // m. Written by the gridding

// Terrain. Written by the terrain routines.
extern bool DEMPresent;                   // the area input gives a terrain
extern Field2<float> SurfaceInclination;  // degrees
extern Field2<int> SurfaceExposition;     // degrees, -999 = flat
extern Field2<float> LambertFactor;       // direct light on the terrain surface per light along the beam
extern Field2<float> DirectSWHorFactor;   // the same for a horizontal plane

struct tReceptor {
  std::string name;
  int i = 0, j = 0;
};
extern std::vector<tReceptor> ReceptorList;  // written by the area-input loader
bool HasReceptor(int i, int j);

// Sizes every field above from the allocation sizes; contents stay, new elements are 0.
void AllocateGrid();
// Opens all faces and clears the distances, for a new run.
void ResetGrid();

void OpenAllFaces();

}  // namespace quorvel
