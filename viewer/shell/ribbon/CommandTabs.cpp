#include "viewer/shell/ribbon/CommandTabs.h"

#include "viewer/base/ViewerGlobals.h"
#include "viewer/results/export/ExportData.h"
#include "viewer/results/import/GetDataDlg.h"
#include "viewer/shell/MapCommands.h"
#include "viewer/shell/dialogs/AboutBox.h"
#include "viewer/shell/dialogs/SettingsDialog.h"
#include "viewer/shell/graphs/GraphWindow.h"
#include "viewer/shell/scripts/MapScriptWindow.h"
#include "viewer/shell/tools/FrondelDialog.h"
#include "viewer/shell/tools/Normalize.h"

namespace quorvel {
namespace {

void NormalizeData() {
  MainWindow().CopyGUItoSettings();  // or what is typed there would be lost below
  if (!Tnorm2ddlg::Execute()) return;
  MainWindow().Redrawmap();
  MainWindow().CopySettingstoGUI();
}

// The whole grid is shown afterwards with a fitted legend.
void ImportData() {
  MainWindow().CopyGUItoSettings();
  if (!TGetDataDlg::Execute()) return;
  TMapLayout& layout = GlobalMap->Maplayout;
  GlobalMap->Datalayer.Legend.autoscale = true;
  layout.PlotArea = layout.WholeGrid();
  MapChanged = true;
  MainWindow().Redrawmap();
  MainWindow().CopySettingstoGUI();
}

}  // namespace

QAction* Hinted(const QString& hint, QAction* command) {
  command->setToolTip(hint.section('|', 0, 0));
  command->setStatusTip(hint.section('|', -1).trimmed());
  return command;
}

Items MapTab(TQuor_mainform& window) {
  auto* open =
      Hinted("Open Map| Opens VISTREL Map Manager", Command("openmap", "Open MapManager...", "folder2-open", OpenMap));
  return {
      ToolGroup("Maps",
                {LargeButton(Command("NeueKarte1", "New Map...", "file-earmark-plus", NewMap)), LargeButton(open),
                 Column({Button(Command("savemap", "Save map", "save", savemapClick)),
                         Button(Command("savemapas", "Save map as...", "save2", savemapasDlg))})}),
      ToolGroup(
          "Process",
          {LargeButton(Command("maptoCLP", "Copy to clipboard", "clipboard", [] { GlobalMap->maptoCLP(); })),
           LargeButton(Command("Karteexportieren1", "Export map ...", "box-arrow-up-right", ExportMap)),
           LargeButton(Command("Grafikdrucken1", "Print map...", "printer", [&] { window.PrintMap(MapFileName); }))}),
      ToolGroup("System",
                {LargeButton(Command("btSettings", "VISTREL Settings...", "sliders", [] { TdlgSettings::Execute(0); })),
                 Column({Button(Command("btReorgWindows", "Reset windows", "layout-wtf",
                                        [&] { window.btReorgWindowsClick(); })),
                         Button(Command("btAbout", "About", "info-circle", TAboutBox::ShowBox))})}),
      ToolGroup("Tools",
                {LargeButton(window.For2DMaps(Command("btFrondel", "Frondel", "tree", TfrmFrondel::Execute)))})};
}

Items DataTab(TQuor_mainform& window, QWidget* calculator) {
  const auto script = [&] { window.Tool<TfrmMapScript>(window.Tool<TfrmQuicklookup>()).Show(); };
  const auto for2DMaps = [&](const char* name, const char* caption, const char* icon, std::function<void()> work) {
    return LargeButton(window.For2DMaps(Command(name, caption, icon, work)));
  };
  return {ToolGroup("Tools", {LargeButton(Command("btMapScript", "MapScript...", "code-slash", script)),
                              for2DMaps("bt_normalizeData", "Normalize data...", "percent", NormalizeData)}),
          ToolGroup("Calculate between layers", {calculator}),
          ToolGroup("Files", {for2DMaps("btExportLayer", "Export map layer...", "table", TdlgExportData::Execute),
                              for2DMaps("bt_Importdata", "Import data...", "box-arrow-in-down", ImportData)})};
}

Items GraphTab(TQuor_mainform& window) {
  auto* open = Command("btOpenGraph", "Open Graph! ", "graph-up", [&] { window.Tool<TfrmVistrelview>().Show(); });
  return {ToolGroup("Run", {LargeButton(Hinted("Opens the VISTRELGraph tool for 2D line charts", open))})};
}

}  // namespace quorvel
