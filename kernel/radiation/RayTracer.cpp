#include "kernel/radiation/RayTracer.h"

#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/surfaces/buildings/WallFaces.h"

namespace quorvel {

namespace {

constexpr double Extinction = 0.5;         // of a beam in a canopy
constexpr double DiffuseExtinction = 0.8;  // of diffuse light
constexpr double Absorbed = 0.8;           // share of the light that a leaf keeps

const double RootAbsorbed = std::sqrt(Absorbed);
const double Reflection = (1 - RootAbsorbed) / (1 + RootAbsorbed);  // of a canopy with horizontal leaves

// Reflection of a beam by a canopy.
double BeamReflection(double sinHeight) { return Reflection * 2 / (1 + 1.6 * sinHeight); }

// Extinction of a beam by leaves whose angles spread like the surface of an ellipsoid, here a sphere.
double EllipsoidalExtinction(double height) {
  constexpr double x = 1;
  const double tanZenith = std::tan(Radians(90 - std::abs(height)));
  return std::sqrt(x * x + tanZenith * tanZenith) / (x + 1.774 * std::pow(x + 1.182, -0.733));
}

double WithoutTraces(double share) { return share < 0.001 ? 0 : share; }

tGridCell CellAt(int i, int j, const tRayCell& way) { return {i + way.di, j + way.dj, way.k}; }

bool IsSingleWall(const tGridCell& cell, int axis) { return FaceFields[axis].SingleWall(cell.i, cell.j, cell.k); }
bool IsGreened(const tGridCell& cell, int axis) {
  return FaceFields[axis].GreeningDBIndex(cell.i, cell.j, cell.k) != Missing;
}

// Share of the light that the single walls between a cell and the one before let pass.
double SingleWallTransmission(const tGridCell& cell, const tRayCell& way) {
  double transmission = 1;
  ForEachCrossedFace(cell, way, [&](const tGridCell& face, int axis) {
    if (!IsSingleWall(face, axis)) return;
    transmission *=
        IsGreened(face, axis) ? 0 : MaterialDB.Data[GetFaceSingleWallMaterialIndex(face, axis)].transmission;
  });
  return transmission;
}

}  // namespace

bool CrossesSingleWall(const tGridCell& cell, const tRayCell& way) {
  bool any = false;
  ForEachCrossedFace(cell, way, [&](const tGridCell& face, int axis) { any |= IsSingleWall(face, axis); });
  return any;
}

void tRayLoss::PassLeaves(const tGridCell& cell, double length) {
  const double area = LADField(cell.i, cell.j, cell.k) * length;
  leafArea += area;
  absorbing += area * RayGrid.LeafAbsorption(cell.i, cell.j, cell.k);
}

tRayLoss TraceRay(const tRayPath& path, int i, int j) {
  tRayLoss loss;
  FollowRay(path, i, j, [&](const tRayCell& way, int contents) {
    if (contents & OutsideGrid) {
      if (path.Direction().height < 0) loss.passing = 0;
      return false;
    }
    const tGridCell cell = CellAt(i, j, way);
    if (contents & TouchesSingleWall) loss.passing *= SingleWallTransmission(cell, way);
    if (contents & (HoldsBuilding | HoldsTerrain)) loss.passing = 0;
    if (contents & HoldsLeaves) loss.PassLeaves(cell, way.length);
    return loss.passing > 0;
  });
  return loss;
}

double CanopyTransmission(const tRayLoss& loss, double height, tACRTMode_SWRad mode) {
  if (loss.leafArea == 0) return 1;
  const double sinHeight = std::max(std::abs(SinDeg(height)), MinValue);  // a horizontal beam never gets through
  const double leafArea = loss.leafArea;
  switch (mode) {
    case calcSWDir:
      return std::exp(-Extinction * loss.absorbing);
    case ACRT_dirPri_DifSec:
      return (1 - BeamReflection(sinHeight)) * std::exp(-Extinction / sinHeight * RootAbsorbed * leafArea);
    case ACRT_dirPri_Only:
      return (1 - BeamReflection(sinHeight)) * Absorbed * std::exp(-Extinction / sinHeight * leafArea);
    case ACRT_difPri:
      return (1 - Reflection) * std::exp(-DiffuseExtinction * RootAbsorbed * leafArea);
    case ACRT_dirPri_PAI:
      return std::exp(-EllipsoidalExtinction(height) * loss.absorbing);
  }
  return 1;
}

double Transmission(const tRayLoss& loss, double height, tACRTMode_SWRad mode) {
  return loss.passing == 0 ? 0 : WithoutTraces(loss.passing * CanopyTransmission(loss, height, mode));
}

double TraceRayTransmission(const tRayPath& path, int i, int j, tACRTMode_SWRad mode) {
  return Transmission(TraceRay(path, i, j), path.Direction().height, mode);
}

tSight TraceRayViewshed(const tRayPath& path, int i, int j) {
  const double height = path.Direction().height;
  // Leaves and hills behind buildings only matter for the diffuse light of the sky.
  const bool wholeWay = height > 0 && AdvCanopyRadTransfer && (RayGrid.HasLeaves() || RayGrid.HasHills());

  double tSight::*end = nullptr;  // what the ray ends on: the first thing that can't be seen through
  double leavesBeforeEnd = 0;
  tRayLoss toSky, diffuse;
  FollowRay(path, i, j, [&](const tRayCell& way, int contents) {
    const auto endOn = [&](double tSight::*target) {
      if (!end) end = target;
    };
    if (contents & OutsideGrid) {
      if (height < 0) endOn(&tSight::Soil), toSky.passing = 0;
      return false;
    }
    const tGridCell cell = CellAt(i, j, way);
    if (contents & TouchesSingleWall && CrossesSingleWall(cell, way))
      endOn(&tSight::Building), toSky.passing *= SingleWallTransmission(cell, way);
    if (contents & HoldsBuilding) endOn(&tSight::Building), toSky.passing = 0;
    if (contents & HoldsTerrain) endOn(&tSight::Soil), toSky.passing = diffuse.passing = 0;
    if (contents & HoldsLeaves) {
      toSky.PassLeaves(cell, way.length);
      if (!end) leavesBeforeEnd = toSky.leafArea;
    }
    return toSky.passing > 0 || (wholeWay && diffuse.passing > 0);
  });
  diffuse.leafArea = toSky.leafArea;

  // For what stands behind them, leaves are opaque.
  const double seen = leavesBeforeEnd > 0 ? std::exp(-Extinction * leavesBeforeEnd) : 1;
  tSight sight;
  if (end) sight.*end = WithoutTraces(seen);
  sight.Vegetation = WithoutTraces(1 - seen);
  sight.Sky = Transmission(toSky, height, calcSWDir);
  sight.Sky_onlyBldg = WithoutTraces(toSky.passing);
  if (wholeWay) sight.Diffuse = Transmission(diffuse, height, ACRT_difPri);
  return sight;
}

tSunPaths::tSunPaths(const tSunVector& sun) {
  for (int k = 0; k <= NZ + 1; ++k) paths_.emplace_back(k, tTraceAngle{sun.height, sun.azimuth});
}

tACRTMode_SWRad DirectSunMode() { return AdvCanopyRadTransfer ? ACRT_dirPri_Only : calcSWDir; }

bool IsCellShaded(const tRayPath& toSun, int i, int j) {
  return toSun.Direction().height <= 0 || TraceRayTransmission(toSun, i, j, DirectSunMode()) < ShadeLimit;
}

}  // namespace quorvel
