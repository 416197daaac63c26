#pragma once

#include <array>
#include <string>
#include <vector>

#include "databasemanager/items/Node.h"

namespace quorvel {

// All items of one kind: those of the system database, of the user's or the project's, and of the file that is open as
// clipboard.
class tQuorItemsCollection {
 public:
  tQuorItemsCollection(const tKind& kind, tQuorItemsCollection* subItems);

  const tKind& Kind() const { return fKind; }
  std::string ItemDisplayName() const { return std::string(fKind.ItemDisplayName); }
  std::string ItemsDisplayName() const { return std::string(QvCollectionName(fKind.ID)); }
  tQuorItemsCollection* SubItems() const { return fSubItems; }  // what the layers of a layered kind name

  tQuorDataItems& Node(tQvCollectionNode node) { return fNodes[node]; }
  tQuorDataItems& SysItems() { return fNodes[qvSysNode]; }
  tQuorDataItems& UserItems() { return fNodes[qvUserNode]; }
  tQuorDataItems& AdditionalItems() { return fNodes[qvExtraNode]; }

  // The item that counts for an identifier: the clipboard's, else the user's, else the system's.
  tQuorDataItem* ItemOfID(const tQuorDataID& id) const;
  // One such item for each identifier. It is put together anew at each call and so is never out of date.
  tQuorDataItems& Package();

  tQuorDataItem& CreateUserCopy(const tQuorDataItem& item) { return UserItems().AdoptItem(item.BearClone()); }

  // The items in an open file, for a node to take over.
  tItemList LoadItems(TDataXStorage& store, const tXStoreProgressProc& progress);

  // Destroys all items but those that count for these identifiers, and the same among the layers of what is left.
  void RestrictToIDs(const std::vector<tQuorDataID>& ids);

 private:
  void UpdatePackage();

  const tKind& fKind;
  tQuorItemsCollection* fSubItems;
  std::array<tQuorDataItems, 3> fNodes;
  tQuorDataItems fPackage;
};

}  // namespace quorvel
