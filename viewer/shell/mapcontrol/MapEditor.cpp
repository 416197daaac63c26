#include "viewer/shell/mapcontrol/MapEditor.h"

#include "viewer/base/MainWindowPort.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {

MapEditor::MapEditor(TVistrelMap& map) : Map(map) {
  Settings2D.OnUpdate = Settings3D.OnUpdate = [this] { RefreshAllData(); };
}

void MapEditor::Fill(SettingsForm& form) {
  const QScopedValueRollback guard(ControlsReady, false);
  for (const auto& show : form.BeforeFill) show();
  form.Fill();
}

void MapEditor::Store(SettingsForm& form) {
  if (!ControlsReady || !form.HasChanges()) return;
  MapChanged = true;
  const auto finish = qScopeGuard([&] {  // also for what has been stored before a text was refused
    for (const auto& step : form.AfterStore) step();
  });
  form.Store();
}

void MapEditor::RefreshAllData() {
  ChangeIf([] { return false; });
}

void MapEditor::ChangeIf(const std::function<bool()>& work) {
  if (!ControlsReady) return;
  CopyGUItoSettings();
  CopyGUITo3DSettings();
  Attempt([&] {
    if (work()) MapChanged = true;
  });
  Recompile3D = true;
  MainWindow().Redrawmap();
  CopySettingstoGUI();
  Copy3DSettingstoGUI();
}

void MapEditor::Change(const std::function<void()>& work) {
  ChangeIf([&] {
    work();
    return true;
  });
}

QAction* MapEditor::ChangingIf(const char* name, const char* caption, const char* icon, std::function<bool()> work) {
  return Command(name, caption, icon, [this, work] { ChangeIf(work); });
}

QAction* MapEditor::Changing(const char* name, const char* caption, const char* icon, std::function<void()> work) {
  return Command(name, caption, icon, [this, work] { Change(work); });
}

}  // namespace quorvel
