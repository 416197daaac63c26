#include "kernel/pollutants/Ruzazedu.h"

#include <algorithm>
#include <cstdint>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/pollutants/Pollutants.h"

namespace quorvel {

namespace {

constexpr int RuzazeduMark = 33;  // extra ID of such materials and soil profiles

// The side of an air cell where a wall looks into it, and the plane that the wall lies in, degrees.
struct Side {
  tViewDir viewDir;
  int tilt, azimuth;
};
constexpr Side Sides[] = {
    {ViewEast, 90, 90}, {ViewWest, 90, 270}, {ViewNorth, 90, 0}, {ViewSouth, 90, 180}, {ViewUp, 0, 0}};

// Calls visit(side, area in m²) for the surfaces around an air cell: walls, the roof below, the ground. Nothing on a
// ceiling.
template <class Visit>
void ForEachSurface(int i, int j, int k, const Visit& visit) {
  const tGridCell cell{i, j, k};
  for (const Side& side : Sides) {
    const tGridCell behind = CellBehindWall(cell, side.viewDir), face = CellOfWallFace(cell, side.viewDir);
    const int direction = FaceOfViewDir(side.viewDir);
    if (IsOutsideModelArea2D(behind.i, behind.j)) continue;
    const bool found = IsBuildingCell(behind.i, behind.j, behind.k)
                           ? IsRuzazeduWall(face, direction)
                           : side.viewDir == ViewUp && IsTerrainCell(i, j, k - 1) && IsRuzazeduGround(i, j);
    if (found) visit(side, GetFaceArea(cell, direction));
  }
}

double FluxOf(int material, int species, float C, double light, double RH) {
  switch (species) {
    case SpNO:
      return RuzazeduRateNO(material, C, light, RH);
    case SpNO2:
      return RuzazeduRateNO2(material, C, light, RH);
    default:
      return RuzazeduRateO3(material, C);
  }
}

void CalcSinkOfCell(int material, int species, int i, int j, int k) {
  const float C = static_cast<float>(PollutantConc[species](i, j, k));
  const double RH = CalcRelativeHumidity(SpecHumField(i, j, k), PotTemp(i, j, k));
  double sink = 0;
  ForEachSurface(i, j, k, [&](const Side& side, double) {
    const double light = DirectSW(i, j, k) * CalcCosIncidenceTilted(side.tilt, side.azimuth) + DiffuseSWTop;
    sink += FluxOf(material, species, C, light, RH);
  });
  sink = std::max(sink, 0.0);
  RuzazeduSink[species](i, j, k) = sink;
  if (IsTerrainCell(i, j, k - 1) && IsRuzazeduGround(i, j)) RuzazeduSink[species](i, j, k - 1) = sink;
}

}  // namespace

bool IsRuzazeduWall(const tGridCell& face, int direction) {
  const int wall = GetFaceWallDBIndex(face, direction);
  const bool ofBuilding = !FaceFields[direction].SingleWall(face.i, face.j, face.k);
  return ofBuilding && wall >= 0 && MaterialDB.Data[WallDB.Data[wall].materialIndex[0]].extraID == RuzazeduMark;
}

bool IsRuzazeduGround(int i, int j) { return ProfileDB.Data[ProfileIndex(i, j)].ExtraID == RuzazeduMark; }

void CalcRuzazeduSurfaceArea() {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        double area = 0;
        if (AirCell(i, j, k)) ForEachSurface(i, j, k, [&](const Side&, double size) { area += size; });
        RuzazeduArea(i, j, k) = static_cast<float>(area);
      }
}

void CalcRuzazeduSinks(int material, int species) {
  if (!RuzazeduSink[species].IsSized()) return;
  ParallelFor(1, NX, [=](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k)
        if (RuzazeduArea(i, j, k) > 0) CalcSinkOfCell(material, species, i, j, k);
  });
}

}  // namespace quorvel
