#include "kernel/setup/Gridding.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <unordered_map>
#include <vector>

#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/model/grid/GridLoops.h"
#include "kernel/setup/Terrain.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

void GridTerrain() {
  ForEachColumn([](int i, int j) {
    for (int k = 0; k <= NZ && (k == 0 || ZLevel[k] <= TerrainHeight(i, j)); ++k) {
      SetTerrainCell(i, j, k);
      CloseFaces(i, j, k);
    }
  });
}

void FindTerrainLevels() {
  ForEachColumn([](int i, int j) {
    TerrainLevel(i, j) = 0;
    for (int k = 1; k <= NZ; ++k)
      if (IsTerrainCell(i, j, k)) TerrainLevel(i, j) = k;
  });
}

// The columns around the grid take the level of their neighbours.
void ExtendTerrainLevels() {
  for (int i = 1; i <= NX; ++i) {
    TerrainLevel(i, 0) = TerrainLevel(i, 1);
    TerrainLevel(i, NY + 1) = TerrainLevel(i, NY);
  }
  for (int j = 0; j <= NY + 1; ++j) {
    TerrainLevel(0, j) = TerrainLevel(1, j);
    TerrainLevel(NX + 1, j) = TerrainLevel(NX, j);
  }
}

void FindBuildingTops() {
  ForEachColumn([](int i, int j) {
    BuildingTopLevel(i, j) = 0;
    for (int k = 1; k <= NZ; ++k)
      if (IsBuildingCell(i, j, k)) BuildingTopLevel(i, j) = k;
  });
}

// Whether the ground of a column is free is read from the heights of its building, so they have to agree with its
// cells: a building lower than half a cell has none, and an area designed in three dimensions may lack the heights.
void MatchBuildingHeights() {
  int leftOut = 0;
  ForEachColumn([&](int i, int j) {
    const int ground = TerrainLevel(i, j), top = BuildingTopLevel(i, j);
    int &height = BuildingHeight(i, j), &bottom = BuildingBottom(i, j);
    if (top <= ground) {
      leftOut += height != 0;
      height = bottom = 0;
      return;
    }
    int lowest = ground + 1;
    while (!IsBuildingCell(i, j, lowest)) ++lowest;
    const auto aboveGround = [&](int k) { return static_cast<int>(std::ceil(ZFace[k] - ZFace[ground])); };
    if (height == 0) height = aboveGround(top);
    if (bottom == 0 || lowest == ground + 1) bottom = aboveGround(lowest - 1);
  });
  if (leftOut > 0)
    PostLogLine("** Buildings that do not reach the middle of a grid cell above the ground are left out: " +
                    std::to_string(leftOut) + " columns",
                fStWarning);
}

// The building of a column above the model base, m.
struct tBuildingSpan {
  double bottom, top;
};

tBuildingSpan BuildingSpan(int i, int j) {
  const double base = FixedHeight(i, j) ? 0 : Rounded(ZFace[TerrainLevel(i, j)]);
  return {Rounded(BuildingBottom(i, j) + base), Rounded(BuildingHeight(i, j) + base)};
}

void CheckBuildingNumber(int i, int j) {
  if (BuildingNrGrid2D(i, j) >= 0) return;
  PostLogLine("ERROR: Non-Assigned 2D Bilding number on " + ColumnText(i, j) + " !" +
                  "\nPlease run PLAZENO or ORDAMO to fix this issue",
              fStError);
}

void GridBuilding(int i, int j) {
  if (BuildingHeight(i, j) == 0) return;
  const tBuildingSpan span = BuildingSpan(i, j);
  HighestObjectTop = std::max(HighestObjectTop, span.top);
  for (int k = 1; k <= NZ; ++k) {
    if (span.top <= 0 || ZLevel[k] > span.top || ZFace[k - 1] < span.bottom) continue;
    SetBuildingCell(i, j, k);
    CloseFaces(i, j, k);
    BuildingNrGrid(i, j, k) = BuildingNrGrid2D(i, j);
  }
}

// What the building list gives the faces of a building: database positions, -999 = none.
struct tBuildingFaces {
  std::int16_t wall, roof, facadeGreening, roofGreening;
};

tBuildingFaces FacesOfBuilding(int number) {
  const tBuildinginfo info = AreaBuildingList.GetBuildingInfo(number, true);
  const auto reportUnknown = [&](const char* item, const std::string& id, const std::string& consequence) {
    PostLogLine("** Building " + IntText(number) + " " + Quoted(info.Name) + ": its " + item + " " + Quoted(id) +
                    " is in no database and " + consequence,
                fStWarning);
  };
  const auto wall = [&](const char* item, const std::string& id) -> std::int16_t {
    if (const int index = WallDB.GetDBIndexbyID(id); index != Missing) return static_cast<std::int16_t>(index);
    reportUnknown(item, id, "is replaced by " + Quoted(WallDB.index[0].ID));
    return 0;
  };
  const auto greening = [&](const char* item, const std::string& id) {
    const int index = GreeningDB.GetDBIndexbyID(id);
    if (index == Missing && !id.empty()) reportUnknown(item, id, "is left out");
    return static_cast<std::int16_t>(index);
  };
  return {wall("wall material", info.WallMaterial), wall("roof material", info.RoofMaterial),
          greening("facade greening", info.GreeningFacade), greening("roof greening", info.GreeningRoof)};
}

void AssignBuildingFaces() {
  for (const auto& face : FaceFields) face.WallDBIndex.Fill(Missing), face.GreeningDBIndex.Fill(Missing);

  std::unordered_map<int, tBuildingFaces> buildings;
  const auto facesOf = [&](int number) -> const tBuildingFaces& {
    const auto known = buildings.find(number);
    return known != buildings.end() ? known->second : buildings.emplace(number, FacesOfBuilding(number)).first->second;
  };
  const auto assign = [&](const tGridCell& free, int viewDir) {
    const tGridCell n = CellBehindWall(free, viewDir);
    if (IsOutsideModelArea(n.i, n.j, n.k) || !IsBuildingCell(n.i, n.j, n.k)) return;
    const tBuildingFaces& building = facesOf(BuildingNrGrid(n.i, n.j, n.k));
    const tGridCell cell = CellOfWallFace(free, viewDir);
    const int direction = FaceOfViewDir(viewDir);
    FaceFields[direction].WallDBIndex(cell.i, cell.j, cell.k) = direction == 2 ? building.roof : building.wall;
    FaceFields[direction].GreeningDBIndex(cell.i, cell.j, cell.k) =
        direction == 2 ? building.roofGreening : building.facadeGreening;
  };
  ForEachColumn([&](int i, int j) {
    for (int k = 1; k <= NZ - 1; ++k)
      if (AirCell(i, j, k))
        for (int viewDir = ViewEast; viewDir <= ViewUp; ++viewDir) assign({i, j, k}, viewDir);
  });
}

// Solid cells that the area input has set close their faces and tell the highest terrain and object.
void CloseSolidCells() {
  double highestTerrain = 0;
  HighestObjectTop = 0;
  ForEachColumn([&](int i, int j) {
    for (int k = 0; k <= NZ; ++k) {
      const bool terrain = IsTerrainCell(i, j, k), building = k < NZ && IsBuildingCell(i, j, k);
      if (terrain || building) CloseFaces(i, j, k);
      if (terrain) highestTerrain = std::max(highestTerrain, ZFace[k]);
      if (building) HighestObjectTop = std::max(HighestObjectTop, ZFace[k]);
    }
  });
  HighestTerrain = static_cast<int>(RoundToWhole(highestTerrain));
}

void CloseSingleWalls() {
  if (!HasSingleWalls) return;
  ForEachColumn([](int i, int j) {
    for (int k = 0; k <= NZ; ++k) {
      if (SingleWallX(i, j, k)) FaceOpenX(i, j, k) = 0;
      if (SingleWallY(i, j, k)) FaceOpenY(i, j, k) = 0;
      if (SingleWallZ(i, j, k)) FaceOpenZ(i, j, k) = 0;
      if (SingleWallX(i, j, k) || SingleWallY(i, j, k) || SingleWallZ(i, j, k))
        HighestObjectTop = std::max(HighestObjectTop, ZFace[k]);
    }
  });
}

// From the centre of a cell to that of a neighbour, or to the face between them when the neighbour is solid.
struct tDistance {
  tDistance(double own, double neighbour) : toAir(Rounded((own + neighbour) / 2)), toSolid(Rounded(own / 2)) {}
  double operator()(bool air) const { return air ? toAir : toSolid; }
  double toAir, toSolid;
};

void FaceDistancesOfRow(int i, const std::vector<tDistance>& zMinus, const std::vector<tDistance>& zPlus) {
  const tDistance xMinus(DX[i], DX[i - 1]), xPlus(DX[i], DX[i + 1]);
  for (int j = 1; j <= NY; ++j) {
    const tDistance yMinus(DY[j], DY[j - 1]), yPlus(DY[j], DY[j + 1]);
    for (int k = 0; k <= NZ; ++k) {
      if (!AirCell(i, j, k)) continue;
      if (i > 1) DistXMinus(i, j, k) = xMinus(AirCell(i - 1, j, k));
      if (i < NX) DistXPlus(i, j, k) = xPlus(AirCell(i + 1, j, k));
      if (j > 1) DistYMinus(i, j, k) = yMinus(AirCell(i, j - 1, k));
      if (j < NY) DistYPlus(i, j, k) = yPlus(AirCell(i, j + 1, k));
      if (k > 0) DistZMinus(i, j, k) = zMinus[k](AirCell(i, j, k - 1));
      if (k < NZ) DistZPlus(i, j, k) = zPlus[k](AirCell(i, j, k + 1));
    }
  }
}

}  // namespace

void ClearSolidCells() {
  for (int i = 1; i <= NXAlloc; ++i)
    for (int j = 1; j <= NYAlloc; ++j)
      for (int k = 0; k <= NZAlloc; ++k) AirCell(i, j, k) = 1, CellKind(i, j, k) = 0;
}

void GridBuildings2D() {
  OpenAllFaces();
  ClearSolidCells();
  PostLogLine("Gridding topography and buildings...!");
  GridTerrain();
  GetMaxTerrainHeight();
  FindTerrainLevels();
  ExtendTerrainLevels();

  PostLogLine(HighestTerrain != 0 ? "DEM Handler:    Buildings will be adjusted to the DEM surface"
                                  : "DEM Handler:    No building transmission neccessary!");
  HighestObjectTop = 0;
  ForEachColumn(CheckBuildingNumber);
  ForEachColumn(GridBuilding);
  AssignBuildingFaces();
  FindBuildingTops();
  MatchBuildingHeights();
  PostLogLine("*");
}

void GridBuildings3D() {
  OpenAllFaces();
  PostLogLine("Gridding 3D topography and buildings...!");
  CloseSolidCells();
  FindTerrainLevels();
  CloseSingleWalls();
  FindBuildingTops();
  MatchBuildingHeights();
  PostLogLine("*");
}

bool CheckSpaceAbove() {
  int terrain = 0, buildings = 0;
  ForEachColumn([&](int i, int j) {
    terrain += TerrainLevel(i, j) > 0 && TerrainLevel(i, j) >= NZ - 1;
    buildings += BuildingTopLevel(i, j) > 0 && BuildingTopLevel(i, j) >= NZ - 1;
  });
  const auto reach = [](int columns) {
    return " the second-highest level of the grid, " + FixedText(ZLevel[NZ - 1], 1) + " m, in " + IntText(columns) +
           " columns";
  };
  if (buildings > 0)
    PostLogLine("** Buildings reach" + reach(buildings) + ": no wind passes over them. Add levels", fStWarning);
  if (terrain > 0)
    PostLogLine("!! The terrain reaches" + reach(terrain) +
                    ": the run is refused. Let its heights count from the lowest point of the area, or add levels",
                fStError);
  return terrain == 0;
}

void CalcCellFaceDistances() {
  std::vector<tDistance> zMinus, zPlus;
  for (int k = 0; k <= NZ; ++k) {
    zMinus.emplace_back(DZ[k], k > 0 ? DZ[k - 1] : 0);
    zPlus.emplace_back(DZ[k], DZ[k + 1]);
  }
  ParallelFor(1, NX, [&](int i) { FaceDistancesOfRow(i, zMinus, zPlus); });
}

void SetColumn2mLevel() {
  ForEachColumn([](int i, int j) {
    BioClimateLevel(i, j) = LevelAt2m(TerrainLevel(i, j));
    if (AirCell(i, j, BioClimateLevel(i, j))) return;
    for (int k = NZ - 1; k >= 1; --k)
      if (AirCell(i, j, k)) BioClimateLevel(i, j) = k;
  });
}

}  // namespace quorvel
