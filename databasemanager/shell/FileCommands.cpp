#include "databasemanager/shell/FileCommands.h"

#include <algorithm>

#include "common/keyedfile/DataXStorage.h"
#include "common/text/Numbers.h"
#include "databasemanager/items/DatabaseFile.h"
#include "windows/SavePrompt.h"

namespace quorvel {

namespace {

constexpr char Filter[] = "Quorvel Database (*.qdb)", Extension[] = "qdb";

// A wrong file is refused before the user is asked to give up anything for it.
std::optional<std::string> AskForDatabase() {
  const auto file = User().ChooseFile({FilePrompt::Open, "Open external Quorvel Database", Filter, Extension});
  TDataXStorage store;
  if (file) OpenDatabaseFile(store, *file);
  return file;
}

std::optional<std::string> AskWhereToSave(const std::string& title, const std::string& start = "") {
  return ChooseFileToSave({FilePrompt::Save, title, Filter, Extension, start});
}

bool SaveNodesAs(TQvDatabase& database, tQvCollectionNode node, const std::string& title) {
  const auto file = AskWhereToSave(title);
  if (file) database.SaveData(node, AllKinds(), *file);
  return file.has_value();
}

std::string NameOfData(const TQvDatabase& database, tQvCollectionNode node) {
  if (node != qvUserNode) return node == qvSysNode ? "System-Data" : "Clipboard-Data";
  return (database.CurrentProject() ? database.CurrentProject()->Name() : "User") + "-Data";
}

bool Save(TQvDatabase& database, tQvCollectionNode node) {
  if (node == qvExtraNode) return SaveClipboardData(database);
  return node == qvUserNode ? database.SaveCustomData() : database.SaveSystemData();
}

bool MayGiveUp(TQvDatabase& database, const std::vector<tQvCollectionNode>& atStake) {
  std::vector<tQvCollectionNode> nodes = atStake;
  std::erase_if(nodes, [&](tQvCollectionNode node) { return !database.DataChanged(node); });
  if (nodes.empty()) return true;
  std::string question = "You have unsaved changes in\n\n";
  for (const tQvCollectionNode node : nodes) question += NameOfData(database, node) + "\n";
  const Answer answer = User().Ask(question + "\nDo you want to save your changes?", Answers::YesNoCancel);
  if (answer != Answer::Yes) return answer == Answer::No;
  bool saved = false;
  Attempt([&] { saved = std::ranges::all_of(nodes, [&](tQvCollectionNode node) { return Save(database, node); }); });
  return saved && MayGiveUp(database, atStake);  // the clipboard may have gone over the file of another
}

}  // namespace

void ReloadDatabase(TQvDatabase& database) {
  if (!database.Changed() ||
      Confirmed("Are you sure to reload the eintire database and loose all changes made until your last save?"))
    database.LoadData();
}

void SaveAsPackage(TQvDatabase& database, const tQvCollections& kinds, const std::string& title) {
  if (const auto file = AskWhereToSave(title)) database.SaveAsPackage(kinds, *file);
}

void SaveDataAs(TQvDatabase& database, const tQuorDataItems& items, const std::string& title) {
  const auto file = AskWhereToSave(title, items.LoadedFilename());
  if (file) database.SaveData(QvNodeOfItem(items), {items.ParentCollection().Kind().ID}, *file);
}

bool SaveUserDB(TQvDatabase& database) { return SaveNodesAs(database, qvUserNode, "Save User Quorvel Database as..."); }

void ImportUserDB(TQvDatabase& database) {
  const auto file = AskForDatabase();
  if (!file) return;
  // Saving them first would not keep them: the imported items take their place in the same file.
  int atStake = 0;
  std::string owner;
  for (const tQvCollectionID kind : AllKinds()) {
    const tQuorDataItems& items = database.GetDataCollection(kind)->UserItems();
    atStake += items.ItemCount();
    owner = items.NodeCaption;
  }
  const std::string question = "The imported items will replace all that is in " + owner +
                               "-Data now. Items that would go: " + IntText(atStake) + ".\nImport anyway?";
  if (atStake > 0 && !Confirmed(question)) return;
  database.LoadData(qvUserNode, AllKinds(), true, *file);
}

bool SaveClipboardData(TQvDatabase& database) {
  return SaveNodesAs(database, qvExtraNode, "Save external Quorvel Database as...");
}

void OpenClipboard(TQvDatabase& database) {
  const auto file = AskForDatabase();
  if (file && MayGiveUp(database, {qvExtraNode})) database.LoadData(qvExtraNode, AllKinds(), false, *file);
}

void CloseClipboard(TQvDatabase& database) {
  if (MayGiveUp(database, {qvExtraNode})) database.CloseData(qvExtraNode, AllKinds());
}

bool MayClose(TQvDatabase& database) { return MayGiveUp(database, {qvUserNode, qvSysNode, qvExtraNode}); }

}  // namespace quorvel
