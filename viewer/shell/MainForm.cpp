// The main window's frame: how it is put together, its docks and menu, and its end.

#include "viewer/shell/MainForm.h"

#include "viewer/base/MapBitmap.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/base/ViewerSettings.h"
#include "viewer/results/navigator/Dataassistent.h"
#include "viewer/scene3d/windows/Controls3D.h"
#include "viewer/shell/MapCommands.h"
#include "viewer/shell/MapView.h"
#include "viewer/shell/StatusLine.h"
#include "viewer/shell/animation/MapsAndScenesWindow.h"
#include "viewer/shell/dialogs/AboutBox.h"
#include "viewer/shell/mapcontrol/MapControl.h"
#include "viewer/shell/ribbon/CommandTabs.h"
#include "viewer/shell/ribbon/ExplorerTab.h"
#include "viewer/shell/ribbon/SimulationTab.h"
#include "viewer/shell/tools/CutToWindow.h"
#include "viewer/shell/tools/LayerCalculatorBar.h"
#include "windows/DesktopUser.h"

namespace quorvel {

TQuor_mainform::TQuor_mainform()
    : status_(new StatusLine(this)), view_(new MapView(cursor_)), controls3D_(new Controls3D(this, view_->Page())) {
  setObjectName("TQuor_mainform");
  setContextMenuPolicy(Qt::NoContextMenu);
  setStatusBar(status_);
  DesktopUser::ShowStatusIn(status_);
  setCentralWidget(view_);
  MakeRibbon();
  MakeDocks();
  view_->OnCursorChange = [this] { explorerTab_->ShowReadOut(); };
  view_->OnMenu = [this](QPoint position) { ShowGridPopup(position); };
  controls3D_->OpenGLPanel->OnPick = [this](const PickReadOut& pick) { explorerTab_->ShowPick(pick); };
  controls3D_->OpenGLPanel->OnKeyStep = [this](const std::string& place, const std::string& angles) {
    explorerTab_->ShowPick({place, angles});
  };
  resize(screen()->availableSize().boundedTo({1820, 1020}));

  MapShown = true;
  setzoom(ZoomFactor);
  CopySettingstoGUI();  // drawing has fitted the legend
  UpdateMapGUIElements();
  postStatus("Welcome to VISTREL. Open the results of a simulation in the DataNavigator, or a map in the MapManager.");
}

// The windows go while what they call is still there.
TQuor_mainform::~TQuor_mainform() {
  MapShown = false;
  for (const auto& [type, window] : tools_) delete window;
  delete dockScenes;
  delete dockRight;
  delete dockLeft;
  delete ribbon;
  controls3D_.reset();
  delete view_;
  MapBitmap = {};
}

void TQuor_mainform::MakeRibbon() {
  explorerTab_ = std::make_unique<ExplorerTab>(*this, cursor_, *view_);
  simulationTab_ = std::make_unique<SimulationTab>([this] { ShowDataNavigator(); });
  calculator_ = new LayerCalculatorBar;
  ribbon = Named("ribbon", Ribbon({{"Map", MapTab(*this)},
                                   {"Map Explorer", explorerTab_->Groups},
                                   {"Data", DataTab(*this, calculator_)},
                                   {"Simulation Data", simulationTab_->Groups},
                                   {"Graph!", GraphTab(*this)},
                                   {"3D", controls3D_->RibbonPage([this] { ShowMapsAndScenes(); })}}));
  ribbon->setTabEnabled(Page3D, false);
  setMenuWidget(ribbon);
}

void TQuor_mainform::MakeDocks() {
  mapControl_ = new TfrmMapControl(map_);
  dockLeft = Dock(this, Qt::LeftDockWidgetArea, "dockLeft", "MapControl", mapControl_);
  dockLeft->setFeatures(QDockWidget::DockWidgetMovable | QDockWidget::DockWidgetFloatable);
  dockLeft->installEventFilter(this);
  dockRight = Dock(this, Qt::RightDockWidgetArea, "dockRight", "DataNavigator", new QWidget);
  dockRight->hide();
  scenes_ = new TfrmMapsAndScenes;
  dockScenes = Dock(this, Qt::RightDockWidgetArea, "dockScenes", "Maps and Scenes", scenes_);
  tabifyDockWidget(dockRight, dockScenes);
  dockScenes->hide();
  for (QDockWidget* dock : {dockLeft, dockRight, dockScenes})
    dock->setAllowedAreas(Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea);

  // While the navigator is put away, a tab at the right edge brings it back.
  auto* tab = Named("tabrightDock", new QTabBar);
  tab->setShape(QTabBar::RoundedEast);
  tab->setDrawBase(false);
  tab->addTab("DataNavigator");
  tab->setStatusTip("Opens the results of a simulation and extracts maps from them");
  connect(tab, &QTabBar::tabBarClicked, [this] { ShowDataNavigator(); });
  auto* edge = new QToolBar;
  edge->setMovable(false);
  edge->addWidget(tab);
  addToolBar(Qt::RightToolBarArea, edge);
  connect(dockRight->toggleViewAction(), &QAction::toggled, edge, &QWidget::setHidden);
}

void TQuor_mainform::ShowDataNavigator() {
  if (!dynamic_cast<TDataassistent*>(dockRight->widget())) {
    delete dockRight->widget();
    dockRight->setWidget(new TDataassistent);
    resizeDocks({dockRight}, {dockRight->widget()->sizeHint().width()}, Qt::Horizontal);
  }
  dockRight->show();
  dockRight->raise();
}

void TQuor_mainform::ShowMapsAndScenes() {
  dockScenes->show();
  dockScenes->raise();
}

void TQuor_mainform::btReorgWindowsClick() {
  for (QDockWidget* dock : {dockLeft, dockRight, dockScenes}) {
    dock->setFloating(false);
    addDockWidget(dock == dockLeft ? Qt::LeftDockWidgetArea : Qt::RightDockWidgetArea, dock);
  }
  tabifyDockWidget(dockRight, dockScenes);
  dockRight->hide();
  dockLeft->show();
  BuildMapTree();
}

void TQuor_mainform::ShowGridPopup(QPoint position) {
  auto* explore =
      Command("mnitem_ExploreGrid", cursor_.ExploreCaption().c_str(), "graph-up", [this] { cursor_.ExploreGrid(); });
  explore->setEnabled(ExtractConnection.isAlive);
  auto* edit = Command("mnItem_EditGrid", cursor_.EditCaption().c_str(), "pencil", [this] { GoEditing(); });
  edit->setEnabled(!cursor_.EditingGrid);
  const auto cut = [this](auto way) {
    cursor_.Gonoediting();  // the cells get other numbers
    way();
    CopySettingstoGUI();
    Redrawmap();
  };
  delete pop_MapRightMouse;
  pop_MapRightMouse =
      Menu(this, {explore, nullptr, edit, nullptr,
                  Command("mnItem_Setupperleftmarker", "Set upper left marker here", nullptr,
                          [this] { cursor_.SetUpperLeftMarker(); }),
                  Command("mnItem_SetlowerRightmarker", "Set lower right marker here", nullptr,
                          [this] { cursor_.SetLowerRightMarker(); }),
                  Command("mnItem_ClearMarkers", "Clear markers", nullptr, [this] { cursor_.ClearMarkers(); }),
                  Command("mnitem_cutMap", "Cut map to window...", "crop", [=] { cut(TdlgCut2window::execute); }),
                  Command("mnItem_CutMapAnimate", "Cut map to window (Animate)...", nullptr,
                          [=] { cut(TdlgCut2window::DoCutMapAnimation); }),
                  nullptr, Command("mnItem_about", "About VISTREL...", "info-circle", TAboutBox::ShowBox)});
  Named("pop_MapRightMouse", pop_MapRightMouse)->popup(position);
}

void TQuor_mainform::GoEditing() {
  cursor_.GoEditing();
  explorerTab_->ShowReadOut();
  ribbon->setCurrentIndex(ExplorerPage);
  explorerTab_->FocusDataValue();
}

bool TQuor_mainform::event(QEvent* event) {
  if (event->type() == QEvent::ScreenChangeInternal && MapBitmap.devicePixelRatio() != devicePixelRatioF())
    Attempt([this] { Redrawmap(); });
  if (event->type() != QEvent::StatusTip) return QMainWindow::event(event);
  status_->showhint(static_cast<QStatusTipEvent*>(event)->tip());
  return true;
}

// While the map control floats, the desktop could close it. It goes only with the main window.
bool TQuor_mainform::eventFilter(QObject* watched, QEvent* event) {
  if (watched != dockLeft || event->type() != QEvent::Close || !isVisible()) return false;
  event->ignore();
  return true;
}

void TQuor_mainform::closeEvent(QCloseEvent* event) {
  event->ignore();
  if (SaveQuery() == Cancelled) return;
  for (const auto& [type, window] : tools_)
    if (window->isVisible() && !window->close()) return;  // it holds unsaved work of its own
  for (QTimer* timer : findChildren<QTimer*>()) timer->stop();
  KeepSettings(SaveGlobalSettings);
  event->accept();
}

}  // namespace quorvel
