#pragma once

#include <optional>
#include <string>
#include <utility>

namespace quorvel {

// What the viewer is doing; the status bar shows an icon for each.
enum tworkingmode { wmIdle, wmShowHint, wmShowGridData, wmEditGrid, wmToggleMask, wmBusyGeneral, wmActionConfirmed };

// All that the floors below the main window may want of it and of the map control that it holds:
//   MainWindow().SetStatus("Reading...", wmBusyGeneral);
// The port made last is the one that MainWindow() returns. Without any, nothing happens.
class MainWindowPort {
 public:
  MainWindowPort() : outer_(std::exchange(current_, this)) {}
  MainWindowPort(const MainWindowPort&) = delete;
  virtual ~MainWindowPort() { current_ = outer_; }
  friend MainWindowPort& MainWindow();

  // Shown at once, also in the middle of long work. wmBusyGeneral brings the busy cursor; wmIdle, wmShowHint and
  // wmActionConfirmed take it away.
  virtual void SetStatus(const std::string& /*msg*/, tworkingmode) {}
  virtual void postStatus(const std::string& /*msg*/) {}  // the mode stays

  // The map's picture.
  virtual void Redrawmap() {}
  virtual void setzoom(float /*newzoom*/) {}  // page units for each pixel, above 0
  // After a load or an extraction: ends grid editing, shows the map in 2D or 3D and renews caption, ribbon and map
  // control.
  virtual void DisplayNewlyLoadedMap(bool /*rebuildScenes*/) {}
  // The same, with the special-layer definitions of the simulation if it has any. The note ends in the status line.
  virtual void DisplayExtractedMap(bool rebuildScenes, const std::string& note) {
    DisplayNewlyLoadedMap(rebuildScenes);
    if (!note.empty()) SetStatus(note, wmShowHint);
  }
  virtual void UpdateMapGUIElements() {}  // the ribbon alone
  virtual void Update3DViewData() {}      // the camera has moved

  // The map control.
  virtual void BuildMapTree() {}
  virtual void CopySettingstoGUI() {}
  virtual void Copy3DSettingstoGUI() {}
  virtual void CopyGUItoSettings() {}
  virtual void CopyGUITo3DSettings() {}

  // Commands that other windows offer, too.
  virtual void NeueKarte1Click() {}                                           // "New Map..."
  virtual void PrintMap(const std::string& /*mapName*/) {}                    // the print dialog, for the map in memory
  virtual void ShowWWW(const std::string& /*address*/) {}                     // the help window
  virtual void ShowQuickLookup() {}                                           // text macros and script commands
  virtual void ShowSettings(int /*page*/) {}                                  // the settings dialog
  virtual void ExploreGrid(int /*i*/, int /*j*/, int /*k*/, int /*kind*/) {}  // the map explorer
  // The palette picker, at the mouse: the file that the user has chosen.
  virtual std::optional<std::string> ChoosePalette(const std::string& /*presentFile*/) { return {}; }
  virtual bool CutMapToWindow() { return false; }  // asks first; true when it has been cut
  virtual void ShowIsoSurfaceHistogram() {}

 private:
  static inline MainWindowPort* current_ = nullptr;
  MainWindowPort* outer_;
};

MainWindowPort& MainWindow();

}  // namespace quorvel
