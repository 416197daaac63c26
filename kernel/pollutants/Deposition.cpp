#include "kernel/pollutants/Deposition.h"

#include <algorithm>
#include <cmath>

#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/objects/AirFilters.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/pollutants/Species.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/buildings/WallFaces.h"
#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

namespace {

constexpr double LeastUStar = 1e-5;        // m/s
constexpr double LeastRoofKm = 1e-4;       // m²/s
constexpr double SealedResistance = 9999;  // of roofs and sealed ground for gases, s/m
constexpr double WaterResistance = 25400;  // times the Henry constant, the temperature and u*

PerSpecies<double> schmidtPower;  // Schmidt number to the power of 2/3

void PrepareSpecies() {
  for (int s = 1; s <= NrPollutants; ++s) schmidtPower[s] = std::pow(SchmidtNumber[s], 2.0 / 3);
}

// Of the thin layer of calm air on a surface, s/m.
double CalcBoundaryLayerResistance(int s, double uStar) {
  if (PollutantIsGas[s]) return 1 / uStar * 5 * schmidtPower[s];
  const double stokes = SettlingVelocity[s] * uStar * uStar / (Gravity * KinViscosity);
  const double impaction = std::pow(10, -3 / (stokes == 0 ? MinValue : stokes));
  return 1 / (uStar * (1 / schmidtPower[s] + impaction) + MinValue);
}

// ra is the resistance of the turbulent air, rc that of the surface for gases, both in s/m.
double DepositionVelocity(int s, double ra, double uStar, double rc) {
  const double rb = CalcBoundaryLayerResistance(s, uStar), vs = SettlingVelocity[s];
  return PollutantIsGas[s] ? 1 / (ra + rb + rc) : 1 / (ra + rb + ra * rb * vs) + vs;
}

// Sets the velocities of all species at a place: velocityOf(species).
template <class VelocityOf>
void SetVelocities(int i, int j, int k, const VelocityOf& velocityOf) {
  for (int s = 1; s <= NrPollutants; ++s) DepositionSpeed[s](i, j, k) = velocityOf(s);
}

// The upper side of a building or of a single wall below the cell.
void DepositOnRoof(int i, int j, int k) {
  TBuildingWall& roof = WallElements[WallElementOnFace({i, j, k}, ViewUp)];
  roof.Km = std::max(roof.Km, LeastRoofKm);
  const double ra = roof.deltaWall / roof.Km;
  const double uStar = CalcUStarFromK(roof.Km, roof.deltaWall, UWind(i, j, k), VWind(i, j, k));
  SetVelocities(i, j, k - 1, [&](int s) { return DepositionVelocity(s, ra, uStar, SealedResistance); });
}

const tVLRObject* AirFilterAt(int i, int j, int k) {
  return VellomarActive && ObjectsActive ? dynamic_cast<const tVLRObject*>(ObjectGrid(i, j, k)) : nullptr;
}

void DepositOnLeaves(int i, int j, int k) {
  if (const tVLRObject* filter = AirFilterAt(i, j, k)) {
    SetVelocities(i, j, k, [&](int s) {
      const bool caught = s == SpNO || s == SpNO2 || s == SpPMCoarse || s == SpPM25;
      return caught ? filter->fActDepostion : 0;
    });
    return;
  }
  const double ra = AeroResistance(i, j, k);
  if (ra <= 0) return SetVelocities(i, j, k, [](int s) { return SettlingVelocity[s]; });
  const double speed = WindSpeedAtCell(i, j, k);
  const double uStar = std::max(std::sqrt(speed / ra), LeastUStar);
  SetVelocities(i, j, k, [&](int s) {
    const double rc = StomataRes(i, j, k) * DiffusivityRatio[s] + MesophyllResistance[s];
    return DepositionVelocity(s, ra, uStar, rc);
  });
}

double GroundResistance(int i, int j, int s, double uStar) {
  switch (SoilKindOfLayer(i, j, 1)) {
    case NaturalSoil:
      return SoilTransferResistance[s];
    case SealedSoil:
      return SealedResistance;
    case WaterBody:
      return WaterResistance / (HenryConstant[s] * PotTemp(i, j, 0) * uStar);
    default:
      return 0;
  }
}

void DepositOnGround(int i, int j) {
  const int k = TerrainLevel(i, j) + 1;
  const double z = DistZMinus(i, j, k), Kh = KhVert(i, j, 0);
  if (Kh <= 0) return SetVelocities(i, j, 0, [](int s) { return SettlingVelocity[s]; });
  const double uStar = CalcUStarFromK(KmVert(i, j, 0), z, UWind(i, j, k), VWind(i, j, k));
  SetVelocities(i, j, 0, [&](int s) { return DepositionVelocity(s, z / Kh, uStar, GroundResistance(i, j, s, uStar)); });
}

std::uint8_t FindPlaces(int i, int j, int k) {
  if (!AirCell(i, j, k)) return 0;
  int places = 0;
  if (k == 1 || IsTerrainCell(i, j, k - 1))
    places = OnTerrain;
  else if ((!AirCell(i, j, k - 1) || SingleWallZ(i, j, k)) && WallElementIndexZ(i, j, k) >= 0)
    places = OnRoof;
  if (LADField(i, j, k) != 0) places |= OnLeaves;
  if (RuzazeduActive && RuzazeduArea(i, j, k) > 0) places |= OnRuzazeduSurface;
  return static_cast<std::uint8_t>(places);
}

void DepositInColumn(int i, int j) {
  std::uint8_t* places = DepositionPlaces.Column(i, j);
  for (int k = 1; k <= NZ; ++k) places[k] = FindPlaces(i, j, k);
  for (int k = 2; k <= NZ; ++k)
    if (places[k] & OnRoof) DepositOnRoof(i, j, k);
  for (int k = 1; k <= NZ; ++k)
    if (places[k] & OnLeaves) DepositOnLeaves(i, j, k);
  if (places[TerrainLevel(i, j) + 1] & OnTerrain) DepositOnGround(i, j);
}

}  // namespace

void CalcDepositionVelocities() {
  PrepareSpecies();
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j) DepositInColumn(i, j);
  });
}

void UpdateAirFilterObjects() {
  if (!VellomarActive) return;
  const tQuorObjectsManager& objects = GetObjectsManager();
  for (int n = 0; n < objects.ListCount(); ++n)
    if (auto* filter = dynamic_cast<tVLRObject*>(objects.GetObject(n))) filter->UpdateObject();
}

}  // namespace quorvel
