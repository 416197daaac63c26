#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "databasemanager/items/DisplayItem.h"

namespace quorvel {

class tQuorDataItem;
class tQuorDataItemGroup;

// A container of named groups: a node or a group. A group holds no items; each item names its group by a path. So
// groups stand in no file, and an empty one lasts only until the next load.
class tDisplayItemGroup : public tDisplayItem {
 public:
  ~tDisplayItemGroup() override;

  tQuorDataItems* ParentItems() const override { return fParentItems; }
  virtual std::string GroupString() const = 0;  // the path; empty for a node

  int GroupCount() const { return static_cast<int>(fGroups.size()); }
  tQuorDataItemGroup& GetGroup(int index) const { return *fGroups[index]; }
  int GroupIndexOf(std::string_view name) const;  // -1 when there is none
  tQuorDataItemGroup& BearGroup(const std::string& name);
  // The container at that path below this one. Missing groups are made.
  tDisplayItemGroup& GroupOfString(std::string_view path);
  // Removes a group with its subgroups. All their items move up into this container.
  void KillGroup(std::string_view name);

  // What lies in this container's node is moved here. What comes from another node is copied, unless the identifier is
  // here already.
  bool DragAccept(const tDisplayItem& object) const override;
  void DragDrop(tDisplayItem& object) override;

 protected:
  explicit tDisplayItemGroup(tQuorDataItems* node);
  void RemoveGroupsBut(const std::unordered_set<const tDisplayItemGroup*>& kept);  // and those above them

  std::vector<std::unique_ptr<tQuorDataItemGroup>> fGroups;

 private:
  friend class tQuorDataItemGroup;
  struct Branch;

  virtual bool TakesDrops() const = 0;
  tQuorDataItemGroup& GroupNamed(const std::string& name);
  void RemoveGroup(const tQuorDataItemGroup& group);
  void Receive(tQuorDataItem& item);
  void Receive(const Branch& branch);

  tQuorDataItems* fParentItems;
};

class tQuorDataItemGroup : public tDisplayItemGroup {
 public:
  tQuorDataItemGroup(tDisplayItemGroup& container, std::string caption);

  std::string Caption() const override { return fCaption; }
  std::string GroupString() const override;
  tDisplayItemGroup& Container() const { return fContainer; }
  tQuorDataItemGroup* ParentGroup() const;  // none at the top level
  bool IsDescendantOf(const tDisplayItemGroup& group) const;
  bool DragAllow() const override { return true; }

  // Returns the group that holds the content afterwards: this one, or the sibling that has the name already, in which
  // case this one is gone. An empty name changes nothing.
  tQuorDataItemGroup& Rename(const std::string& name);

 private:
  friend class tDisplayItemGroup;
  bool TakesDrops() const override;
  Branch Content();

  tDisplayItemGroup& fContainer;
  std::string fCaption;
};

}  // namespace quorvel
