#pragma once

#include <memory>
#include <vector>

#include "databasemanager/shell/ChildForm.h"
#include "databasemanager/shell/ProjectSelection.h"
#include "databasemanager/shell/SplashScreen.h"

namespace quorvel {

// The database manager's main window: the ribbon, and below it a window for each kind. It owns the data, and has loaded
// them when it is made.
class TMainform : public QMainWindow {
 public:
  explicit TMainform(tQvWorkspace& workspace);
  ~TMainform() override;

  TQvDatabase QvDatabase1;

  void ComeToFront();

 private:
  Items DatabasePage();
  Items SystemPage();
  QAction* DataCommand(const char* name, const char* caption, const char* icon, std::function<void(TQvDatabase&)> work);
  QToolButton* NewWindowButton();
  void RunProjectManager();

  std::vector<TChildForm*> ChildForms() const;
  void OpenWindow(tQvCollectionID kind);
  void InitChildWindows();
  void Tile(Qt::Orientation orientation);
  void Cascade();

  void Refresh();
  void showEvent(QShowEvent* event) override;
  void closeEvent(QCloseEvent* event) override;

  tQvWorkspace& workspace_;
  tManagerSettings settings_ = ReadSettings();
  ProjectSelection projects_;
  TrafficToolbox toolbox_;
  tQvDataUpdateNotifier notifier_;
  TQvSplashScreen* splash_ = new TQvSplashScreen(this);
  QMdiArea* desk_ = new QMdiArea;
  QAction *A_SaveDatabase = nullptr, *A_ToggleDeveloperMode = nullptr;
  QToolButton* developerButton_ = nullptr;
  bool shownBefore_ = false;
};

}  // namespace quorvel
