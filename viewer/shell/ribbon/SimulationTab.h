#pragma once

#include "windows/Layout.h"

namespace quorvel {

// The ribbon's page "Simulation Data": the result files that the map's data have come from.
class SimulationTab {
 public:
  explicit SimulationTab(std::function<void()> showNavigator);

  void UpdateLiveConnectionButton();

  Items Groups;

 private:
  QAction *connection_;
  QLabel *fileA_ = Label("l_LiveFileA", "FileA:"), *fileB_ = Label("l_LiveFileB", "FileB:");
  QLabel *helper1_ = Label("l_HelperLayer1"), *helper2_ = Label("l_HelperLayer2");
};

}  // namespace quorvel
