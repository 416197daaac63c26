#include "databasemanager/items/Collection.h"

#include <unordered_set>

#include "common/keyedfile/DataXStorage.h"

namespace quorvel {

namespace {

constexpr tQvCollectionNode ByPrecedence[] = {qvExtraNode, qvUserNode, qvSysNode};

}  // namespace

tQuorItemsCollection::tQuorItemsCollection(const tKind& kind, tQuorItemsCollection* subItems)
    : fKind(kind),
      fSubItems(subItems),
      fNodes{{{*this, "System"}, {*this, "User"}, {*this, "Clipboard"}}},
      fPackage(*this, "") {}

tQuorDataItem* tQuorItemsCollection::ItemOfID(const tQuorDataID& id) const {
  for (const tQvCollectionNode node : ByPrecedence)
    if (const int index = fNodes[node].ItemIndexOfID(id); index >= 0) return &fNodes[node].GetItem(index);
  return nullptr;
}

tQuorDataItems& tQuorItemsCollection::Package() {
  UpdatePackage();
  return fPackage;
}

void tQuorItemsCollection::UpdatePackage() {
  tItemList effective;
  for (const tQvCollectionNode node : ByPrecedence)
    for (const auto& item : fNodes[node].Items())
      if (ItemOfID(item->ID()) == item.get()) effective.push_back(item);
  fPackage.ReferTo(std::move(effective));
}

tItemList tQuorItemsCollection::LoadItems(TDataXStorage& store, const tXStoreProgressProc& progress) {
  const std::string loading = "loading " + ItemsDisplayName();
  progress(1, 0, loading + "...");
  tItemList items;
  const int count = store.Collectelements(fKind.Properties.ElementName);
  for (int n = 0; n < count; ++n) {
    progress(count, n + 1, loading + "...");
    items.emplace_back(fKind.Create(*this))->LoadData(store, n);
  }
  progress(1, 1, loading + " - done.");
  return items;
}

void tQuorItemsCollection::RestrictToIDs(const std::vector<tQuorDataID>& ids) {
  std::unordered_set<const tQuorDataItem*> kept;
  std::vector<tQuorDataID> layers;
  for (const tQuorDataID& id : ids) {
    const tQuorDataItem* item = ItemOfID(id);
    kept.insert(item);
    if (const auto* layered = dynamic_cast<const tQuorDataItemSandwich*>(item))
      for (int n = 0; n < layered->SubItemCount(); ++n) layers.push_back(layered->GetSubItemID(n));
  }
  for (tQuorDataItems& node : fNodes)
    for (int index = node.ItemCount() - 1; index >= 0; --index)
      if (!kept.contains(&node.GetItem(index))) node.KillItem(index);
  if (fSubItems) fSubItems->RestrictToIDs(layers);
}

}  // namespace quorvel
