#pragma once

#include "hub/update/UpdateFlow.h"
#include "windows/Layout.h"

namespace quorvel {

// The hub: a slim ribbon at the upper edge of the screen that starts the other programs.
class TfrmStartBar : public QWidget {
 public:
  explicit TfrmStartBar(ClientOptions options = {});

  // Closes the bar when a setup program has been started, which must replace the suite's files.
  void CheckForUpdate(bool silent);

 private:
  Items ProgramsPage();
  Items DataPage();
  void ribbonCollaps(bool open);
  void ShowWorkspace();
  void closeEvent(QCloseEvent* event) override;

  UpdateFlow updates_;
  QTabWidget* ribbon = nullptr;
  QLabel* l_actWorkspace = ElidedLabel("l_actWorkspace");
};

}  // namespace quorvel
