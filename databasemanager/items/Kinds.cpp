#include "databasemanager/items/Kinds.h"

#include "databasemanager/items/kinds/Greenings.h"
#include "databasemanager/items/kinds/Plants.h"
#include "databasemanager/items/kinds/Soils.h"
#include "databasemanager/items/kinds/Sources.h"
#include "databasemanager/items/kinds/Walls.h"

namespace quorvel {

namespace {

struct Appearance {
  std::string_view name;
  int image;
};

constexpr Appearance Appearances[] = {
    {"<None>", -1}, {"Soils", 2},  {"Profiles", 5},  {"Materials", 4},        {"Walls", 7},    {"Single-Walls", 7},
    {"Sources", 8}, {"Plants", 3}, {"3D Plants", 3}, {"LSystem-3DPlants", 3}, {"Greening", 9}, {"Locations", 10}};

template <class Item>
std::unique_ptr<tQuorDataItem> Make(tQuorItemsCollection& collection) {
  return std::make_unique<Item>(collection);
}

using enum ItemIcon;
constexpr tKind Table[] = {
    {qvSoils, "Soil", SoilProperties, RandomSwatch, qvNone, Make<tSoil>},
    {qvProfiles, "Profile", ProfileProperties, Swatch, qvSoils, Make<tProfile>},
    {qvMaterials, "Material", MaterialProperties, Swatch, qvNone, Make<tMaterial>},
    {qvWalls, "Wall", WallProperties, Swatch, qvMaterials, Make<tWall>},
    {qvSingleWalls, "Single-Wall", SingleWallProperties, Swatch, qvMaterials, Make<tSingleWall>},
    {qvSources, "Source", SourceProperties, RandomSwatch, qvNone, Make<tSource>},
    {qvPlants, "Plant", PlantProperties, OfKind, qvNone, Make<tPlant>},
    {qvPlants3D, "3D Plants", Plant3DProperties, OfKind, qvNone, Make<tPlant3D>},
    {qvPlantsL, "LSystem-3DPlants", PlantLProperties, OfKind, qvNone, Make<tPlantL>},
    {qvGreenings, "Greening", GreeningProperties, RandomSwatch, qvSoils, Make<tGreening>},
};

}  // namespace

std::string_view QvCollectionName(tQvCollectionID id) { return Appearances[id].name; }
int QvCollectionImageIndex(tQvCollectionID id) { return Appearances[id].image; }

std::span<const tKind> Kinds() { return Table; }

tQvCollections AllKinds() {
  tQvCollections all;
  for (const tKind& kind : Table) all.push_back(kind.ID);
  return all;
}

}  // namespace quorvel
