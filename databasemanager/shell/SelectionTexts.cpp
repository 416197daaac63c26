#include "databasemanager/shell/SelectionTexts.h"

namespace quorvel {

KindInfo InfoOfKind(tQvCollectionID kind) {
  constexpr std::pair<tQvCollectionID, KindInfo> infos[] = {
      {qvSoils, {"Soils", "Defines basic natural and artifical materials for soils."}},
      {qvProfiles,
       {"Soil Profiles", "Defines vertical soil profiles composed out of single natural or artificial soils."}},
      {qvMaterials, {"Basic Materials", "Basic materials used to compose walls and roofs."}},
      {qvWalls, {"Walls", "Collection of wall and roof construction composed out of up to 3 material layers."}},
      {qvSingleWalls, {"Single Walls", "Definition of single walls composed out of one material."}},
      {qvSources, {"Sources", "Definition of emission rates for pollutant sources."}},
      {qvPlants, {"Simple Plants", "Database of plants with simple vertical geometry such as grass or crop."}},
      {qvGreenings, {"Facade/ Roof Greening", "Database of facade and roof top greening layers"}}};
  for (const auto& [id, info] : infos)
    if (id == kind) return info;
  return {"?? Undefined DB Table", ""};
}

std::string StatusText(const ItemTree& tree) {
  if (!tree.Selected()) return "";
  const tQuorDataItems& items = *tree.Selected()->ParentItems();
  return "Data loaded from file: " + items.LoadedFilename() + (items.Changed() ? "*" : "");
}

std::string RemarkText(const ItemTree& tree) {
  if (tree.Selected() && !tree.Selected()->IsUserItem() && !DeveloperMode) return " System Item. Cannot be edited";
  if (!tree.SelectedItem()) return " (Please select an item)";
  return tree.Collection().SubItems() ? " Double click to edit advanced data" : " Edit data on the right";
}

std::string BasePageText(const ItemTree& tree) {
  if (tree.SelectedGroup()) return "This defines the group \"" + tree.Selected()->Caption() + "\"";
  return InfoOfKind(tree.Collection().Kind().ID).description;
}

std::string SaveCaption(const ItemTree& tree) {
  if (!tree.Selected()) return "Save as...";
  return "Save " + (tree.Shown().PackageMode ? tree.Roots()[0].text : tree.Selected()->ParentItems()->Caption()) +
         " as...";
}

}  // namespace quorvel
