#include "tests/kernel/ModelWorld.h"

#include <algorithm>
#include <new>

#include "common/system/DateTime.h"
#include "common/workspace/Installation.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/LostFiles.h"
#include "kernel/setup/Gridding.h"
#include "kernel/setup/ModelState.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

void DefineGrid(double cellSize) {
  GridSpacingX = GridSpacingY = BaseSpacingZ = cellSize;
  UseSplitting = UseTelescoping = false;
  NestingGrids = 0, ModelRotation = 0;
  const double reciprocal = Rounded(1 / cellSize);
  for (int i = 0; i <= NXAlloc; ++i) DX[i] = cellSize, RDX[i] = reciprocal;
  for (int j = 0; j <= NYAlloc; ++j) DY[j] = cellSize, RDY[j] = reciprocal;
  for (int k = 0; k <= NZ1DAlloc; ++k) {
    // Above the grid the levels of the column grow until they reach the model top.
    DZ[k] = k <= NZ ? cellSize : DZ[k - 1] * 1.4;
    RDZ[k] = Rounded(1 / DZ[k]);
    ZFace[k] = k == 0 ? 0 : ZFace[k - 1] + DZ[k];
    ZLevel[k] = k == 0 ? 0 : ZFace[k - 1] + DZ[k] / 2;
  }
  DZ[0] = RDZ[0] = 0;
  Level2m = 1;
  for (int k = 1; k <= NZ; ++k)
    if (ZLevel[k] <= 2) Level2m = k;
}

void ClearColumns() {
  for (auto* column : {&TerrainHeight, &TerrainLevel, &BuildingHeight, &BuildingBottom, &BuildingTopLevel,
                       &VegetationTop, &BuildingNrGrid2D})
    column->Fill(0);
  BioClimateLevel.Fill(Level2m);
  Z0Grid.Fill(RoughnessLength);
  SurfaceInclination.Fill(0), SurfaceExposition.Fill(Missing);
  FixedHeight.Fill(0);
  DEMPresent = false, HighestObjectTop = 0;
  ReceptorList.clear(), ReceptorsActive = false;
}

void ClearCells() {
  AirCell.Fill(1), CellKind.Fill(0);
  for (int i = 0; i <= NXAlloc; ++i)
    for (int j = 0; j <= NYAlloc; ++j) SetTerrainCell(i, j, 0), CloseFaces(i, j, 0);
}

void ClearBuildings() {
  for (auto* index :
       {&WallDBIndexX, &WallDBIndexY, &WallDBIndexZ, &GreeningDBIndexX, &GreeningDBIndexY, &GreeningDBIndexZ})
    index->Fill(Missing);
  for (auto* index : {&WallElementIndexX, &WallElementIndexY, &WallElementIndexZ}) index->Fill(Missing);
  for (auto* flag : {&SingleWallX, &SingleWallY, &SingleWallZ}) flag->Fill(0);
  BuildingNrGrid.Fill(0);
  WallElements.clear(), HasSingleWalls = false;
  BuildingStates.assign(1, {}), BuildingCount = 0, AreaBuildingList = {};
  SetIndoorTemperature(IndoorTemp);
  LastBuildingUpdateTime = 0;
  GreeningsPresent = false;
}

void ClearPlants() {
  PlantList.clear(), PlantPositions.clear();
  for (auto* ids : {&SimplePlantID, &ProfileID}) ids->Fill("");
}

void ClearPollutants() {
  SourceIDGrid.Fill("");
  for (auto& profile : PollutantBoundaryProfile) std::fill(profile.begin(), profile.end(), 0);
  SprayActive = false;
}

void DarkenSky() {
  SunPosition = {};
  DirectSWTop = DiffuseSWTop = LWDownTop = 0;
  DiffuseSWFactor.Fill(0), ScatteredSW.Fill(0);
}

void SwitchOffForcing() {
  ForcingActive = ForceT = ForceQ = ForceWind = ForceRad = ForceClouds = ForcePrecip = ForcePollutants = false;
  Nudging = false;
  NestRadiation = NestClouds = NestPollutants = false;
  NestedSpecies = {};
}

template <class Body>
void ForEachCell(const Block& block, int firstLevel, int lastLevel, const Body& body) {
  for (int i = block.i1; i <= block.i2; ++i)
    for (int j = block.j1; j <= block.j2; ++j)
      for (int k = firstLevel; k <= lastLevel; ++k) body(i, j, k);
}

}  // namespace

void EmptyWorld(int nx, int ny, int nz, double cellSize) {
  SetInternalDefaults();
  ModelLocation = DefaultLocation();
  ModelTime = 0, DtMain = 1, ModelYear = ClockYear;
  ModelDateTime = MakeDateTime(ClockYear, 6, 21, 12);

  NX = nx, NY = ny, NZ = nz, NZ1D = nz + 15;
  NXAlloc = nx + 5, NYAlloc = ny + 5, NZAlloc = nz + 1, NZ1DAlloc = nz + 20;
  if (!AllocateModelArrays()) throw std::bad_alloc();
  ResetDatabases();
  ResetModelArrays();
  DefineGrid(cellSize);
  ClearColumns();
  ClearCells();
  ClearBuildings();
  ClearPlants();
  DarkenSky();
  SwitchOffForcing();
  ClearPollutants();
  ForgetLostFiles(), NotFiniteResult.clear();
  CalcCellFaceDistances();
}

void AddTerrain(const Block& block, int levels) {
  ForEachCell(block, 1, levels, [](int i, int j, int k) {
    SetTerrainCell(i, j, k);
    CloseFaces(i, j, k);
    TerrainLevel(i, j) = k;
    TerrainHeight(i, j) = static_cast<int>(ZFace[k]);
  });
  DEMPresent = true;
  CalcCellFaceDistances();
}

void AddBuilding(const Block& block, int levels) {
  ForEachCell(block, 1, levels, [](int i, int j, int k) {
    SetBuildingCell(i, j, k);
    CloseFaces(i, j, k);
    BuildingTopLevel(i, j) = k;
    BuildingHeight(i, j) = static_cast<int>(ZFace[k]);
  });
  CalcCellFaceDistances();
}

void AddBrickWalls() {
  tMaterialDataRec brick;
  brick.absorption = 0.6F, brick.reflection = 0.4F, brick.emissivity = 0.9F;
  brick.specificHeat = 650, brick.heattransmission = 0.44F, brick.Density = 1500;
  MaterialDB.Data[0] = brick;
  tWallDataRec wall;
  wall.thicknessLayer.fill(0.1F), wall.thicknessSum = 0.3F, wall.roughnessLength = 0.02F;
  WallDB.Data[0] = wall;
  ForEachCell({1, NX, 1, NY}, 1, NZ - 1, [](int i, int j, int k) {
    for (int direction = 0; direction < 3; ++direction) {
      const tGridCell n = GetFaceNeighbour({i, j, k}, direction);
      if (n.k > 0 && IsBuildingCell(i, j, k) != IsBuildingCell(n.i, n.j, n.k))
        FaceFields[direction].WallDBIndex(i, j, k) = 0;
    }
  });
  SetupWallInventory();
}

void AddTree(const Block& block, int firstLevel, int lastLevel, double lad) {
  const int plant = static_cast<int>(PlantList.size());
  tPlantListItem& tree = PlantList.emplace_back();
  tree.PlantGeometry = Plant3D, tree.DBIndex = 0;
  tree.RootCell = MakeGridCell((block.i1 + block.i2) / 2, (block.j1 + block.j2) / 2, 1);
  ForEachCell(block, firstLevel, lastLevel, [&](int i, int j, int k) {
    LADField(i, j, k) = LADBase(i, j, k) = lad;
    PlantOwner(i, j, k) = plant;
    VegetationTop(i, j) = k, LeafColumn(i, j) = 1;
  });
}

void SetWind(const std::function<Wind(double x, double y, double z)>& windAt) {
  const double size = GridSpacingX;
  for (int i = 0; i <= NX + 1; ++i)
    for (int j = 0; j <= NY + 1; ++j)
      for (int k = 0; k <= NZ + 1; ++k) {
        const double x = (i - 1) * size, y = (j - 1) * size, z = (k - 1) * size, half = size / 2;  // the lower corner
        const Wind centre = windAt(x + half, y + half, z + half);
        UWind(i, j, k) = centre.u, VWind(i, j, k) = centre.v, WWind(i, j, k) = centre.w;
        UFace(i, j, k) = windAt(x, y + half, z + half).u;
        VFace(i, j, k) = windAt(x + half, y, z + half).v;
        WFace(i, j, k) = windAt(x + half, y + half, z).w;
      }
  WindRevision.Raise();
}

void SetWind(const Wind& everywhere) {
  SetWind([=](double, double, double) { return everywhere; });
}

void Blow(double u, double v) {
  SetWind(Wind{u, v, 0});
  SetInflowOutflowBorders(u, v);
}

void SetAir(double T, double q) { PotTemp.Fill(T), SpecHumField.Fill(q); }

void SetExchange(double Km) {
  KmVert.Fill(Km), KmHor.Fill(Km), KhVert.Fill(KhPerKm * Km);
  ExchangeRevision.Raise();
}

std::vector<double> ValuesOf(const Field3<double>& field) {
  std::vector<double> values;
  for (int i = 0; i <= NX + 1; ++i)
    for (int j = 0; j <= NY + 1; ++j) values.insert(values.end(), field.Column(i, j), field.Column(i, j) + NZ + 2);
  return values;
}

}  // namespace quorvel
