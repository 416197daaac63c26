#include "viewer/shell/ribbon/SimulationTab.h"

#include "common/system/Paths.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/shell/dialogs/LiveConnectionDialog.h"
#include "windows/Captions.h"
#include "windows/Theme.h"

namespace quorvel {
namespace {

// By GetConnectionState.
constexpr struct {
  const char *caption, *icon, *role;
} States[] = {{"No Live! Connection", "slash-circle", "note"},
              {"Live! Connection: File missing", "exclamation-triangle", "error"},
              {"Live! Connection", "link-45deg", "success"}};

void ShowFile(QLabel* label, const std::string& file, const char* role, const char* nothing) {
  label->setText(file.empty() ? nothing : FileNameOf(PathFromText(file)).c_str());
  WithRole(file.empty() ? "note" : role, label);
}

}  // namespace

SimulationTab::SimulationTab(std::function<void()> showNavigator) {
  connection_ = Command("btLiveConnection", "", "link-45deg", [this] {
    if (TdlgShowLiveConnection::Execute(ExtractConnection)) MapChanged = true;
    UpdateLiveConnectionButton();
  });
  Groups = {ToolGroup("Connection to Simulation Files",
                      {LargeButton(Command("btShowNavigator", "Show DataNavigator", "compass", showNavigator)),
                       LargeButton(connection_), Grid({{WithHint("File A", fileA_)}, {WithHint("File B", fileB_)}})}),
            ToolGroup("Helper Data", {Grid({{"HelperLayer1:", helper1_}, {"HelperLayer2:", helper2_}})})};
}

void SimulationTab::UpdateLiveConnectionButton() {
  const int state = GetConnectionState();
  const auto& [caption, icon, role] = States[state];
  SetCaption(connection_, caption);
  connection_->setIcon(Icon(icon));
  ShowFile(fileA_, state > 0 ? ExtractConnection.FilenameA : "", role, "File A: (nothing)");
  ShowFile(fileB_, state > 0 ? ExtractConnection.FilenameB : "", role, "File B: (nothing)");
  ShowFile(helper1_, GlobalMap->Datalayer.HelperData1.Name, "", "(empty)");
  ShowFile(helper2_, GlobalMap->Datalayer.HelperData2.Name, "", "(empty)");
}

}  // namespace quorvel
