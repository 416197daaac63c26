#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "databasemanager/items/Database.h"

namespace quorvel {

// The mark beside the picture of a node or an item.
enum class Overlay { None = -1, Hidden, User, Clipboard, Incomplete, Project };

struct TreeNode {
  Handle<tDisplayItem> object;
  std::string text;
  int image = -1;                  // among the pictures of database objects ...
  std::optional<int> swatch = {};  // ... unless this colour is shown
  Overlay overlay = Overlay::None;
  std::vector<TreeNode> children = {};
};

// What the tree of one kind shows, and its commands. It is rebuilt from the data at every change; selection and
// expansion belong to the objects, and so outlast that. A command whose query says no does nothing.
class ItemTree {
 public:
  struct Options {
    bool PackageMode = false;  // one root with the items that count, instead of a root for each database
    bool HideItemID = false;
    bool SortByItemID = true;
  };

  ItemTree(TQvDatabase& database, tQvCollectionID kind, const Options& options);

  TQvDatabase& Database() const { return database_; }
  tQuorItemsCollection& Collection() const { return collection_; }
  const Options& Shown() const { return options_; }
  void Show(const Options& options);

  const std::vector<TreeNode>& Roots() const { return roots_; }
  std::function<void()> OnRebuilt = [] {};

  tDisplayItem* Selected() const { return selected_.Get(); }
  tQuorDataItem* SelectedItem() const { return dynamic_cast<tQuorDataItem*>(Selected()); }
  tQuorDataItemGroup* SelectedGroup() const { return dynamic_cast<tQuorDataItemGroup*>(Selected()); }
  void Select(tDisplayItem* object) { selected_ = object; }
  bool IsExpanded(const tDisplayItem* object) const;
  void SetExpanded(tDisplayItem* object, bool expanded);

  bool CanDataCreateGroup() const;
  bool CanDataCreateNewItem() const;
  bool CanDataCreateUserClone() const;
  bool CanDataCreateUserCopy() const;
  bool CanDataDeleteGroup() const;
  bool CanDataDeleteItem() const;
  bool CanRename(const tDisplayItem* object) const;
  bool CanDrop(const tDisplayItem* object, const tDisplayItem* target) const;

  // What these make is selected afterwards, and in sight.
  void DataCreateGroup();
  void DataCreateNewItem();
  void DataCreateUserClone();  // with an identifier of its own, where the user database holds the original's
  void DataCreateUserCopy();   // with the same identifier: it is meant to hide the original
  void DataDeleteGroup();      // its items move up
  void DataDeleteItem();       // asks first
  void GroupEdited(tDisplayItem* group, const std::string& text);
  void Drop(tDisplayItem* object, tDisplayItem* target);

 private:
  bool MayEdit() const;
  void RebuildTree();
  TreeNode ItemsNode(tQuorDataItems& items) const;
  TreeNode ItemNode(tQuorDataItem& item) const;
  Overlay OverlayOfNode(const tDisplayItem& object) const;
  void Reveal(tDisplayItem& object);

  TQvDatabase& database_;
  tQuorItemsCollection& collection_;
  Options options_;
  std::vector<TreeNode> roots_;
  Handle<tDisplayItem> selected_;
  std::vector<Handle<tDisplayItem>> expanded_;
  bool revealing_ = false;  // the next rebuild opens the way to the selection
  tQvDataUpdateNotifier notifier_;
};

}  // namespace quorvel
