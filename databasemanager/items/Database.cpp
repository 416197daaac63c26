#include "databasemanager/items/Database.h"

#include <algorithm>
#include <exception>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "databasemanager/items/DatabaseFile.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

class SplashShown {
 public:
  explicit SplashShown(const TQvDatabase& database) : database_(database) { database_.ShowSplashScreen(true); }
  ~SplashShown() { database_.ShowSplashScreen(false); }

 private:
  const TQvDatabase& database_;
};

// Trouble with the system database must not keep the user's from being loaded or saved.
void DoEach(std::initializer_list<std::function<void()>> steps) {
  std::string failures;
  for (const auto& step : steps) {
    try {
      step();
    } catch (const std::runtime_error& failure) {
      failures.append(failures.empty() ? "" : "\n").append(failure.what());
    }
  }
  if (!failures.empty()) throw std::runtime_error(failures);
}

std::optional<std::size_t> ContentOf(const std::string& filename) {
  const auto bytes = ReadFileBytes(filename);
  return bytes ? std::optional(std::hash<std::string>()(*bytes)) : std::nullopt;
}

}  // namespace

// One that is gone holds nothing that could be lost.
bool TQvDatabase::OwnFile::IsAsWeKnowIt() const { return !FileExists(name) || ContentOf(name) == content; }

tQvDataUpdateNotifier::tQvDataUpdateNotifier(TQvDatabase& database, std::function<void()> onDataUpdateNotify)
    : OnDataUpdateNotify(std::move(onDataUpdateNotify)), fDatabase(database) {
  fDatabase.fClients.push_back(this);
}

tQvDataUpdateNotifier::~tQvDataUpdateNotifier() { std::erase(fDatabase.fClients, this); }

TQvDatabase::TQvDatabase(const tQvWorkspace& workspace) : fWorkspace(workspace) {
  for (const tKind& kind : Kinds())
    fCollections[kind.ID] = std::make_unique<tQuorItemsCollection>(kind, GetDataCollection(kind.LayerKind));
}

std::vector<tQuorItemsCollection*> TQvDatabase::CollectionsOf(const tQvCollections& kinds) const {
  std::vector<tQuorItemsCollection*> collections;
  for (const tKind& kind : Kinds())
    if (std::ranges::count(kinds, kind.ID) > 0) collections.push_back(GetDataCollection(kind.ID));
  return collections;
}

void TQvDatabase::NotifyClients() const {
  const auto clients = fClients;  // one may close another
  for (const tQvDataUpdateNotifier* client : clients)
    if (std::ranges::count(fClients, client) > 0) client->OnDataUpdateNotify();
}

bool TQvDatabase::DataChanged(tQvCollectionNode node) const {
  return std::ranges::any_of(fCollections, [&](const auto& kind) { return kind && kind->Node(node).Changed(); });
}

bool TQvDatabase::Changed() const {
  return std::ranges::any_of(AllNodes, [&](tQvCollectionNode node) { return DataChanged(node); });
}

void TQvDatabase::SetDeveloperMode(bool on) {
  DeveloperMode = on;
  NotifyClients();
}

// --- Loading ---------------------------------------------------------------------------------------------------------

void TQvDatabase::LoadData() {
  DoEach({[this] { LoadSystemData(); }, [this] { LoadCustomData(); }});
}

void TQvDatabase::LoadSystemData() { LoadOwnFile(qvSysNode, SystemDataFilename()); }
void TQvDatabase::LoadCustomData() { LoadOwnFile(qvUserNode, CustomDataFilename()); }

void TQvDatabase::LoadOwnFile(tQvCollectionNode node, const std::string& filename) {
  const SplashShown splash(*this);
  TDataXStorage store;
  fOwnFiles[node] = {filename, true, ContentOf(filename)};
  try {
    if (FileExists(filename)) OpenDatabaseFile(store, filename);
  } catch (const std::runtime_error&) {
    TDataXStorage nothing;
    FillNodes(node, AllKinds(), nothing, filename);
    throw;
  }
  FillNodes(node, AllKinds(), store, filename);
  fOwnFiles[node].unread = false;
}

void TQvDatabase::LoadData(tQvCollectionNode node, const tQvCollections& kinds, bool import,
                           const std::string& filename) {
  const SplashShown splash(*this);
  TDataXStorage store;
  OpenDatabaseFile(store, filename);
  FillNodes(node, kinds, store, import ? "" : filename);
}

// The windows show the old items until all new ones are read; the old ones go when the windows have let go of them.
void TQvDatabase::FillNodes(tQvCollectionNode node, const tQvCollections& kinds, TDataXStorage& store,
                            const std::string& loadedFilename) {
  const std::vector<tQuorItemsCollection*> collections = CollectionsOf(kinds);
  std::vector<tItemList> lists;
  for (tQuorItemsCollection* kind : collections) lists.push_back(kind->LoadItems(store, SplashScreenProgressProc));
  for (std::size_t n = 0; n < collections.size(); ++n)
    lists[n] = collections[n]->Node(node).Replace(std::move(lists[n]), loadedFilename);
  if (node == qvUserNode) NameUserNodes();
  NotifyClients();
}

void TQvDatabase::CloseData(tQvCollectionNode node, const tQvCollections& kinds) {
  for (tQuorItemsCollection* kind : CollectionsOf(kinds)) kind->Node(node).CloseData();
  NotifyClients();
}

// --- Saving ----------------------------------------------------------------------------------------------------------

void TQvDatabase::SaveData() {
  DoEach({[this] {
            if (DataChanged(qvSysNode)) SaveSystemData();
          },
          [this] {
            if (DataChanged(qvUserNode)) SaveCustomData();
          }});
}

bool TQvDatabase::SaveSystemData() { return SaveOwnFile(qvSysNode); }

bool TQvDatabase::SaveCustomData() {
  std::string& filename = fOwnFiles[qvUserNode].name;
  if (filename == tQvWorkspace::Filename_UserDB()) CreateFolder(FolderOf(filename));
  const bool folderWasRenamed = !FolderExists(FolderOf(filename)) && CustomProjectDataLoaded();
  if (folderWasRenamed) filename = fCurrentProject->DatabaseFilename();
  return SaveOwnFile(qvUserNode);
}

bool TQvDatabase::SaveOwnFile(tQvCollectionNode node) {
  OwnFile& own = fOwnFiles[node];
  if (!own.unread && !own.IsAsWeKnowIt()) {
    TDataXStorage store;
    UpdateDatabaseFile(store, own.name);  // refuses a wrong file before the user is asked to give it up
    const auto holds = [&](const tKind& kind) { return store.StripElements(kind.Properties.ElementName) > 0; };
    const std::string question = "The file \"" + own.name +
                                 "\" has changed since it was loaded. Saving now deletes what was written to it "
                                 "meanwhile.\nSave anyway?";
    if (std::ranges::any_of(Kinds(), holds) && !Confirmed(question)) return false;
    own.content = ContentOf(own.name);
  }
  SaveData(node, AllKinds(), own.name);
  return true;
}

void TQvDatabase::SaveData(tQvCollectionNode node, const tQvCollections& kinds, const std::string& filename) {
  std::vector<tQuorDataItems*> nodes;
  if (!ReadOnly)
    for (tQuorItemsCollection* kind : CollectionsOf(kinds)) nodes.push_back(&kind->Node(node));
  WriteNodes(nodes, filename);
  if (node != qvExtraNode) {
    if (!IsSameFile(filename, fOwnFiles[node].name)) return;
    fOwnFiles[node].unread = false;  // one that could not be loaded has been taken away, and this is a new one
  }
  for (tQuorDataItems* items : nodes) items->MarkSaved();
}

void TQvDatabase::SaveAsPackage(const tQvCollections& kinds, const std::string& filename) {
  std::vector<tQuorDataItems*> packages;
  if (!ReadOnly)
    for (tQuorItemsCollection* kind : CollectionsOf(kinds)) packages.push_back(&kind->Package());
  WriteNodes(packages, filename);
}

void TQvDatabase::WriteNodes(const std::vector<tQuorDataItems*>& nodes, const std::string& filename) {
  std::vector<OwnFile*> known;
  for (OwnFile& own : fOwnFiles) {
    if (!IsSameFile(filename, own.name)) continue;
    if (own.unread && FileExists(filename))
      throw std::runtime_error("The file \"" + filename + "\" could not be loaded. Nothing was saved to it.");
    if (own.IsAsWeKnowIt()) known.push_back(&own);
  }
  const SplashShown splash(*this);
  TDataXStorage store;
  UpdateDatabaseFile(store, filename);
  for (const tQuorDataItems* items : nodes) items->SaveData(store, SplashScreenProgressProc);
  store.FinalizeXDataFile();
  for (OwnFile* own : known) own->content = ContentOf(own->name);
  for (const tQuorDataItems* items : nodes) MarkOverwritten(*items, filename);
}

// After an export over a database in use, that database's own items are nowhere but in their node.
void TQvDatabase::MarkOverwritten(const tQuorDataItems& written, const std::string& filename) {
  for (const tQvCollectionNode node : {qvSysNode, qvUserNode}) {
    tQuorDataItems& own = written.ParentCollection().Node(node);
    if (&own != &written && IsSameFile(filename, fOwnFiles[node].name)) own.MarkUnsaved();
  }
}

// --- The project -----------------------------------------------------------------------------------------------------

void TQvDatabase::SetCurrentProject(std::shared_ptr<tQvProject> project) {
  if (project == fCurrentProject) return;
  fCurrentProject = std::move(project);
  LoadCustomData();
}

void TQvDatabase::ForgetProject() { fCurrentProject = nullptr; }

void TQvDatabase::NameUserNodes() {
  for (tQuorItemsCollection* kind : CollectionsOf(AllKinds()))
    kind->UserItems().NodeCaption = CustomProjectDataLoaded() ? fCurrentProject->Name() : "User";
}

bool TQvDatabase::CustomProjectDataLoaded() const { return fCurrentProject && fCurrentProject->UseProjectDB(); }

std::string TQvDatabase::CustomDataFilename() const {
  return CustomProjectDataLoaded() ? fCurrentProject->DatabaseFilename() : tQvWorkspace::Filename_UserDB();
}

bool TQvDatabase::CustomDataReloadNeeded() const {
  return fWorkspace.IndexOf(fCurrentProject.get()) >= 0 &&
         !EqualsIgnoringCase(CurrentCustomDataFilename(), CustomDataFilename());
}

}  // namespace quorvel
