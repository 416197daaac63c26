#pragma once

#include <gtest/gtest.h>

#include "tests/viewer/base/ViewerHome.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"
#include "viewer/base/MapBitmap.h"
#include "viewer/document/ExtractConnection.h"
#include "viewer/shell/MainForm.h"
#include "viewer/shell/MapCommands.h"

namespace quorvel {

// The running viewer with an empty 2D map of 10 x 20 cells, each 2 m wide.
class Viewer : public testing::Test, protected WorksWindow {
 protected:
  Viewer() {
    StartViewer(home.Path());
    ExtractConnection = {};
    MapGridsX = 10, MapGridsY = 20;
    GlobalMap->SetDefault2DMap(10, 20, 2, 2);
    window.emplace().show();
  }
  ~Viewer() override {
    window.reset();
    GlobalMap.reset();
  }

  const QObject& Window() const override { return *window; }
  void Run(const char* command) { Get<QAction>(command).trigger(); }
  std::string Caption() const { return window->windowTitle().toStdString(); }

  ViewerHome home;
  ScriptedUser silentUser;
  std::optional<TQuor_mainform> window;
};

}  // namespace quorvel
