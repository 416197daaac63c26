#pragma once

#include <gtest/gtest.h>

#include "tests/viewer/base/RecordingMainWindow.h"
#include "tests/viewer/base/ViewerHome.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"
#include "viewer/base/MapBitmap.h"
#include "viewer/shell/mapcontrol/MapControl.h"

namespace quorvel {

// The map control of an empty map of 100 x 50 x 20 cells, each 0.5 m wide.
class MapControl : public testing::Test, protected WorksWindow {
 protected:
  void Open(bool is3D) {
    MapGridsX = 100, MapGridsY = 50, MapGridsZ = 20;
    is3D ? map.SetDefault3Dmap(100, 50, 20, 0.5, 0.5, 1) : map.SetDefault2DMap(100, 50, 0.5, 0.5);
    map.DataPalette.paletteFolder = PalettesDir;
    ZoomFactor = StartZoomFactor;
    if (!control) control.emplace(map);
    Refill();
  }
  void Refill() {
    control->BuildMapTree();
    control->CopySettingstoGUI();
    control->Copy3DSettingstoGUI();
  }

  const QObject& Window() const override { return *control; }
  void Update() { Click("btUpdate"); }

  ViewerHome home;
  RecordingMainWindow window;
  ScriptedUser silentUser;
  TVistrelMap map;
  TMapLayout& layout = map.Maplayout;
  std::optional<TfrmMapControl> control;
};

}  // namespace quorvel
