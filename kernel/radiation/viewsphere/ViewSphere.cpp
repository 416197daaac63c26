#include "kernel/radiation/viewsphere/ViewSphere.h"

#include <algorithm>
#include <string>

#include "common/text/Numbers.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Log.h"
#include "kernel/model/Memory.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/viewsphere/SphereStore.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/buildings/WallFaces.h"

namespace quorvel {

namespace {

tSphereDirections HighResolution, LowResolution;

// Of 45 degrees each, the first one around the north. The poles count as north.
int SectorOf(double azimuth) { return int((azimuth + 22.5) / 45) % 8; }

// Every ring of directions weighs the same in a half of the view, and so does every direction in its ring.
tSphereDirections SetupIVSDirections(int heightStep, int azimuthStep) {
  tSphereDirections directions;
  std::array<int, 6> ringsInHalf{};
  int number = 0;
  for (const auto& ring : MakeViewRings(heightStep, azimuthStep)) {
    std::array<int, 6> count{};
    for (const tTraceAngle& angle : ring)
      for (int half = 0; half < 6; ++half) count[half] += HalvesOfView(angle) >> half & 1;
    for (const tTraceAngle& angle : ring) {
      tSphereDirection& direction = directions.emplace_back(angle, number, SectorOf(angle.Azimuth));
      for (int half = 0; half < 6; ++half)
        if (HalvesOfView(angle) >> half & 1) direction.weight[half] = 1.0 / count[half];
    }
    for (int half = 0; half < 6; ++half) ringsInHalf[half] += count[half] > 0;
    ++number;
  }
  for (auto& direction : directions)
    for (int half = 0; half < 6; ++half)
      if (ringsInHalf[half] > 0) direction.weight[half] /= ringsInHalf[half];
  return directions;
}

const tSphereDirections& DirectionsOfLevel(int k) {
  return RadiationHeightBoundary >= ZLevel[k] ? HighResolution : LowResolution;
}

// Says what the spheres take. False when there is not so much memory.
bool FitIntoMemory() {
  double needed = 0;
  for (int k = 1; k <= NZ; ++k)
    needed += double(NX) * NY * DirectionsOfLevel(k).size() * (sizeof(tSeen) + sizeof(float));
  const double available = AvailableMemory();
  const std::string size = FixedText(needed / 1e9, 2) + " GB";
  if (needed <= available) {
    PostLogLine("$$ The view sphere takes " + size + " of memory.", fStSmall);
    return true;
  }
  PostLogLine("!! The view sphere needs " + size + " of memory, but only " + FixedText(available / 1e9, 2) +
                  " GB are available. The run goes on with view factors.",
              fStError);
  return false;
}

void AllocIdxViewSphereGrid() {
  SphereLevels.resize(NZ + 1);
  for (int k = 1; k <= NZ; ++k) {
    tSphereLevel& level = SphereLevels[k];
    level.directions = &DirectionsOfLevel(k);
    const int count = static_cast<int>(level.directions->size());
    level.seen.Resize(NX + 1, NY + 1, count);
    level.distance.Resize(NX + 1, NY + 1, count);
  }
}

// Numbers the cells with leaves. Number 0 is no cell.
Field3<int> NumberLeafCells() {
  LeafCells = {{-1, -1, -1}};
  Field3<int> number(NX + 1, NY + 1, NZ + 1);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k)
        if (LADField(i, j, k) > 0) {
          number(i, j, k) = static_cast<int>(LeafCells.size());
          LeafCells.push_back({i, j, k});
        }
  return number;
}

// The element of the wall that a ray runs into, -1 when there is none: on a face that the ray has crossed or, where it
// has passed an edge, on a face beside it.
int FindWallElement(const tGridCell& cell, const tRayCell& way) {
  int element = -1;
  ForEachCrossedFace(cell, way, [&](const tGridCell& face, int axis) {
    const int onFace = WallElementOnFace(face, (face == cell ? TowardsNeighbour : TowardsCell)[axis]);
    if (onFace >= 0) element = onFace;
  });
  if (element < 0 && way.moveI < 0 && way.moveJ < 0) element = WallElementIndexX(cell.i + 1, cell.j + 1, cell.k);
  if (element < 0 && way.moveI > 0) element = WallElementIndexX(cell.i, cell.j - way.moveJ, cell.k);
  return element < 0 ? -1 : element;
}

struct SeenAtDistance {
  tSeen seen;
  double distance;
};

SeenAtDistance TraceIVSRay(const tRayPath& path, int i, int j, const Field3<int>& leafNumber) {
  const double farthest = 2 * std::max(NX, NY) * std::max(DX[1], DY[1]);
  const double height = path.Direction().height;
  tSeenObject object{height > 0 ? SeenSky : SeenNothing};
  double distance = height > 0 ? farthest : 0;
  tRayLoss canopy;
  int leaves = 0;

  FollowRay(path, i, j, [&](const tRayCell& way, int contents) {
    const tGridCell cell{i + way.di, j + way.dj, way.k};
    if (contents & OutsideGrid) {
      if (height < 0) object = {SeenColumn, ClampToModelArea2D({cell.i, cell.j})}, distance = farthest;
      return false;
    }
    if (contents & HoldsBuilding || (contents & TouchesSingleWall && CrossesSingleWall(cell, way))) {
      const int element = FindWallElement(cell, way);
      if (element >= 0)
        object = {SeenWall, {-1, -1}, element};
      else
        object = {SeenBuilding, {-1, -1}, BuildingNrGrid(cell.i, cell.j, cell.k)};
      distance = way.distance;
      return false;
    }
    if (contents & HoldsTerrain) {
      object = {SeenColumn, {cell.i, cell.j}}, distance = way.distance;
      return false;
    }
    if (contents & HoldsLeaves) {
      canopy.PassLeaves(cell, way.length);
      if (leaves == 0) leaves = leafNumber(cell.i, cell.j, cell.k);
    }
    return true;
  });
  return {{CanopyTransmission(canopy, height, calcSWDir), NumberOf(object), leaves}, std::min(distance, farthest)};
}

void CalcSpheresOfLevel(int k, const Field3<int>& leafNumber) {
  tSphereLevel& level = SphereLevels[k];
  const int count = static_cast<int>(level.directions->size());
  std::vector<tRayPath> paths;
  for (const auto& direction : *level.directions) paths.emplace_back(k, direction.angle);
  ParallelForUneven(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j) {
      if (AirCell(i, j, k) != 1) continue;
      for (int n = 0; n < count; ++n) {
        const auto [seen, distance] = TraceIVSRay(paths[n], i, j, leafNumber);
        level.seen(i, j, n) = seen, level.distance(i, j, n) = float(distance);
      }
    }
  });
}

// Writes what a direction ends on into its entry.
void Describe(const tSeenObject& object, tIdxVF& entry) {
  switch (object.kind) {
    case SeenNothing:
      break;
    case SeenSky:
      entry.objecttype_SoilWallSky = otSky;
      break;
    case SeenColumn:
      entry.objecttype_SoilWallSky = otSoil;
      entry.StorageCell = object.column;
      entry.ObjectIndex_SoilWall = object.column.i + object.column.j * NY;
      break;
    case SeenWall:
      entry.objecttype_SoilWallSky = WallElements[object.index].IsSingleWall ? otSingleWall : otBuilding;
      entry.ObjectIndex_SoilWall = object.index;
      entry.buildNr = WallElements[object.index].BuildingNr;
      break;
    case SeenBuilding:
      entry.objecttype_SoilWallSky = otBuilding;
      entry.buildNr = object.index;
  }
}

}  // namespace

void CalcIndexedViewSphere() {
  ShowHeader2("Calculating 3D IVS...");
  if (CPUSettings.UseMultiCore) ShowHeader3("Calculating hires radiation fields (parallel)...");
  HighResolution = SetupIVSDirections(IVSResolution.fHeightAngle_HiRes, IVSResolution.fAziAngle_HiRes);
  LowResolution = SetupIVSDirections(IVSResolution.fHeightAngle_LoRes, IVSResolution.fAziAngle_LoRes);
  SphereLevels.clear();  // those of the last time
  if (!FitIntoMemory()) {
    IVSResolution.disableIVS();
    return;
  }
  AllocIdxViewSphereGrid();
  RayGrid.Update();
  const Field3<int> leafNumber = NumberLeafCells();
  LeafSources.assign(LeafCells.size(), {});
  for (int k = 1; k <= NZ; ++k) CalcSpheresOfLevel(k, leafNumber);
}

tIdxViewSphere IdxViewSphereGrid(int i, int j, int k) {
  const tSphereLevel& level = SphereLevels[k];
  tIdxViewSphere sphere;
  for (int n = 0; n < static_cast<int>(level.directions->size()); ++n) {
    const tSphereDirection& direction = (*level.directions)[n];
    if (direction.ring == static_cast<int>(sphere.fIdxVF_ar.size())) sphere.fIdxVF_ar.emplace_back();
    tIdxVF& entry = sphere.fIdxVF_ar.back().emplace_back();
    entry.heightAngle = direction.angle.height, entry.aziAngle = direction.angle.Azimuth;
    if (AirCell(i, j, k) != 1) continue;

    const tSeen& seen = level.seen(i, j, n);
    entry.transfactor = seen.transmission;
    entry.ObjectDistance = level.distance(i, j, n);
    entry.ContribToDir = direction.weight;
    if (seen.leaves) entry.objecttype_Vegetation = otVeg, entry.ObjectIndex_Vegetation = LeafCells[seen.leaves];
    Describe(SeenObjectOf(seen.object), entry);
  }
  return sphere;
}

}  // namespace quorvel
