// What the main window does when the other floors call it.

#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/MapBitmap.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/results/explorer/MapExplorer.h"
#include "viewer/scene3d/render/SceneView.h"
#include "viewer/scene3d/windows/Controls3D.h"
#include "viewer/shell/MainForm.h"
#include "viewer/shell/MapCommands.h"
#include "viewer/shell/MapPicture.h"
#include "viewer/shell/MapView.h"
#include "viewer/shell/StatusLine.h"
#include "viewer/shell/animation/MapsAndScenesWindow.h"
#include "viewer/shell/dialogs/PrintDialog.h"
#include "viewer/shell/dialogs/SettingsDialog.h"
#include "viewer/shell/dialogs/WebHelpWindow.h"
#include "viewer/shell/mapcontrol/MapControl.h"
#include "viewer/shell/mapcontrol/SpecialSets.h"
#include "viewer/shell/mapcontrol/dialogs/PaletteDialog.h"
#include "viewer/shell/ribbon/ExplorerTab.h"
#include "viewer/shell/ribbon/SimulationTab.h"
#include "viewer/shell/scripts/QuickLookupWindow.h"
#include "viewer/shell/tools/CutToWindow.h"
#include "viewer/shell/tools/HistogramWindow.h"
#include "viewer/shell/tools/LayerCalculatorBar.h"

namespace quorvel {

void TQuor_mainform::SetStatus(const std::string& msg, tworkingmode mode) { status_->SetStatus(msg, mode); }
void TQuor_mainform::postStatus(const std::string& msg) { status_->postStatus(msg); }

void TQuor_mainform::Redrawmap() {
  if (!MapShown) return;
  {
    QApplication::setOverrideCursor(Qt::WaitCursor);
    const auto restoreCursor = qScopeGuard(QApplication::restoreOverrideCursor);
    DrawMapPicture(map_, devicePixelRatioF());
  }
  controls3D_->FollowMapMode();
  cursor_.Refresh();
  view_->screenimagePaint();
  ribbon->setTabEnabled(Page3D, map_.is3DMode);
  for (QAction* command : for2DMaps_) command->setEnabled(!map_.is3DMode);
  if (!hint_.empty()) RenewHint();
}

// What has been done of it goes. Another status has taken its place for good.
void TQuor_mainform::RenewHint() {
  const std::string shown = status_->currentMessage().toStdString(), before = std::exchange(hint_, "");
  if (!shown.ends_with(before)) return;
  hint_ = HiddenLayersHint(map_);
  if (hint_ == before) return;
  const std::string left(Trim(shown.substr(0, shown.size() - before.size()) + hint_));
  SetStatus(left, left.empty() ? wmIdle : wmShowHint);
}

void TQuor_mainform::setzoom(float newzoom) {
  QScopedValueRollback zoom(ZoomFactor, newzoom);  // a picture that can't be made leaves the old one valid
  Redrawmap();
  zoom.commit();
}

void TQuor_mainform::DisplayExtractedMap(bool rebuildScenes, const std::string& note) {
  Attempt([this] { LoadSpecialsOfExtraction(map_); });
  DisplayNewlyLoadedMap(rebuildScenes);
  hint_ = HiddenLayersHint(map_);
  const std::string both = note + (note.empty() || hint_.empty() ? "" : " ") + hint_;
  if (!both.empty()) SetStatus(both, wmShowHint);
}

void TQuor_mainform::DisplayNewlyLoadedMap(bool rebuildScenes) {
  cursor_.Gonoediting();
  map_.Speciallayer.legend.GarbageCollection();
  Recompile3D = true;
  if (map_.is3DMode && FirstOpenGLSetup) {
    const BusyStatus busy("Init OpenGL...");
    SetupOpenGLView();
  }
  if (MapFileName != NewMapFileName) MapsDir = FolderOf(MapFileName);
  Redrawmap();
  UpdateMapGUIElements();
  BuildMapTree();
  CopySettingstoGUI();
  Copy3DSettingstoGUI();
  scenes_->WritePositionList();
  if (!map_.is3DMode) return dockScenes->hide();
  Update3DViewData();
  controls3D_->ShowViewControl();
  if (!rebuildScenes) return;
  scenes_->RebuildScenes();
  dockScenes->show();
  (dockRight->isVisible() ? dockRight : dockScenes)->raise();  // the user may be in the middle of extracting
}

void TQuor_mainform::Update3DViewData() { controls3D_->Update3DViewData(); }

void TQuor_mainform::UpdateMapGUIElements() {
  const bool fromStart = MapFileName == NewMapFileName || MapFileName == commandLineMap_;
  setWindowTitle(
      QString::fromStdString(fromStart ? ViewerTitle + " [" + MapFileName + "]" : MapFileName + " -" + ViewerTitle));
  explorerTab_->Refresh();
  calculator_->FillLayerCalcLists();
  simulationTab_->UpdateLiveConnectionButton();
}

void TQuor_mainform::OpenCommandLineMap(const std::string& filename) {
  commandLineMap_ = filename;
  Attempt([&] { LoadFileParam(filename); });
}

void TQuor_mainform::BuildMapTree() { mapControl_->BuildMapTree(); }
void TQuor_mainform::CopySettingstoGUI() { mapControl_->CopySettingstoGUI(); }
void TQuor_mainform::Copy3DSettingstoGUI() { mapControl_->Copy3DSettingstoGUI(); }
void TQuor_mainform::CopyGUItoSettings() { mapControl_->CopyGUItoSettings(); }
void TQuor_mainform::CopyGUITo3DSettings() { mapControl_->CopyGUITo3DSettings(); }

void TQuor_mainform::NeueKarte1Click() { NewMap(); }

void TQuor_mainform::PrintMap(const std::string& mapName) {
  TPrintstart::Execute(mapName);
  Redrawmap();
}

void TQuor_mainform::ShowWWW(const std::string& address) { Tool<TfrmWebHelp>().ShowWWW(address); }
void TQuor_mainform::ShowSettings(int page) { TdlgSettings::Execute(page); }
void TQuor_mainform::ShowQuickLookup() { Tool<TfrmQuicklookup>().Show(); }

void TQuor_mainform::ExploreGrid(int i, int j, int k, int kind) {
  Attempt([&] { Tool<TDlgMapExplorer>().startup(i, j, k, kind); });
  simulationTab_->UpdateLiveConnectionButton();  // the explorer has checked the link
}

bool TQuor_mainform::CutMapToWindow() {
  cursor_.Gonoediting();  // the cells get other numbers
  return !map_.is3DMode && TdlgCut2window::execute();
}

void TQuor_mainform::ShowIsoSurfaceHistogram() { Tool<TfrmHistogram>().BuildLayerHistogram(lcIsoSurface); }

std::optional<std::string> TQuor_mainform::ChoosePalette(const std::string& presentFile) {
  const std::string file = TdlgSelectPalette::execute(PalettesDir, presentFile);
  return file.empty() ? std::nullopt : std::optional(file);
}

}  // namespace quorvel
