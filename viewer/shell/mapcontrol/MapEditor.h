#pragma once

#include <functional>
#include <vector>

#include "viewer/document/VistrelMap.h"
#include "windows/Form.h"

namespace quorvel {

// The controls of the 2D or of the 3D pages.
struct SettingsForm : Form {
  std::vector<std::function<void()>> BeforeFill;  // shows what is no field of the form: lists, samples
  std::vector<std::function<void()>> AfterStore;  // what follows from the user's changes; doesn't run without any
};

// Keeps the pages of the map control and the map in step. The pages are tables of its two forms.
class MapEditor {
 public:
  explicit MapEditor(TVistrelMap& map);

  void CopySettingstoGUI() { Fill(Settings2D); }
  void Copy3DSettingstoGUI() { Fill(Settings3D); }
  void CopyGUItoSettings() { Store(Settings2D); }
  void CopyGUITo3DSettings() { Store(Settings3D); }
  // Stores what the user has changed, redraws the map and shows its settings as they then are.
  void RefreshAllData();

  // The same with further changes of the map in between. The work tells whether it has made any.
  void ChangeIf(const std::function<bool()>& work);
  void Change(const std::function<void()>& work);
  // Commands that do so.
  QAction* ChangingIf(const char* name, const char* caption, const char* icon, std::function<bool()> work);
  QAction* Changing(const char* name, const char* caption, const char* icon, std::function<void()> work);

  TVistrelMap& Map;
  SettingsForm Settings2D, Settings3D;
  bool ControlsReady = true;  // false while the controls are filled: nothing writes back then

 private:
  void Fill(SettingsForm& form);
  void Store(SettingsForm& form);
};

}  // namespace quorvel
