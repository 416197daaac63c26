#pragma once

#include <QtWidgets>
#include <map>
#include <typeindex>

#include "viewer/base/MainWindowPort.h"
#include "viewer/shell/MapCursor.h"

namespace quorvel {

class Controls3D;
class ExplorerTab;
class LayerCalculatorBar;
class MapView;
class SimulationTab;
class StatusLine;
class TfrmMapControl;
class TfrmMapsAndScenes;

// The main window of the viewer: ribbon, docks, the map and the status line. It connects them and decides nothing;
// the pages of its ribbon lie in ribbon/. It needs StartViewer, and GlobalMap must outlive it.
class TQuor_mainform : public QMainWindow, public MainWindowPort {
 public:
  TQuor_mainform();
  ~TQuor_mainform() override;

  // The one window of that class. It is made when it is first needed, and lives as long as the main window.
  // Its constructor gets these arguments, then its owner.
  template <class Window>
  Window& Tool(auto&... arguments) {
    auto& window = tools_[typeid(Window)];
    if (!window) window = new Window(arguments..., this);
    return static_cast<Window&>(*window);
  }

  // The command, which works with the 2D layers only, and is therefore disabled while the map is a scene.
  QAction* For2DMaps(QAction* command) { return for2DMaps_.emplace_back(command); }

  void OpenCommandLineMap(const std::string& filename);
  void btReorgWindowsClick();
  void ShowDataNavigator();

  void SetStatus(const std::string& msg, tworkingmode mode) override;
  void postStatus(const std::string& msg) override;
  void Redrawmap() override;
  void setzoom(float newzoom) override;
  void DisplayNewlyLoadedMap(bool rebuildScenes) override;
  void DisplayExtractedMap(bool rebuildScenes, const std::string& note) override;
  void UpdateMapGUIElements() override;
  void Update3DViewData() override;
  void BuildMapTree() override;
  void CopySettingstoGUI() override;
  void Copy3DSettingstoGUI() override;
  void CopyGUItoSettings() override;
  void CopyGUITo3DSettings() override;
  void NeueKarte1Click() override;
  void PrintMap(const std::string& mapName) override;
  void ShowWWW(const std::string& address) override;
  void ShowQuickLookup() override;
  void ShowSettings(int page) override;
  std::optional<std::string> ChoosePalette(const std::string& presentFile) override;
  void ExploreGrid(int i, int j, int k, int kind) override;
  bool CutMapToWindow() override;
  void ShowIsoSurfaceHistogram() override;

 private:
  enum RibbonPage { MapPage, ExplorerPage, DataPage, SimulationPage, GraphPage, Page3D };

  void MakeRibbon();
  void MakeDocks();
  void ShowMapsAndScenes();
  void ShowGridPopup(QPoint position);
  void GoEditing();
  void RenewHint();
  bool event(QEvent* event) override;
  bool eventFilter(QObject* watched, QEvent* event) override;
  void closeEvent(QCloseEvent* event) override;

  TVistrelMap& map_ = *GlobalMap;
  MapCursor cursor_{map_};
  std::string commandLineMap_;
  std::string hint_;  // the last one to hidden layers, while it may still be shown
  std::map<std::type_index, QWidget*> tools_;

  StatusLine* status_;
  MapView* view_;
  std::unique_ptr<Controls3D> controls3D_;
  QTabWidget* ribbon = nullptr;
  std::unique_ptr<ExplorerTab> explorerTab_;
  std::unique_ptr<SimulationTab> simulationTab_;
  LayerCalculatorBar* calculator_ = nullptr;
  std::vector<QAction*> for2DMaps_;
  TfrmMapControl* mapControl_ = nullptr;
  TfrmMapsAndScenes* scenes_ = nullptr;
  QDockWidget *dockLeft = nullptr, *dockRight = nullptr, *dockScenes = nullptr;
  QMenu* pop_MapRightMouse = nullptr;
};

}  // namespace quorvel
