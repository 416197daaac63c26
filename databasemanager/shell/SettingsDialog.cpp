#include "databasemanager/shell/SettingsDialog.h"

#include "windows/Form.h"

namespace quorvel {

bool TSettingsDialog::Execute(tManagerSettings& settings) {
  Form form;
  Items windows;
  for (const auto kind : {qvSoils, qvProfiles, qvMaterials, qvWalls, qvSingleWalls, qvSources, qvPlants, qvLocations})
    windows.push_back(form.Check("", std::string(QvCollectionName(kind)).c_str(), *settings.OpenSetting(kind)));
  const Items content{
      Group("Appearance of items in overview list",
            {{form.Check("CheckBox1", "Show Database IDs", settings.ShowDatabaseIDs)},
             {form.Check("CheckBox2", "Sort Items by Database ID ", settings.SortByItemID)}}),
      Group("Select windows to open when starting the Armarium:", {{Named("CheckListBox1", Stack(windows))}})};
  return form.RunDialog("TSettingsDialog", "General settings", content, DialogButtons{.ok = {"Button1", "OK"}});
}

}  // namespace quorvel
