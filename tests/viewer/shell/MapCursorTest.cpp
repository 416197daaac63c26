// The mouse on a 2D map.

#include "tests/viewer/shell/ViewerFixture.h"

namespace quorvel {
namespace {

class Mouse : public Viewer {
 protected:
  void At(QPointF pixel, Qt::MouseButton button = Qt::NoButton) {
    auto& page = Get<QWidget>("screenimage");
    QMouseEvent event(button ? QEvent::MouseButtonPress : QEvent::MouseMove, pixel, page.mapToGlobal(pixel), button,
                      button, {});
    QApplication::sendEvent(&page, &event);
    if (QWidget* menu = QApplication::activePopupWidget()) menu->hide();
  }
  QPointF Cell(int i, int j) const { return QPointF(map.Maplayout._xc[i], map.Maplayout._yc[j]) / ZoomFactor; }

  TVistrelMap& map = *GlobalMap;
};

TEST_F(Mouse, ReadsOutAllLayers) {
  map.Datalayer.Data(2, 0) = -999;
  map.Vectorlayer.Data2(2, 0) = 1.5;
  map.Datalayer.Legend.nameDataUnit = "K";
  map.Vectorlayer.Legend.nameDataUnit = "m/s";
  map.Contourlayer.legend.nameDataUnit = "Pa";
  map.Maplayout.XAxisStyle.Origin = 100;
  At(Cell(2, 0));
  EXPECT_EQ(Text("statusText"),
            "Grid: 2,19: Data:No Data K Special: 0.00000 (?"
            "?"
            "?) Vector: 0.00000,1.50000 m/s Contour: 0.00000 Pa");
  EXPECT_EQ(Text("kooReal") + " " + Text("E_vecv"), "Real: 105.00,39.00 1.50000");
  map.Maplayout.OriginAtTop = true;
  At(Cell(2, 0));
  EXPECT_EQ(Text("kooGrid"), "Grid: 2,0");
  At({1, 1});
  EXPECT_EQ(Text("kooGrid") + Text("E_data") + Text("statusText"), "(not in map)");
}

TEST_F(Mouse, FramesItsCellOnlyWhileItIsThere) {
  const auto picture = [&] { return Get<QWidget>("screenimage").grab().toImage(); };
  const QImage plain = picture();
  Run("sb_markgrid");
  At(Cell(5, 5));
  EXPECT_NE(picture(), plain);
  At({1, 1});
  EXPECT_EQ(picture(), plain);
}

TEST_F(Mouse, EditingStoresOnlyWhatWasChanged) {
  map.Datalayer.Data(3, 4) = -999;
  map.Contourlayer.Data(3, 4) = 1e-7f;
  At(Cell(3, 4), Qt::RightButton);
  EXPECT_EQ(Get<QAction>("mnItem_EditGrid").text(), "Edit map grid 3,15...");
  Run("mnItem_EditGrid");
  Type(Get<QLineEdit>("E_vecU"), "2.5");
  Type(Get<QLineEdit>("e_symbol"), "No Data");
  At(Cell(7, 7));
  window->Redrawmap();
  EXPECT_EQ(Text("statusText"), "You are in editing mode for grid point (3,15)");
  Run("bt_okedit");
  EXPECT_EQ(map.Vectorlayer.Data(3, 4), 2.5);
  EXPECT_EQ(map.Symbollayer.Data(3, 4), map.Symbollayer.legend.NoDataID);
  EXPECT_EQ(map.Datalayer.Data(3, 4), -999);
  EXPECT_EQ(map.Contourlayer.Data(3, 4), 1e-7f);
  EXPECT_TRUE(MapChanged);
}

TEST_F(Mouse, CancelAndAnotherMapEndTheEditing) {
  const std::function<void()> ends[] = {[&] { Run("bt_canceledit"); }, [&] { window->DisplayNewlyLoadedMap(false); }};
  for (const auto& end : ends) {
    At(Cell(9, 19), Qt::RightButton);
    Run("mnItem_EditGrid");
    EXPECT_TRUE(Get<QWidget>("bt_okedit").isVisible());
    Type(Get<QLineEdit>("E_data"), "5");
    end();
    EXPECT_FALSE(Get<QWidget>("bt_okedit").isVisible());
    Run("bt_okedit");
    EXPECT_FALSE(MapChanged);
  }
}

TEST_F(Mouse, SetsMaskPointsAndMarkersAndCutsTheMap) {
  At(Cell(1, 2), Qt::LeftButton);
  EXPECT_FALSE(map.Speciallayer.Mask(1, 2) || MapChanged);
  Run("bt_EditSpecialMarkers");
  At(Cell(1, 2), Qt::LeftButton);
  EXPECT_TRUE(map.Speciallayer.Mask(1, 2) && MapChanged);

  At(Cell(4, 5), Qt::RightButton);
  Run("mnItem_Setupperleftmarker");
  At(Cell(2, 9), Qt::RightButton);
  Run("mnItem_SetlowerRightmarker");
  EXPECT_EQ(map.Maplayout.PlotArea, (TMapRect{2, 5, 4, 9}));
  EXPECT_EQ(Text("E_endex"), "8.00");
  Run("mnItem_ClearMarkers");
  EXPECT_EQ(map.Maplayout.PlotArea, (TMapRect{0, 0, 9, 19}));

  map.Maplayout.PlotArea = {1, 2, 3, 9};
  Run("mnItem_CutMapAnimate");
  EXPECT_EQ(map.Maplayout.PlotArea, (TMapRect{0, 0, 2, 7}));
  EXPECT_TRUE(map.Speciallayer.Mask(0, 0));
}

TEST_F(Mouse, SwitchesThatAreSavedChangeTheMap) {
  map.Datalayer.Data.Fill(MissingValue);  // else the page is black
  map.Speciallayer.Mask(2, 3) = 1;
  window->Redrawmap();
  const QImage plain = MapBitmap;
  for (const char* saved : {"btShowGrids", "bt_MarkSpecials"}) {
    MapChanged = false;
    Run(saved);
    EXPECT_TRUE(MapChanged) << saved;
    EXPECT_NE(MapBitmap, plain) << saved;
    Run(saved);
    EXPECT_EQ(MapBitmap, plain) << saved;
  }
  MapChanged = false;
  map.Maplayout.Showgrids = map.Speciallayer.legend.showMask = true;
  window->UpdateMapGUIElements();
  EXPECT_FALSE(MapChanged) << "a map that has just been opened";
}

TEST_F(Mouse, ExploresOnlyWithALiveConnection) {
  const auto offered = [&] {
    At(Cell(3, 4), Qt::RightButton);
    const auto& explore = Get<QAction>("mnitem_ExploreGrid");
    return std::pair(explore.text().toStdString(), explore.isEnabled());
  };
  EXPECT_EQ(offered(), std::pair(std::string(" Cannot Explore grid (No Live! connection)"), false));
  ExtractConnection.isAlive = true;
  ExtractConnection.UsedExtractOptions = {.ExtractType = etCutYZ, .CutLevel = 40};
  EXPECT_EQ(offered(), std::pair(std::string("Explore grid j=3, k=15 [YZ-Cut at i=40]"), true));
}

}  // namespace
}  // namespace quorvel
