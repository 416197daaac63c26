#include "databasemanager/shell/MainForm.h"

#include <algorithm>

#include "common/workspace/Installation.h"
#include "databasemanager/shell/AboutBox.h"
#include "databasemanager/shell/FileCommands.h"
#include "databasemanager/shell/ProjectsBox.h"
#include "databasemanager/shell/SettingsDialog.h"
#include "databasemanager/views/Resources.h"
#include "windows/Theme.h"
#include "windows/WebPages.h"
#include "windows/workspace/WorkspaceManagerDialog.h"

namespace quorvel {

namespace {

constexpr tQvCollectionID OpenedAtStart[] = {qvProfiles, qvSoils,   qvMaterials,   qvWalls,
                                             qvPlants,   qvSources, qvSingleWalls, qvGreenings};

constexpr QSize SmallestInCascade(720, 360);

struct WindowCommand {
  const char* name;
  tQvCollectionID kind;
  bool inMenu = true;
};
constexpr WindowCommand WindowCommands[] = {{"A_WindowNewGreenings", qvGreenings, false},
                                            {"A_WindowNewMaterials", qvMaterials},
                                            {"A_WindowNewPlants", qvPlants},
                                            {"A_WindowNewProfiles", qvProfiles},
                                            {"A_WindowNewSingleWalls", qvSingleWalls},
                                            {"A_WindowNewSoils", qvSoils},
                                            {"A_WindowNewSources", qvSources, false},
                                            {"A_WindowNewWalls", qvWalls}};

const char* IconOf(tQvCollectionID kind) { return DatabaseObjectImage(QvCollectionImageIndex(kind)); }

QAction* OnButtonAs(const char* caption, QAction* command) {
  command->setIconText(caption);
  return command;
}

}  // namespace

// Windows that hear of a change after this one may give an item its first colour, which is a change, too.
TMainform::TMainform(tQvWorkspace& workspace)
    : QvDatabase1(workspace),
      workspace_(workspace),
      projects_(QvDatabase1, workspace),
      notifier_(QvDatabase1, [this] { QTimer::singleShot(0, this, [this] { Refresh(); }); }) {
  Named("TMainform", this)->setWindowTitle(("Quorvel Armarium " + GetVersionText()).c_str());
  QAction* help = Command("MainToolPageHelp", "Help", "question-circle", [] { OpenHelpPage("help/armarium"); });
  setMenuWidget(Named("MainToolPage", Ribbon({{"Database", DatabasePage()}, {"System", SystemPage()}}, help)));
  menuWidget()->setFocusPolicy(Qt::ClickFocus);  // a click on a command first completes a caption that is being typed
  desk_->setBackground(palette().dark());
  desk_->setHorizontalScrollBarPolicy(Qt::ScrollBarAsNeeded);
  desk_->setVerticalScrollBarPolicy(Qt::ScrollBarAsNeeded);
  setCentralWidget(desk_);
  statusBar()->setSizeGripEnabled(false);
  resize(QSize(1400, 850).boundedTo(screen()->availableSize() * 0.95));  // with room for its frame

  QvDatabase1.ShowSplashScreen = [this](bool shown) { splash_->setVisible(shown); };
  QvDatabase1.SplashScreenProgressProc = std::bind_front(&TQvSplashScreen::ShowProgress, splash_);
  QvDatabase1.SetDeveloperMode(false);
  Attempt([this] { QvDatabase1.LoadSystemData(); });
  projects_.SelectLastActive();  // a project brings its custom data
  if (!QvDatabase1.CurrentProject()) Attempt([this] { QvDatabase1.LoadCustomData(); });
  Refresh();
}

// The windows must go before the data that they listen to.
TMainform::~TMainform() { delete desk_; }

void TMainform::ComeToFront() {
  setWindowState(windowState() & ~Qt::WindowMinimized);
  raise();
  activateWindow();
}

// --- The ribbon ------------------------------------------------------------------------------------------------------

// A save tells no view, but the windows show whether there are changes; also when only a part of it has succeeded.
QAction* TMainform::DataCommand(const char* name, const char* caption, const char* icon,
                                std::function<void(TQvDatabase&)> work) {
  return Command(name, caption, icon, [this, work] {
    Attempt([&] { work(QvDatabase1); });
    QvDatabase1.NotifyClients();
  });
}

Items TMainform::DatabasePage() {
  QAction* reload = DataCommand("A_ReloadDatabase", "Reload Database", "arrow-counterclockwise", ReloadDatabase);
  A_SaveDatabase = DataCommand("A_SaveDatabase", "Save Database", "save", [](TQvDatabase& data) { data.SaveData(); });
  QAction* package = DataCommand("A_SaveAsPackage", "Save as Package...", DatabaseObjectImage(PackageImage),
                                 [](TQvDatabase& data) { SaveAsPackage(data, AllKinds(), "Save as Package..."); });
  QAction* manage = Command("A_RunProjectManager", "Manage Workspace...", "briefcase", [this] { RunProjectManager(); });
  QAction* saveClipboard =
      DataCommand("A_SaveClipboardData", "Save Clipboard Data as...", "clipboard-check", SaveClipboardData);
  QAction* openClipboard =
      DataCommand("A_OpenClipboard", "Import data to Clipboard...", "clipboard-plus", OpenClipboard);
  QAction* closeClipboard = DataCommand("A_CloseClipboard", "Close Clipboards", "clipboard-x", CloseClipboard);
  QAction* saveUser = DataCommand("A_SaveUserDB", "Save User DB as...", "database-up", SaveUserDB);
  QAction* importUser = DataCommand("A_ImportUserDB", "Import data to User DB...", "database-down", ImportUserDB);
  return {ToolGroup("Reload/ Save", {LargeButton(reload), LargeButton(A_SaveDatabase),
                                     LargeButton(OnButtonAs("Save as DB Package...", package))}),
          ToolGroup("Project/ Workspace", {Stack({"Selected Project:", new TQvProjectsBox(projects_)}),
                                           LargeButton(OnButtonAs("Manage Workspaces...", manage))}),
          ToolGroup("Clipboard Data",
                    {LargeButton(openClipboard), Column({Button(saveClipboard), Button(closeClipboard)})}),
          ToolGroup("UserDB", {Column({Button(saveUser), Button(importUser)})})};
}

Items TMainform::SystemPage() {
  QAction* rows =
      Command("WindowTileHorizontal1", "Tile Horizontally", "view-stacked", [this] { Tile(Qt::Horizontal); });
  QAction* columns = Command("WindowTileVertical1", "Tile Vertically", "layout-split", [this] { Tile(Qt::Vertical); });
  QAction* cascade = Command("WindowCascade1", "Cascade", "window-stack", [this] { Cascade(); });
  A_ToggleDeveloperMode =
      Switch("A_ToggleDeveloperMode", "Developer Mode", "tools", [this](bool on) { QvDatabase1.SetDeveloperMode(on); });
  A_ToggleDeveloperMode->setEnabled(false);  // users change the system's items through copies of their own
  developerButton_ = LargeButton(A_ToggleDeveloperMode);
  QAction* settings = Command("A_Settings", "Settings...", "sliders", [this] {
    if (TSettingsDialog::Execute(settings_)) InitChildWindows();
  });
  QAction* about = Command("A_ShowAboutBox", "About...", "info-circle", TAboutBox::Execute);
  QAction* exit = Command("A_Close", "Exit", "box-arrow-right", [this] { close(); });
  return {ToolGroup("Windows", {NewWindowButton(), LargeButton(cascade), Column({Button(rows), Button(columns)}),
                                developerButton_}),
          ToolGroup("Program", {LargeButton(settings), Column({Button(about), Button(exit)})})};
}

QToolButton* TMainform::NewWindowButton() {
  std::vector<QAction*> commands;
  for (const WindowCommand& window : WindowCommands) {
    const std::string caption(QvCollectionName(window.kind));
    commands.push_back(
        Command(window.name, caption.c_str(), IconOf(window.kind), [this, window] { OpenWindow(window.kind); }));
    commands.back()->setVisible(window.inMenu);
  }
  QToolButton* button = WithMenu(LargeButton(Command("btNewWindow", "New", "window-plus", [] {})), commands);
  button->menu()->setObjectName("popupNewWindow");
  return button;
}

void TMainform::RunProjectManager() {
  TQvWorkspaceMgrForm::Execute(this, QvDatabase1.CurrentProject().get(), workspace_);
  projects_.FollowProjectDatabase();
}

// --- The windows of the kinds ----------------------------------------------------------------------------------------

std::vector<TChildForm*> TMainform::ChildForms() const {
  std::vector<TChildForm*> forms;
  for (const QMdiSubWindow* window : desk_->subWindowList())
    if (window->widget()) forms.push_back(static_cast<TChildForm*>(window->widget()));
  return forms;
}

void TMainform::OpenWindow(tQvCollectionID kind) {
  QMdiSubWindow* window = desk_->addSubWindow(new TChildForm(QvDatabase1, kind, settings_, toolbox_));
  window->setWindowTitle(std::string(QvCollectionName(kind)).c_str());
  window->setWindowIcon(Icon(IconOf(kind)));
  window->show();
  Refresh();
}

void TMainform::InitChildWindows() {
  for (TChildForm* form : ChildForms()) form->ApplySettings(settings_);
  for (const tQvCollectionID kind : OpenedAtStart) {
    const bool* wanted = settings_.OpenSetting(kind);
    if ((!wanted || *wanted) && std::ranges::count(ChildForms(), kind, &TChildForm::Kind) == 0) OpenWindow(kind);
  }
}

// Up to three windows lie above or beside each other; more fill a grid.
void TMainform::Tile(Qt::Orientation orientation) {
  const QList<QMdiSubWindow*> windows = desk_->subWindowList();
  if (windows.empty()) return;
  constexpr int mostInLine = 3;
  const int count = windows.size(), lines = (count + mostInLine - 1) / mostInLine;
  const int columns = orientation == Qt::Horizontal ? lines : std::min(count, mostInLine);
  const int rows = (count + columns - 1) / columns;
  const QSize room = desk_->maximumViewportSize(), cell(room.width() / columns, room.height() / rows);
  for (int n = 0; QMdiSubWindow * window : windows) {
    window->showNormal();
    window->setGeometry({QPoint(n % columns * cell.width(), n / columns * cell.height()), cell});
    ++n;
  }
}

// Each window shows its title above the next. On a small desk they shrink, so that the last one ends at its edge.
void TMainform::Cascade() {
  const QList<QMdiSubWindow*> windows = desk_->subWindowList(QMdiArea::StackingOrder);
  if (windows.empty()) return;
  const QSize step(64, style()->pixelMetric(QStyle::PM_TitleBarHeight, nullptr, windows[0]));
  const QSize room = desk_->maximumViewportSize() - step * (windows.size() - 1);
  QPoint corner;
  for (QMdiSubWindow* window : windows) {
    window->showNormal();
    window->setGeometry({corner, window->sizeHint().boundedTo(room.expandedTo(SmallestInCascade))});
    corner += QPoint(step.width(), step.height());
  }
}

// --- State and life --------------------------------------------------------------------------------------------------

void TMainform::Refresh() {
  A_SaveDatabase->setEnabled(QvDatabase1.Changed());
  A_ToggleDeveloperMode->setChecked(DeveloperMode);
  developerButton_->setVisible(settings_.DeveloperModeAvailable);
}

void TMainform::showEvent(QShowEvent* event) {
  QMainWindow::showEvent(event);
  if (std::exchange(shownBefore_, true)) return;
  InitChildWindows();
  Cascade();
}

void TMainform::closeEvent(QCloseEvent* event) {
  menuWidget()->setFocus();  // a caption that is being typed is a change, too
  QApplication::sendPostedEvents(nullptr, QEvent::MetaCall);
  event->setAccepted(MayClose(QvDatabase1));
  if (event->isAccepted())
    KeepSettings([this] { WriteSettings(settings_); });
  else
    QvDatabase1.NotifyClients();  // a part may have been saved
}

}  // namespace quorvel
