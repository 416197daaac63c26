#pragma once

#include <gmock/gmock.h>

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "databasemanager/items/Database.h"
#include "tests/windows/support/EmptyInstallation.h"
#include "tests/windows/support/ProjectFolders.h"

namespace quorvel {

inline std::string Tag(const std::string& name, const std::string& value) {
  return "     <" + name + "> " + value + " </" + name + ">\r\n";
}

inline std::string Element(const std::string& name, const std::string& id, const std::string& tags = "") {
  return "  <" + name + ">\r\n" + Tag("ID", id) + tags + "  </" + name + ">\r\n";
}

inline std::string DataFile(const std::string& elements, const std::string& type = "DATA") {
  return "<QUORVEL_Datafile>\r\n<Header>\r\n<filetype>" + type +
         "</filetype>\r\n<version>1</version>\r\n</Header>\r\n" + elements + "</QUORVEL_Datafile>\r\n";
}

inline tPropertyValue Value(const tQuorDataItem& item, std::string_view tag) {
  return item.GetPropertyValue(item.Kind().Properties.IndexOf(tag));
}
inline std::string Text(const tQuorDataItem& item, std::string_view tag) { return AsText(Value(item, tag)); }
inline void Set(tQuorDataItem& item, std::string_view tag, const tPropertyValue& value) {
  item.SetPropertyValue(item.Kind().Properties.IndexOf(tag), value);
}

// The identifiers of a node's items, each with its group: "Stone|Hard:0000AB".
inline std::vector<std::string> Content(const tQuorDataItems& node) {
  std::vector<std::string> content;
  for (const auto& item : node.Items()) content.push_back(item->GroupString() + ":" + item->ID());
  return content;
}

// An empty installation with a workspace, and the database manager's data in it.
class Installed : public testing::Test {
 protected:
  static constexpr char SystemFile[] = "sys.basedata/database.qdb", UserFile[] = "sys.userdata/userdatabase.qdb";

  Installed() {
    CreateFolder(root / "sys.userdata");
    workspace.SetPath(root / "Workspace");
    database.LoadData();
  }
  ~Installed() override { DeveloperMode = false; }

  void LoadShippedDatabase() {
    std::filesystem::copy_file(ShippedData(SystemFile), root / SystemFile);
    database.LoadData();
  }

  std::shared_ptr<tQvProject> AddProject(const std::string& name, bool ownDatabase) {
    auto project = std::make_shared<tQvProject>(workspace);
    project->SetName(name);
    project->SetFolderName(name);
    project->SetUseProjectDB(ownDatabase);
    workspace.AddProject(project, true);
    return project;
  }

  tQuorItemsCollection& Kind(tQvCollectionID id) { return *database.GetDataCollection(id); }

  template <class Item = tQuorDataItem>
  Item& Add(tQvCollectionID kind, const std::string& id, tQvCollectionNode node = qvUserNode,
            const std::string& group = "") {
    tQuorDataItems& items = Kind(kind).Node(node);
    tQuorDataItem& item = items.BearItem();
    item.SetID(id);
    item.SetGroup(group);
    items.GroupOfString(group);
    return dynamic_cast<Item&>(item);
  }

  EmptyInstallation root;
  tQvWorkspace workspace;
  TQvDatabase database{workspace};
};

}  // namespace quorvel
