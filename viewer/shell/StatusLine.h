#pragma once

#include <QtWidgets>

#include "viewer/base/MainWindowPort.h"

namespace quorvel {

// The status bar of the main window: the icon of the working mode, and a text.
class StatusLine : public QStatusBar {
 public:
  explicit StatusLine(QWidget* window);

  void SetStatus(const std::string& msg, tworkingmode mode);
  void postStatus(const std::string& msg);
  void showhint(const QString& hint);

  tworkingmode WorkingMode = wmIdle;

 private:
  void SetMode(tworkingmode mode);

  QLabel* icon_ = new QLabel;
  QLabel* text_ = new QLabel;
};

}  // namespace quorvel
