#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "kernel/model/grid/GridCell.h"

namespace quorvel {

// The indexed view sphere: for every air cell, what each of some directions ends on. With it the radiation update sums
// what is really seen, instead of means over the area.

enum tObjectType : std::uint8_t { otNothing, otBuilding, otSingleWall, otSoil, otVeg, otSky };

// One direction of a sphere.
struct tIdxVF {
  double heightAngle = 0, aziAngle = 0;            // degrees; azimuth 0 = +y, 90 = +x
  double transfactor = 0;                          // share that the leaves on the way let pass
  tObjectType objecttype_SoilWallSky = otNothing;  // where the ray ends
  int buildNr = -1;                                // building hit
  tObjectType objecttype_Vegetation = otNothing;   // otVeg = leaves on the way
  int ObjectIndex_SoilWall = -1;                   // position in WallElements, or i + j * NY of the soil column
  tGridCell ObjectIndex_Vegetation{-1, -1, -1};    // first cell with leaves on the way
  tGridCell2D StorageCell{-1, -1};                 // soil column hit
  double ObjectDistance = 0;                       // m
  std::array<double, 6> ContribToDir{};            // weight in the halves of the view, by tViewDir
};

// The sphere of one cell, by rings from the nadir to the zenith.
struct tIdxViewSphere {
  std::vector<std::vector<tIdxVF>> fIdxVF_ar;
};

// Computes all spheres for the leaf area of the moment. Switches the view sphere off, with a message, when it needs
// more memory than there is.
void CalcIndexedViewSphere();

// The sphere of a cell as the last CalcIndexedViewSphere found it. In a solid cell every direction sees nothing.
tIdxViewSphere IdxViewSphereGrid(int i, int j, int k);

// The reflected light and the longwave radiation from what the spheres see: of all air cells and wall faces, and then
// of the pedestrians.
void CalcEnvironmentRadiationFluxesIVS_VFContrib();
void CalcRadiationFluxesIVSAgents();

// What a direction sees, each weighted with the share of the view that it has beside the leaves on the way.
int GetIVFObjectDBIndex(bool withOffsets, const tIdxVF& direction);  // offsets tell walls, single walls and soils apart
double GetIVFSurfaceTemp(const tIdxVF& direction);                   // K, with the leaves
double GetIVFSWReflected(const tIdxVF& direction);                   // W/m²
double GetIVFLWEmitted(const tIdxVF& direction);                     // W/m²
double GetIVFVegSWReflected(const tIdxVF& direction);                // of the leaves, W/m²
double GetIVFVegLWEmitted(const tIdxVF& direction);                  // of the leaves, W/m²

}  // namespace quorvel
