#include "databasemanager/views/ItemTree.h"

#include <algorithm>
#include <unordered_map>

#include "common/text/Lists.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "databasemanager/views/Resources.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

using NodesByGroup = std::unordered_map<const tDisplayItemGroup*, std::vector<TreeNode>>;

// Groups come first, sorted by their captions.
std::vector<TreeNode> ChildrenOf(const tDisplayItemGroup& container, NodesByGroup& items) {
  std::vector<TreeNode> children;
  for (int n = 0; n < container.GroupCount(); ++n) {
    tQuorDataItemGroup& group = container.GetGroup(n);
    children.push_back(
        {.object = &group, .text = group.Caption(), .image = GroupImage, .children = ChildrenOf(group, items)});
  }
  std::ranges::stable_sort(children, {}, &TreeNode::text);
  std::ranges::move(items[&container], std::back_inserter(children));
  return children;
}

// True when the object is among the nodes or below them; `way` then gets the objects above it.
bool FindData(const std::vector<TreeNode>& nodes, const tDisplayItem* object, std::vector<tDisplayItem*>& way) {
  for (const TreeNode& node : nodes) {
    if (node.object.Get() == object) return true;
    if (!FindData(node.children, object, way)) continue;
    way.push_back(node.object.Get());
    return true;
  }
  return false;
}

}  // namespace

ItemTree::ItemTree(TQvDatabase& database, tQvCollectionID kind, const Options& options)
    : database_(database),
      collection_(*database.GetDataCollection(kind)),
      options_(options),
      notifier_(database, [this] { RebuildTree(); }) {
  RebuildTree();
}

void ItemTree::Show(const Options& options) {
  options_ = options;
  revealing_ = true;
  RebuildTree();
}

// --- The nodes -------------------------------------------------------------------------------------------------------

void ItemTree::RebuildTree() {
  roots_.clear();
  if (options_.PackageMode) {
    roots_.push_back(ItemsNode(collection_.Package()));
    roots_.back().image = PackageImage;
  } else {
    if (collection_.AdditionalItems().ItemCount() > 0) roots_.push_back(ItemsNode(collection_.AdditionalItems()));
    roots_.push_back(ItemsNode(collection_.UserItems()));
    roots_.push_back(ItemsNode(collection_.SysItems()));
  }
  std::vector<tDisplayItem*> way;
  if (!FindData(roots_, Selected(), way)) selected_ = nullptr;
  if (std::exchange(revealing_, false))
    for (tDisplayItem* above : way) SetExpanded(above, true);
  OnRebuilt();
}

TreeNode ItemTree::ItemsNode(tQuorDataItems& items) const {
  std::vector<std::pair<std::string, tQuorDataItem*>> sorted;
  for (const auto& item : items.Items())
    sorted.emplace_back(options_.SortByItemID ? item->ID() : item->Description(), item.get());
  std::ranges::stable_sort(sorted, {}, [](const auto& entry) -> const std::string& { return entry.first; });
  NodesByGroup nodes;
  for (const auto& [key, item] : sorted) nodes[&items.GroupOfString(item->GroupString())].push_back(ItemNode(*item));
  return {&items, items.Caption(), DatabaseImage, {}, OverlayOfNode(items), ChildrenOf(items, nodes)};
}

TreeNode ItemTree::ItemNode(tQuorDataItem& item) const {
  TreeNode node{&item, options_.HideItemID ? item.Description() : item.Caption(),
                QvCollectionImageIndex(item.Kind().ID)};
  if (item.Kind().Icon != ItemIcon::OfKind) node.swatch = item.Color();
  const tQuorDataItemState state = item.State();
  node.overlay = state == edis_OK ? OverlayOfNode(item) : state == edis_Hidden ? Overlay::Hidden : Overlay::Incomplete;
  return node;
}

Overlay ItemTree::OverlayOfNode(const tDisplayItem& object) const {
  if (object.IsUserItem()) return database_.CustomProjectDataLoaded() ? Overlay::Project : Overlay::User;
  return object.IsAdditionalItem() ? Overlay::Clipboard : Overlay::None;
}

bool ItemTree::IsExpanded(const tDisplayItem* object) const {
  return std::ranges::count(expanded_, object, &Handle<tDisplayItem>::Get) > 0;
}

void ItemTree::SetExpanded(tDisplayItem* object, bool expanded) {
  std::erase_if(expanded_, [&](const auto& each) { return !each.Get() || each.Get() == object; });
  if (expanded) expanded_.emplace_back(object);
}

// --- The commands ----------------------------------------------------------------------------------------------------

bool ItemTree::MayEdit() const { return Selected() && (!Selected()->IsSystemItem() || DeveloperMode); }

bool ItemTree::CanDataCreateGroup() const { return CanDataCreateNewItem() && !SelectedItem(); }
bool ItemTree::CanDataCreateNewItem() const { return MayEdit() && !options_.PackageMode; }
bool ItemTree::CanDataCreateUserClone() const { return SelectedItem() && !Selected()->IsSystemItem(); }
bool ItemTree::CanDataDeleteGroup() const { return CanDataCreateNewItem() && SelectedGroup(); }
bool ItemTree::CanDataDeleteItem() const { return MayEdit() && SelectedItem(); }

bool ItemTree::CanDataCreateUserCopy() const {
  return SelectedItem() && collection_.UserItems().ItemIndexOfID(SelectedItem()->ID()) < 0;
}

bool ItemTree::CanRename(const tDisplayItem* object) const {
  return dynamic_cast<const tQuorDataItemGroup*>(object) && !database_.ReadOnly && !options_.PackageMode &&
         (object->IsUserItem() || DeveloperMode);
}

bool ItemTree::CanDrop(const tDisplayItem* object, const tDisplayItem* target) const {
  return object && target && !options_.PackageMode && target->DragAccept(*object);
}

void ItemTree::Reveal(tDisplayItem& object) {
  selected_ = &object;
  revealing_ = true;
  database_.NotifyClients();
}

void ItemTree::DataCreateGroup() {
  if (!CanDataCreateGroup()) return;
  auto& container = static_cast<tDisplayItemGroup&>(*Selected());
  std::string name = "New Group";
  for (int n = 1; container.GroupIndexOf(name) >= 0; ++n) name = "New Group(" + IntText(n) + ")";
  Reveal(container.BearGroup(name));
}

void ItemTree::DataCreateNewItem() {
  if (!CanDataCreateNewItem()) return;
  tQuorDataItems& items = *Selected()->ParentItems();
  const std::string group =
      SelectedItem() ? SelectedItem()->GroupString() : static_cast<tDisplayItemGroup*>(Selected())->GroupString();
  const tQuorDataID id = items.SuggestUniqueID();
  tQuorDataItem& item = items.BearItem();
  item.SetID(id);
  item.SetGroup(group);
  Reveal(item);
}

void ItemTree::DataCreateUserClone() {
  if (!CanDataCreateUserClone()) return;
  const tQuorDataID id = CanDataCreateUserCopy() ? SelectedItem()->ID() : collection_.UserItems().SuggestUniqueID();
  tQuorDataItem& clone = collection_.CreateUserCopy(*SelectedItem());
  clone.SetID(id);
  Reveal(clone);
}

void ItemTree::DataCreateUserCopy() {
  if (CanDataCreateUserCopy()) Reveal(collection_.CreateUserCopy(*SelectedItem()));
}

void ItemTree::DataDeleteGroup() {
  if (!CanDataDeleteGroup()) return;
  SelectedGroup()->Container().KillGroup(Selected()->Caption());
  database_.NotifyClients();
}

void ItemTree::DataDeleteItem() {
  if (!CanDataDeleteItem()) return;
  const Handle item(SelectedItem());
  if (!Confirmed("Delete database-item \"" + Selected()->Caption() + "\"?") || !item.Get()) return;
  tQuorDataItems& items = *item.Get()->ParentItems();
  items.KillItem(items.ItemIndexOfItem(*item.Get()));
  database_.NotifyClients();
}

// "|" and double quotes would split the caption in a path, and the file keeps no line breaks, and no blanks at a path's
// ends.
void ItemTree::GroupEdited(tDisplayItem* group, const std::string& text) {
  if (!CanRename(group)) return;
  const std::string caption = ReplaceAll(ReplaceAll(OneLine(Trim(text)), "|", "-"), "\"", "'");
  Reveal(static_cast<tQuorDataItemGroup*>(group)->Rename(caption));
}

void ItemTree::Drop(tDisplayItem* object, tDisplayItem* target) {
  if (!CanDrop(object, target)) return;
  SetExpanded(target, true);
  target->DragDrop(*object);
  database_.NotifyClients();
}

}  // namespace quorvel
