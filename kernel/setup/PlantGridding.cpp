#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <string>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "common/text/Strings.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/databases/InventoryNumber.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/setup/Plants.h"
#include "kernel/surfaces/plants/PlantWaterAccess.h"
#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

namespace {

struct tSpan {
  double from, to;
};

constexpr int Tenths = std::tuple_size_v<tLADProfile2D>;

// The tenths of a plant's height or of its root zone's depth.
std::array<tSpan, Tenths> SplitInTenths(double start, double length) {
  std::array<tSpan, Tenths> tenths;
  for (int n = 0; n < Tenths; ++n)
    tenths[n] = {Rounded(start + n / 10.0 * length), Rounded(start + (n + 1) / 10.0 * length)};
  return tenths;
}

// --- Cells -----------------------------------------------------------------------------------------------------------

// Where plants meet, the densest leaves and roots stay.
void SetLeaves(int i, int j, int k, double density, int plant) {
  density = Rounded(density);
  if (!AirCell(i, j, k) || density <= LADField(i, j, k)) return;
  LADField(i, j, k) = LADBase(i, j, k) = density;
  LeafColumn(i, j) = 1;
  PlantOwner(i, j, k) = plant;
}

void SetRoots(int i, int j, int layer, double density, int plant) {
  density = Rounded(density);
  const bool sealed = SoilKindOfLayer(i, j, layer) == SealedSoil;
  if (sealed || density <= RootAreaDensity(i, j, layer)) return;
  RootAreaDensity(i, j, layer) = density;
  RootOwner(i, j, layer) = plant;
}

// --- Stand and roots of every plant ----------------------------------------------------------------------------------

// Height of the plant's top, which the rays of the radiation have to reach.
double PlantTop(int levelBelow, double height) {
  const double top = Rounded(ZFace[levelBelow] + height);
  HighestObjectTop = std::max(HighestObjectTop, top);
  return top;
}

// Roots of a tenth of the root zone in a soil layer, as far as they reach from the stem.
struct tRoots {
  int layer;
  double density, reach;  // m²/m³, m
};

std::vector<tRoots> RootsByLayer(double depth, double radius, const tLADProfile2D& density,
                                 const tLADProfile2D& range) {
  const auto tenths = SplitInTenths(0, depth);
  std::vector<tRoots> roots;
  double top = 0;
  for (int layer = 1; layer <= SoilLayers && top < depth; ++layer) {
    const double bottom = Rounded(top + SoilLayerThickness[layer]);
    for (int n = 0; n < Tenths; ++n)
      if (tenths[n].from < bottom && tenths[n].to > top)
        roots.push_back({layer, density[n], Rounded(range[n] * radius)});
    top = bottom;
  }
  return roots;
}

void GridRoots(const tGridCell& stem, double radius, const std::vector<tRoots>& roots, int plant) {
  const double columns = std::trunc(Rounded(radius / std::min(GridSpacingX, GridSpacingY)));
  const int reach = static_cast<int>(std::min<double>(columns, NX + NY));
  for (int i = std::max(1, stem.i - reach); i <= std::min(NX, stem.i + reach); ++i)
    for (int j = std::max(1, stem.j - reach); j <= std::min(NY, stem.j + reach); ++j) {
      const double distance = Rounded(std::hypot((i - stem.i) * GridSpacingX, (j - stem.j) * GridSpacingY));
      for (const tRoots& part : roots)
        if (distance <= part.reach) SetRoots(i, j, part.layer, part.density, plant);
    }
}

tPlantListItem& AddPlantTo(int i, int j) {
  tPlantListItem& plant = PlantList.emplace_back();
  plant.RootCell = MakeGridCell(i, j, 0);
  plant.OnRoof = BuildingHeight(i, j) != 0;
  return plant;
}

// --- Simple plants ---------------------------------------------------------------------------------------------------

// The leaves of a plant in levels of some heights that begin at its foot. It fills the level that holds its top whole.
struct tLeavesByLevel {
  std::vector<double> density;  // m²/m³
  double area = 0;              // per m² of ground
};

tLeavesByLevel SpreadLeaves(const tPlantDataRec& data, const std::vector<double>& levels) {
  const auto tenths = SplitInTenths(0, data.height);
  tLeavesByLevel leaves;
  double bottom = 0;
  for (const double level : levels) {
    if (bottom >= Rounded(data.height)) break;
    const double top = Rounded(bottom + level);
    double density = 0;
    for (int n = 0; n < Tenths; ++n)
      if (tenths[n].from <= top && tenths[n].to > bottom)
        density = density == 0 ? data.LADprofil[n] : (density + data.LADprofil[n]) / 2;
    leaves.density.push_back(density);
    leaves.area += density * level;
    bottom = top;
  }
  return leaves;
}

// On split and growing levels a plant keeps the leaf area that it has on equal ones.
void GridSimplePlantLeaves(int i, int j, const tPlantDataRec& data, int plant) {
  const int levelBelow = RoofOrGroundLevel(i, j);
  PlantTop(levelBelow, data.height);  // lets the rays of the radiation reach it
  const auto equalLevels = static_cast<int>(RoundToWhole((ZFace[NZ] - ZFace[levelBelow]) / BaseSpacingZ));
  const tLeavesByLevel leaves = SpreadLeaves(data, {DZ.begin() + levelBelow + 1, DZ.begin() + NZ + 1});
  if (leaves.area == 0) return;
  const double scale = SpreadLeaves(data, std::vector<double>(equalLevels, BaseSpacingZ)).area / leaves.area;
  for (std::size_t n = 0; n < leaves.density.size(); ++n)
    SetLeaves(i, j, levelBelow + 1 + static_cast<int>(n), scale * leaves.density[n], plant);
}

void GridSimplePlant(int i, int j) {
  const int number = static_cast<int>(PlantList.size());
  tPlantListItem& plant = AddPlantTo(i, j);
  const tPlantDataRec& data = PlantDB.Data[SimplePlantIndex(i, j)];
  plant.name = FirstCharacters(data.name, 50);
  plant.DBIndex = SimplePlantIndex(i, j);
  plant.PlantGeometry = SimplePlant;
  GridSimplePlantLeaves(i, j, data, number);
  GridRoots(plant.RootCell, 0, RootsByLayer(data.depth, 0, data.RADprofil, {}), number);
}

// --- 3D plants -------------------------------------------------------------------------------------------------------

// Finds the plant in the database and the column of its stem. Nothing, with a message, when it cannot be placed.
std::optional<tGridCell2D> FindPlant(tPlantPositionItem& position) {
  const auto report = [&](const std::string& problem, long long i, long long j) {
    const std::string column = "(" + ColumnText(i, j) + ")";
    PostLogLine("$$ " + problem + " (ID=" + position.plantID + ") assigned to " + column, fStError);
    return std::nullopt;
  };
  const long long i = 0LL + NestingGrids + position.rootcell_i, j = 0LL + NestingGrids + position.rootcell_j;
  if (i < 1 || j < 1 || i > NX || j > NY) return report(">>Plant out of bounds", i, j);
  position.DBIndex = Plant3DDB.GetDBIndexbyID(position.plantID);
  if (position.DBIndex == Missing) return report(" >>Undefined 3D plant", position.rootcell_i, position.rootcell_j);
  return ModelColumn(position.rootcell_i, position.rootcell_j);
}

// m²
double LeafArea(const TCustom3DPlantGeometry& crown) {
  double area = 0;
  for (int z = 0; z < crown.zCells; ++z)
    for (int x = 0; x < crown.xyCells[0]; ++x)
      for (int y = 0; y < crown.xyCells[1]; ++y)
        area += crown.GetLAD(x, y, z) * (crown.myz_top[z] - crown.myz_bottom[z]);
  return area * crown.cellsizexy[0] * crown.cellsizexy[1];
}

// Fills the crown anew: the leaves of each of the plant's own cells go to the column and layer that hold its middle.
void CollectLeaves(TCustom3DPlantGeometry& crown) {
  const tPlant3DDataRec& plant = Plant3DDB.Data[crown.sourceIndex];
  const double size = plant.Cellsize;
  const auto column = [&](int axis, int cell) {
    const double fromStem = (cell + 0.5 - plant.xyCells / 2.0) * size;
    return static_cast<int>(fromStem / crown.cellsizexy[axis] + crown.xyCells[axis] / 2.0);
  };
  crown.LADMatrix.Fill(0);
  for (int k = 0, z = 0; k < plant.zCells; ++k) {
    while (z < crown.zCells && crown.myz_top[z] <= (k + 0.5) * size) ++z;
    if (z == crown.zCells) return;
    const double layer = crown.myz_top[z] - crown.myz_bottom[z];
    const double share = size * size * size / (double(crown.cellsizexy[0]) * crown.cellsizexy[1] * layer);
    for (int i = 0; i < plant.xyCells; ++i)
      for (int j = 0; j < plant.xyCells; ++j)
        crown.LADMatrix(column(0, i), column(1, j), z) += static_cast<float>(plant.LADMatrix(i, j, k) * share);
  }
}

void Grid3DPlantLeaves(const tGridCell2D& stem, int dbIndex, int plant) {
  const double height = Plant3DDB.Data[dbIndex].height;
  const int levelBelow = RoofOrGroundLevel(stem.i, stem.j);
  const double top = PlantTop(levelBelow, height);
  if (height <= 0) return;

  std::vector<float> layers;
  for (int k = levelBelow + 1; k <= NZ - 1 && ZFace[k - 1] < top; ++k) layers.push_back(static_cast<float>(DZ[k]));
  if (layers.empty()) return;
  TCustom3DPlantGeometry crown = Plant3DDB.ProjectToCustomGeometry(
      dbIndex, {static_cast<float>(DX[stem.i]), static_cast<float>(DY[stem.j])}, layers);

  // The projection gives a cell the density that the leaves have where they are, also when they fill it only in part,
  // and nothing when they fill less than a quarter. The plant shall have its own leaf area, also where the columns of
  // the model are wider or narrower than that of the stem.
  const double ownArea = Plant3DDB.LeafAreaBelow(dbIndex, crown.myz_top.back());
  if (LeafArea(crown) < ownArea / 2) CollectLeaves(crown);
  const double area = LeafArea(crown);
  if (area == 0) return;
  const double correction = ownArea / area * crown.cellsizexy[0] * crown.cellsizexy[1];
  const int radiusX = crown.xyCells[0] / 2, radiusY = crown.xyCells[1] / 2;
  for (int i = std::max(1, stem.i - radiusX); i <= std::min(NX, stem.i + radiusX); ++i)
    for (int j = std::max(1, stem.j - radiusY); j <= std::min(NY, stem.j + radiusY); ++j)
      for (int z = 0; z < crown.zCells; ++z) {
        const float density = crown.GetLAD(i - stem.i + radiusX, j - stem.j + radiusY, z);
        SetLeaves(i, j, levelBelow + 1 + z, density * correction / (DX[i] * DY[j]), plant);
      }
}

// `samePlants` counts the trees of every database item.
void Grid3DPlant(tPlantPositionItem& position, std::unordered_map<int, int>& samePlants) {
  const int number = static_cast<int>(PlantList.size());
  const std::optional<tGridCell2D> stem = FindPlant(position);
  if (!stem) {
    PlantList.emplace_back();
    return;
  }
  const tPlant3DDataRec& data = Plant3DDB.Data[position.DBIndex];
  tPlantListItem& plant = AddPlantTo(stem->i, stem->j);
  const int count = ++samePlants[position.DBIndex];
  plant.name =
      position.name.starts_with('.') ? FirstCharacters(data.Name, 20) + " #" + std::to_string(count) : position.name;
  plant.DBIndex = position.DBIndex;
  plant.PlantGeometry = Plant3D;
  plant.isLSystemBased = data.LSystemBased;
  plant.Observe = position.Observe;
  ShowHeader3(" Gridding 3D plant :" + plant.name);
  Grid3DPlantLeaves(*stem, position.DBIndex, number);
  if (!plant.OnRoof) {
    const double radius = data.rootdiameter / 2;
    GridRoots(plant.RootCell, radius, RootsByLayer(data.rootdepth, radius, data.RADprofil, data.RADRangeprofil),
              number);
  }
  ShowHeader3("");
}

// --- Inventory -------------------------------------------------------------------------------------------------------

int CountPlants(int geometry) {
  return static_cast<int>(std::count_if(PlantList.begin(), PlantList.end(), [geometry](const tPlantListItem& plant) {
    return plant.PlantGeometry == geometry;
  }));
}

void ListPlantsInventory() {
  PostLogLine("*");
  PostLogLine("*********** Plants Inventory *******************");
  PostLogLine("     *********** Simple Plants *******************", fStSmall);
  PostLogLine("     ***** (Simple plants not listed in detail) *************", fStSmall);
  PostLogLine("     ***** Total: " + std::to_string(CountPlants(SimplePlant)) + " Simple Plants *************",
              fStSmall);
  PostLogLine("     ************* 3D Plants *********************", fStSmall);
  int count = 0;
  for (const tPlantListItem& plant : PlantList) {
    if (plant.PlantGeometry != Plant3D) continue;
    PostLogLine(InventoryNumber(count++) + ": " + plant.name + (plant.Observe ? " ** observed **" : ""), fStSmall);
  }
  PostLogLine("     ***** Total: " + std::to_string(count) + " 3D Plants *************", fStSmall);
  PostLogLine("*");
}

}  // namespace

void GridPlants() {
  PlantList.clear();
  ShowHeader2("Gridding 1D plants...");
  for (int j = 1; j <= NY; ++j)
    for (int i = 1; i <= NX; ++i)
      if (SimplePlantIndex(i, j) != Missing) GridSimplePlant(i, j);

  ShowHeader2("Gridding 3D plants...");
  std::unordered_map<int, int> samePlants;
  for (tPlantPositionItem& position : PlantPositions) Grid3DPlant(position, samePlants);

  CalcPlantLeafStatistics();
  ListPlantsInventory();
  ShowHeader2("");
}

}  // namespace quorvel
