#include "databasemanager/items/Node.h"

#include <algorithm>

#include "common/keyedfile/DataXStorage.h"
#include "common/text/Strings.h"
#include "databasemanager/items/Collection.h"

namespace quorvel {

namespace {

std::string SearchKey(const tQuorDataID& id) { return ToUpper(FullDataID(id)); }

// Identifiers in the order in which they are offered: 000000 to 00000Z, 00001Z to 0000ZZ and so on to ZZZZZZ; behind
// these few, all of them in base 36.
tQuorDataID Candidate(int number) {
  constexpr std::string_view digits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
  constexpr int base = digits.size(), steps = base - 1, preferred = 1 + 6 * steps;
  if (number > 0 && number < preferred)
    return FullDataID(digits[(number - 1) % steps + 1] + std::string((number - 1) / steps, 'Z'));
  std::string id;
  for (int rest = number - preferred; rest > 0; rest /= base) id.insert(id.begin(), digits[rest % base]);
  return FullDataID(id);
}

}  // namespace

bool tDisplayItem::LiesIn(tQvCollectionNode node) const {
  return ParentItems() && ParentItems() == &ParentItems()->ParentCollection().Node(node);
}

tQuorDataItems::tQuorDataItems(tQuorItemsCollection& collection, std::string nodeCaption)
    : tDisplayItemGroup(this), NodeCaption(std::move(nodeCaption)), fParentCollection(collection) {}

std::string tQuorDataItems::Caption() const {
  const std::string kind = fParentCollection.ItemsDisplayName();
  const bool isPackage = !IsSystemItem() && !IsUserItem() && !IsAdditionalItem();
  return isPackage ? kind + "-Package" : NodeCaption + " " + kind;
}

bool tQuorDataItems::IsWritable() const {
  return IsUserItem() || IsAdditionalItem() || (IsSystemItem() && DeveloperMode);
}

int tQuorDataItems::ItemIndexOfItem(const tQuorDataItem& item) const {
  const auto found = std::ranges::find_if(fItems, [&](const auto& each) { return each.get() == &item; });
  return found == fItems.end() ? -1 : static_cast<int>(found - fItems.begin());
}

int tQuorDataItems::ItemIndexOfID(const tQuorDataID& id) const {
  if (id.empty()) return -1;
  for (; fIndexed < ItemCount(); ++fIndexed) fIndex.try_emplace(SearchKey(fItems[fIndexed]->ID()), fIndexed);
  const auto found = fIndex.find(SearchKey(id));
  return found == fIndex.end() ? -1 : found->second;
}

void tQuorDataItems::ForgetIndex() {
  fIndex.clear();
  fIndexed = 0;
}

tQuorDataItem& tQuorDataItems::BearItem() {
  std::unique_ptr<tQuorDataItem> item = fParentCollection.Kind().Create(fParentCollection);
  item->SetDefaults();
  return AdoptItem(std::move(item));
}

tQuorDataItem& tQuorDataItems::AdoptItem(std::unique_ptr<tQuorDataItem> item) {
  item->fParentItems = this;
  item->Changed = true;
  return *fItems.emplace_back(std::move(item));
}

void tQuorDataItems::KillItem(int index) {
  fItems[index]->Detach();
  fItems.erase(fItems.begin() + index);
  fChanged = true;
  ForgetIndex();
}

tQuorDataID tQuorDataItems::SuggestUniqueID() const {
  int number = 0;
  while (fParentCollection.ItemOfID(Candidate(number))) ++number;
  return Candidate(number);
}

tItemList tQuorDataItems::Replace(tItemList items, const std::string& loadedFilename) {
  for (const auto& item : fItems) item->Detach();
  fItems.swap(items);
  for (const auto& item : fItems) item->fParentItems = this;
  fGroups.clear();
  ForgetIndex();
  fLoadedFilename = loadedFilename;
  fChanged = loadedFilename.empty();
  return items;
}

void tQuorDataItems::CloseData() {
  Replace({}, "");
  fChanged = false;
}

// Groups that still hold an item stay the same objects, so that a tree keeps them open.
void tQuorDataItems::ReferTo(tItemList items) {
  fItems = std::move(items);
  ForgetIndex();
  std::unordered_set<const tDisplayItemGroup*> used;
  for (const auto& item : fItems) used.insert(&GroupOfString(item->GroupString()));
  RemoveGroupsBut(used);
}

void tQuorDataItems::SaveData(TDataXStorage& store, const tXStoreProgressProc& progress) const {
  const std::string saving = "saving " + fParentCollection.ItemsDisplayName();
  progress(1, 0, saving + "...");
  store.StripElements(fParentCollection.Kind().Properties.ElementName);
  for (const auto& item : fItems) item->SaveData(store);
  progress(1, 1, saving + " - done.");
}

void tQuorDataItems::MarkSaved() {
  fChanged = false;
  for (const auto& item : fItems) item->Changed = false;
}

bool tQuorDataItems::Changed() const { return fChanged || std::ranges::any_of(fItems, &tQuorDataItem::Changed); }

}  // namespace quorvel
