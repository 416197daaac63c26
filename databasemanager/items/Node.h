#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "databasemanager/items/DataItem.h"
#include "databasemanager/items/Groups.h"

namespace quorvel {

using tXStoreProgressProc = std::function<void(int total, int done, const std::string& text)>;
using tItemList = std::vector<std::shared_ptr<tQuorDataItem>>;

// A node: the items of one kind from one file, in the file's order. A collection's package is a node, too, but only
// refers to items of the others.
class tQuorDataItems : public tDisplayItemGroup {
 public:
  tQuorDataItems(tQuorItemsCollection& collection, std::string nodeCaption);

  tQuorItemsCollection& ParentCollection() const { return fParentCollection; }
  std::string Caption() const override;
  std::string GroupString() const override { return ""; }
  bool DragAllow() const override { return false; }
  bool IsWritable() const;  // the system's only in developer mode, the package never

  const tItemList& Items() const { return fItems; }
  int ItemCount() const { return static_cast<int>(fItems.size()); }
  tQuorDataItem& GetItem(int index) const { return *fItems[index]; }
  int ItemIndexOfItem(const tQuorDataItem& item) const;  // -1 when it is not here
  int ItemIndexOfID(const tQuorDataID& id) const;        // the first one, in any letter case: "12" finds "000012"

  tQuorDataItem& BearItem();  // with the kind's defaults
  tQuorDataItem& AdoptItem(std::unique_ptr<tQuorDataItem> item);
  void KillItem(int index);
  // An identifier that none of the kind's three nodes holds: a new item must not hide another.
  tQuorDataID SuggestUniqueID() const;

  // Takes the items of a file instead of its own, which it returns, detached. Without a file they count as changes.
  tItemList Replace(tItemList items, const std::string& loadedFilename);
  void CloseData();
  const std::string& LoadedFilename() const { return fLoadedFilename; }

  // Puts its items in the place of the kind's elements. They stay changed until MarkSaved says that the file is
  // written.
  void SaveData(TDataXStorage& store, const tXStoreProgressProc& progress) const;
  void MarkSaved();
  void MarkUnsaved() { fChanged = true; }
  bool Changed() const;

  std::string NodeCaption;

 private:
  friend class tQuorDataItem;
  friend class tQuorItemsCollection;
  bool TakesDrops() const override { return IsWritable(); }
  void ForgetIndex();
  void ReferTo(tItemList items);

  tQuorItemsCollection& fParentCollection;
  tItemList fItems;
  std::string fLoadedFilename;
  bool fChanged = false;

  // Where the identifiers of the first fIndexed items stand. A search adds those that have come since.
  mutable std::unordered_map<std::string, int> fIndex;
  mutable int fIndexed = 0;
};

}  // namespace quorvel
