#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "common/database/Properties.h"

namespace quorvel {

class tQuorDataItem;
class tQuorItemsCollection;

enum tQvCollectionID {
  qvNone,
  qvSoils,
  qvProfiles,
  qvMaterials,
  qvWalls,
  qvSingleWalls,
  qvSources,
  qvPlants,
  qvPlants3D,
  qvPlantsL,
  qvGreenings,
  qvLocations  // has a name and a picture, but no items
};
using tQvCollections = std::vector<tQvCollectionID>;

std::string_view QvCollectionName(tQvCollectionID id);
int QvCollectionImageIndex(tQvCollectionID id);  // among the pictures of database objects

// What a tree shows for an item of a kind.
enum class ItemIcon {
  OfKind,
  Swatch,       // the item's colour
  RandomSwatch  // the same; an item without a colour gets one by chance
};

// One of the ten kinds of database objects.
struct tKind {
  tQvCollectionID ID;
  std::string_view ItemDisplayName;
  const tQuorPropertyDescriptions& Properties;
  ItemIcon Icon;
  tQvCollectionID LayerKind;  // of a layered kind
  std::unique_ptr<tQuorDataItem> (*Create)(tQuorItemsCollection& collection);
};

// In the order of the database file. A layered kind stands behind the kind of its layers.
std::span<const tKind> Kinds();
tQvCollections AllKinds();

}  // namespace quorvel
