#include "viewer/shell/ribbon/CommandTabs.h"

#include "viewer/base/ViewerGlobals.h"
#include "viewer/shell/MapCommands.h"
#include "viewer/shell/dialogs/AboutBox.h"
#include "viewer/shell/dialogs/SettingsDialog.h"
#include "viewer/shell/graphs/GraphWindow.h"
#include "viewer/shell/scripts/MapScriptWindow.h"

namespace quorvel {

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
                         Button(Command("btAbout", "About", "info-circle", TAboutBox::ShowBox))})})};
  // PENDING: the group "Tools" with "Frondel"
}

Items DataTab(TQuor_mainform& window) {
  const auto script = [&] { window.Tool<TfrmMapScript>(window.Tool<TfrmQuicklookup>()).Show(); };
  return {ToolGroup("Tools", {LargeButton(Command("btMapScript", "MapScript...", "code-slash", script))})};
  // PENDING: "Normalize data..." in "Tools"; the groups "Calculate between layers" and "Files"
}

Items GraphTab(TQuor_mainform& window) {
  auto* open = Command("btOpenGraph", "Open Graph! ", "graph-up", [&] { window.Tool<TfrmVistrelview>().Show(); });
  return {ToolGroup("Run", {LargeButton(Hinted("Opens the VISTRELGraph tool for 2D line charts", open))})};
}

}  // namespace quorvel
