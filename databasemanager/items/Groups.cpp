#include "databasemanager/items/Groups.h"

#include <algorithm>
#include <unordered_map>

#include "common/text/Lists.h"
#include "databasemanager/items/Collection.h"

namespace quorvel {

// What a group holds, noted before anything is moved: the target may lie in the way of the source.
struct tDisplayItemGroup::Branch {
  std::string caption;
  std::vector<tQuorDataItem*> items;
  std::vector<Branch> subgroups;

  void SetGroupOfAll(const std::string& path) const {
    for (tQuorDataItem* item : items) item->SetGroup(path);
    for (const Branch& subgroup : subgroups) subgroup.SetGroupOfAll(path);
  }
};

namespace {

// A path with quotes is delimited text: a segment stands in quotes, or ends at "|" or a blank.
std::vector<std::string> Segments(std::string_view path) {
  constexpr std::size_t mostLevels = 100;  // what a damaged path names below them lies in the last one
  std::vector<std::string> segments = path.find('"') == path.npos ? Captions(path) : SplitWords(path, "| ");
  segments.resize(std::min(segments.size(), mostLevels));
  return segments;
}

}  // namespace

tDisplayItemGroup::tDisplayItemGroup(tQuorDataItems* node) : fParentItems(node) {}
tDisplayItemGroup::~tDisplayItemGroup() = default;

int tDisplayItemGroup::GroupIndexOf(std::string_view name) const {
  const auto found = std::ranges::find(fGroups, name, &tQuorDataItemGroup::fCaption);
  return found == fGroups.end() ? -1 : static_cast<int>(found - fGroups.begin());
}

tQuorDataItemGroup& tDisplayItemGroup::BearGroup(const std::string& name) {
  return *fGroups.emplace_back(std::make_unique<tQuorDataItemGroup>(*this, name));
}

tQuorDataItemGroup& tDisplayItemGroup::GroupNamed(const std::string& name) {
  const int index = GroupIndexOf(name);
  return index < 0 ? BearGroup(name) : GetGroup(index);
}

tDisplayItemGroup& tDisplayItemGroup::GroupOfString(std::string_view path) {
  tDisplayItemGroup* container = this;
  for (const std::string& segment : Segments(path)) container = &container->GroupNamed(segment);
  return *container;
}

void tDisplayItemGroup::RemoveGroup(const tQuorDataItemGroup& group) {
  std::erase_if(fGroups, [&](const auto& each) { return each.get() == &group; });
}

void tDisplayItemGroup::RemoveGroupsBut(const std::unordered_set<const tDisplayItemGroup*>& kept) {
  for (const auto& group : fGroups) group->RemoveGroupsBut(kept);
  std::erase_if(fGroups, [&](const auto& group) { return group->fGroups.empty() && !kept.contains(group.get()); });
}

void tDisplayItemGroup::KillGroup(std::string_view name) {
  const int index = GroupIndexOf(name);
  if (index < 0) return;
  GetGroup(index).Content().SetGroupOfAll(GroupString());
  RemoveGroup(GetGroup(index));
}

bool tDisplayItemGroup::DragAccept(const tDisplayItem& object) const {
  const tQuorDataItems* source = object.ParentItems();
  if (!TakesDrops() || !source || &source->ParentCollection() != &fParentItems->ParentCollection()) return false;
  const auto* thisGroup = dynamic_cast<const tQuorDataItemGroup*>(this);
  if (const auto* item = dynamic_cast<const tQuorDataItem*>(&object)) {
    if (source != fParentItems) return fParentItems->ItemIndexOfID(item->ID()) < 0;
    return !thisGroup || item->GroupString() != GroupString();
  }
  const auto* group = dynamic_cast<const tQuorDataItemGroup*>(&object);
  if (!group || group == this || &group->Container() == this) return false;
  return !thisGroup || !thisGroup->IsDescendantOf(*group);
}

void tDisplayItemGroup::DragDrop(tDisplayItem& object) {
  if (!DragAccept(object)) return;
  if (auto* item = dynamic_cast<tQuorDataItem*>(&object)) return Receive(*item);
  auto& group = static_cast<tQuorDataItemGroup&>(object);
  const Branch content = group.Content();
  if (group.ParentItems() == fParentItems) group.Container().RemoveGroup(group);
  Receive(content);
}

void tDisplayItemGroup::Receive(tQuorDataItem& item) {
  if (item.ParentItems() == fParentItems)
    item.SetGroup(GroupString());
  else if (fParentItems->ItemIndexOfID(item.ID()) < 0)
    fParentItems->AdoptItem(item.BearClone()).SetGroup(GroupString());
}

void tDisplayItemGroup::Receive(const Branch& branch) {
  tQuorDataItemGroup& group = GroupNamed(branch.caption);
  for (tQuorDataItem* item : branch.items) group.Receive(*item);
  for (const Branch& subgroup : branch.subgroups) group.Receive(subgroup);
}

tQuorDataItemGroup::tQuorDataItemGroup(tDisplayItemGroup& container, std::string caption)
    : tDisplayItemGroup(container.ParentItems()), fContainer(container), fCaption(std::move(caption)) {}

tQuorDataItemGroup* tQuorDataItemGroup::ParentGroup() const { return dynamic_cast<tQuorDataItemGroup*>(&fContainer); }

std::string tQuorDataItemGroup::GroupString() const {
  return ParentGroup() ? fContainer.GroupString() + "|" + fCaption : fCaption;
}

bool tQuorDataItemGroup::IsDescendantOf(const tDisplayItemGroup& group) const {
  return &fContainer == &group || (ParentGroup() && ParentGroup()->IsDescendantOf(group));
}

bool tQuorDataItemGroup::TakesDrops() const { return ParentItems()->IsWritable() && !IsAdditionalItem(); }

tDisplayItemGroup::Branch tQuorDataItemGroup::Content() {
  std::unordered_map<const tDisplayItemGroup*, std::vector<tQuorDataItem*>> members;
  for (const auto& item : ParentItems()->Items())
    members[&ParentItems()->GroupOfString(item->GroupString())].push_back(item.get());
  const auto branchOf = [&](const auto& self, const tQuorDataItemGroup& group) -> Branch {
    Branch branch{group.fCaption, std::move(members[&group]), {}};
    for (const auto& subgroup : group.fGroups) branch.subgroups.push_back(self(self, *subgroup));
    return branch;
  };
  return branchOf(branchOf, *this);
}

tQuorDataItemGroup& tQuorDataItemGroup::Rename(const std::string& name) {
  if (name.empty() || name == fCaption) return *this;
  tDisplayItemGroup& container = fContainer;
  Branch content = Content();
  content.caption = name;
  if (container.GroupIndexOf(name) < 0)
    fCaption = name;
  else
    container.RemoveGroup(*this);
  container.Receive(content);
  return container.GroupNamed(content.caption);
}

}  // namespace quorvel
