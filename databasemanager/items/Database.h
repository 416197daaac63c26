#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "common/workspace/Workspace.h"
#include "databasemanager/items/Collection.h"

namespace quorvel {

class TQvDatabase;

// A view's wish to hear that the data have changed, for as long as it lives.
class tQvDataUpdateNotifier {
 public:
  tQvDataUpdateNotifier(TQvDatabase& database, std::function<void()> onDataUpdateNotify);
  tQvDataUpdateNotifier(const tQvDataUpdateNotifier&) = delete;
  ~tQvDataUpdateNotifier();

  const std::function<void()> OnDataUpdateNotify;

 private:
  TQvDatabase& fDatabase;
};

// The one way from the windows to the data. It holds the ten kinds and knows which file fills which of their nodes.
// Whoever changes an item calls NotifyClients afterwards.
//
// A load or save that fails raises std::runtime_error with a text for the user. A failed save leaves the file as it
// was, and the items marked as changed.
class TQvDatabase {
 public:
  explicit TQvDatabase(const tQvWorkspace& workspace);
  TQvDatabase(const TQvDatabase&) = delete;

  tQuorItemsCollection* GetDataCollection(tQvCollectionID id) const { return fCollections[id].get(); }

  void NotifyClients() const;
  bool DataChanged(tQvCollectionNode node) const;
  bool Changed() const;
  void SetDeveloperMode(bool on);

  // The databases in use. A missing file gives empty nodes. So does one that cannot be read, which is an error; it is
  // not saved over until it has been loaded.
  void LoadData();
  void LoadSystemData();
  void LoadCustomData();
  void SaveData();  // each of the two that has changed, also when the other fails
  // A file that is no longer the one that was loaded is replaced only when the user agrees. False when he doesn't.
  bool SaveSystemData();
  bool SaveCustomData();

  // Any other file. When it cannot be read the nodes stay as they are. Imported items count as changes.
  void LoadData(tQvCollectionNode node, const tQvCollections& kinds, bool import, const std::string& filename);
  // Replaces these kinds in the file. The items count as saved only when it is their node's own file; for the
  // clipboard every file is. Another node whose own file it is counts as changed.
  void SaveData(tQvCollectionNode node, const tQvCollections& kinds, const std::string& filename);
  // The same with the items that count for each identifier.
  void SaveAsPackage(const tQvCollections& kinds, const std::string& filename);
  void CloseData(tQvCollectionNode node, const tQvCollections& kinds);

  // The user nodes hold the custom data: the database of the current project if it has one, else the user's.
  const std::shared_ptr<tQvProject>& CurrentProject() const { return fCurrentProject; }
  void SetCurrentProject(std::shared_ptr<tQvProject> project);  // loads them for another project
  void ForgetProject();                                         // none from now on; the nodes stay
  void NameUserNodes();  // after the project whose database they hold, else "User"
  bool CustomProjectDataLoaded() const;
  std::string CustomDataFilename() const;  // as the project has it now
  const std::string& CurrentCustomDataFilename() const { return fOwnFiles[qvUserNode].name; }  // as it was loaded
  bool CustomDataReloadNeeded() const;
  bool CustomDataSaveNeeded() const { return DataChanged(qvUserNode); }
  static std::string SystemDataFilename() { return tQvWorkspace::Filename_SystemDB(); }

  bool ReadOnly = false;  // nothing is edited, and a save writes no items

  // The splash screen: told when a load or save begins and ends, and how far it has come.
  std::function<void(bool shown)> ShowSplashScreen = [](bool) {};
  tXStoreProgressProc SplashScreenProgressProc = [](int, int, const std::string&) {};

 private:
  friend class tQvDataUpdateNotifier;
  struct OwnFile {
    std::string name;
    bool unread = false;                 // its items are not in the nodes, and a save would wipe them out
    std::optional<std::size_t> content;  // stands for its bytes as they were loaded or saved last; none: no file

    bool IsAsWeKnowIt() const;
  };

  std::vector<tQuorItemsCollection*> CollectionsOf(const tQvCollections& kinds) const;
  void LoadOwnFile(tQvCollectionNode node, const std::string& filename);
  void FillNodes(tQvCollectionNode node, const tQvCollections& kinds, TDataXStorage& store,
                 const std::string& loadedFilename);
  void WriteNodes(const std::vector<tQuorDataItems*>& nodes, const std::string& filename);
  bool SaveOwnFile(tQvCollectionNode node);
  void MarkOverwritten(const tQuorDataItems& written, const std::string& filename);

  const tQvWorkspace& fWorkspace;
  std::array<std::unique_ptr<tQuorItemsCollection>, qvLocations + 1> fCollections;
  std::vector<const tQvDataUpdateNotifier*> fClients;
  std::shared_ptr<tQvProject> fCurrentProject;
  std::array<OwnFile, 2> fOwnFiles;  // of the system and the user nodes
};

}  // namespace quorvel
