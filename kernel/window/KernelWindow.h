#pragma once

#include "kernel/window/LogBox.h"
#include "kernel/window/Session.h"
#include "windows/Layout.h"

namespace quorvel {

// The kernel's window: picks a project and a simulation, checks or runs it, and shows how it goes.
class Tgui : public QWidget {
 public:
  Tgui();
  void Begin(const std::vector<std::string>& arguments) { session_.Begin(arguments); }

 private:
  QWidget* Head();
  QWidget* Commands();
  void Show(const tRunReport& report);
  void ShowProjects();
  void Refresh();
  void closeEvent(QCloseEvent* event) override;

  QLabel *header = ElidedLabel("header"), *header2 = ElidedLabel("header2"), *header3 = ElidedLabel("header3");
  QLabel* lbl_esti = Label("lbl_esti", "(available after first simulation hour)");
  QProgressBar* smoothPg_esti = Named("smoothPg_esti", new QProgressBar);
  LogBox* tasks = Named("tasks", new LogBox);
  QComboBox* cb_Project = Named("cb_Project", new QComboBox);
  QAction *btLoadSim, *btCheck, *btRun;
  KernelSession session_;
};

}  // namespace quorvel
