#pragma once

#include <gmock/gmock.h>

#include <optional>

#include "tests/viewer/base/RecordingMainWindow.h"
#include "tests/viewer/base/ViewerHome.h"
#include "tests/viewer/document/support/FreshMap.h"
#include "tests/viewer/results/support/ResultPair.h"
#include "tests/windows/support/ScriptedUser.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/navigator/DataNavigator.h"

namespace quorvel {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A viewer without windows: an empty map, no link, a navigator, and a user who is asked nothing.
class ViewerTest : public testing::Test {
 protected:
  ViewerTest() { FreshMap(1, 1); }
  ~ViewerTest() override { GlobalMap.reset(); }

  bool Load(const std::string& header, FileSetID set = SetA) {
    navigator.ShowPage(set == SetA ? PageFilesA : PageFilesB);
    return navigator.LoadResultFiles(header);
  }

  void Cut(CutPlane plane, int level, bool compare = false) {
    navigator.cutPlane = plane;
    navigator.cutLevel = level;
    navigator.Create2D(compare);
  }

  // A grid as the map shows it: rows from the top.
  using Rows = std::vector<std::vector<float>>;
  static Rows Shown(const Field2<float>& grid = GlobalMap->Datalayer.Data) {
    Rows rows(GlobalMap->Maplayout.y_grids);
    for (int j = 0; j < std::ssize(rows); ++j)
      for (int i = 0; i < GlobalMap->Maplayout.x_grids; ++i) rows[j].push_back(grid(i, j));
    return rows;
  }

  ViewerHome home;
  RecordingMainWindow mainWindow;
  ScriptedUser user;
  DataNavigator navigator;
};

}  // namespace quorvel
