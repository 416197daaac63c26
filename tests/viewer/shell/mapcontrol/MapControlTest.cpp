// The frame of the map control, and what its pages do beyond editing a setting.

#include <QTest>
#include <set>

#include "tests/viewer/shell/mapcontrol/MapControlFixture.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {
namespace {

QTreeWidgetItem* Node(QTreeWidget& tree, const char* caption) {
  return tree.findItems(caption, Qt::MatchRecursive).value(0);
}

TEST_F(MapControl, EveryNodeButOneOpensAPageOfItsOwn) {
  std::set<QWidget*> reached;
  for (const bool is3D : {false, true}) {
    Open(is3D);
    auto& tree = Get<QTreeWidget>("tv_map");
    auto& pages = Get<QStackedWidget>("pc_mapControl");
    EXPECT_EQ(pages.currentWidget()->objectName(), "ts_welcome");
    EXPECT_EQ(Node(tree, "Axis") == nullptr, is3D);
    std::set<QWidget*> opened;
    for (QTreeWidgetItemIterator node(&tree); *node; ++node) {
      tree.setCurrentItem(*node);
      EXPECT_EQ(opened.insert(pages.currentWidget()).second, (*node)->text(0) != "Vector3D Settings")
          << qPrintable((*node)->text(0));
    }
    reached.merge(opened);
  }
  EXPECT_EQ(std::ssize(reached), Get<QStackedWidget>("pc_mapControl").count());
}

TEST_F(MapControl, EveryMarkSwitchesItsLayer) {
  const std::vector<std::pair<const char*, bool&>> marks[] = {
      {{"Graphic overlay", map.WMFlayer.Visible},
       {"Datalayer Settings", map.Datalayer.Visible},
       {"Datalayer Legend", map.Datalayer.Legend.Visible},
       {"Speciallayer Settings", map.Speciallayer.Visible},
       {"Speciallayer Legend", map.Speciallayer.legend.Visible},
       {"Vector Settings", map.Vectorlayer.Visible},
       {"Particle/Trajectory Settings", map.Particlelayer.ShowTrajectory},
       {"Contourlayer Settings", map.Contourlayer.Visible},
       {"Symbollayer Settings", map.Symbollayer.Visible},
       {"Symbollayer Legend", map.Symbollayer.legend.Visible}},
      {{"Image Overlay", map.Texture3D.Visible},
       {"Datalayer3D Settings", map.Datalayer3D.Visible},
       {"Datalayer3D Legend", map.Datalayer3D.Legend.Visible},
       {"Speciallayer3D Settings", map.Speciallayer.Visible},
       {"Speciallayer3D Legend", map.Speciallayer.legend.Visible},
       {"TubularBells3D Settings", map.TubeLayer3D.Visible},
       {"IsoSurface3D Settings", map.IsoSurfaceLayer3D.Visible},
       {"Facadelayer3D Settings", map.FacadeLayer3D.Visible},
       {"Facadelayer3D Legend", map.FacadeLayer3D.Legend.Visible}}};
  for (const bool is3D : {false, true}) {
    Open(is3D);
    control->show();
    auto& tree = Get<QTreeWidget>("tv_map");
    for (const auto& [caption, visible] : marks[is3D]) {
      SCOPED_TRACE(caption);
      QTreeWidgetItem* node = Node(tree, caption);
      const bool before = visible;
      tree.scrollToItem(node);
      emit tree.customContextMenuRequested(tree.visualItemRect(node).center());
      EXPECT_NE(visible, before);
      EXPECT_EQ(node->checkState(0) == Qt::Checked, visible);
      node->setCheckState(0, before ? Qt::Checked : Qt::Unchecked);  // as a click on the mark does
      EXPECT_EQ(visible, before);
    }
  }
  EXPECT_EQ(window.Count("Redrawmap"), 2 * 19);
}

TEST_F(MapControl, TheZoomFactorNeverReachesZero) {
  Open(false);
  auto& slider = Get<QSlider>("tb_zoom");
  EXPECT_EQ(slider.value(), 10);
  Click("bt_Zoomout");
  slider.setValue(19);
  Click("bt_Zoomin");
  EXPECT_EQ(window.Calls, (std::vector<std::string>{"setzoom 2.75", "setzoom 0.25", "setzoom 0.25"}));
}

TEST_F(MapControl, ARefusedTextOrAFailedFillingLeavesItAlive) {
  Open(false);
  Enter("E_nrfarben", "many");
  Update();
  EXPECT_EQ(silentUser.Seen.size(), 1u);
  EXPECT_EQ(window.Count("Redrawmap"), 0);

  control->Settings2D.BeforeFill.push_back([] { throw std::runtime_error("broken"); });
  EXPECT_THROW(control->CopySettingstoGUI(), std::runtime_error);
  control->Settings2D.BeforeFill.pop_back();
  Enter("E_nrfarben", "5");
  QTest::keyClick(&Get<QLineEdit>("E_nrfarben"), Qt::Key_Return);
  EXPECT_EQ(map.Datalayer.Legend.numbercolors, 5);
}

TEST_F(MapControl, TheDescriptionKeepsAHundredLinesAndSurvivesAnEmptyMemo) {
  Open(false);
  auto& memo = Get<QPlainTextEdit>("mn_mapDescription");
  EXPECT_EQ(memo.toPlainText(), "<No description given>");
  memo.setPlainText(QString("line\n").repeated(120));
  Update();
  EXPECT_EQ(silentUser.Seen.size(), 1u);
  memo.clear();
  Update();
  EXPECT_EQ(map.MapDescriptionLines, 100);
}

TEST_F(MapControl, WindowCornersStayInTheGridAndInOrder) {
  Open(false);
  EXPECT_EQ(Text("E_endex") + " " + Text("E_starty"), "49.50 24.50");
  Enter("E_startx", "48.5");
  Click("btUseGridCoord");  // what was typed in metres is read in metres
  EXPECT_EQ(Text("E_startx") + " " + Text("E_endex") + " " + Text("l_referenceWindow"), "97 99 Reference: Grids");

  Enter("E_startx", "500");
  Enter("E_endex", "-3");
  Enter("E_starty", "10");
  Enter("E_endey", "20");
  Update();
  EXPECT_EQ(layout.PlotArea, (TMapRect{0, 29, 99, 39}));
  Click("btResetWindow");
  EXPECT_EQ(layout.PlotArea, (TMapRect{0, 0, 99, 49}));

  Click("btUseAbsCoord");
  layout.yspacing[49] = 0.1f;  // the lowest row
  layout.yspacing[0] = 3;
  layout.yspacing[1] = 2;
  Refill();
  EXPECT_EQ(Text("E_starty") + " " + Text("E_endey"), "25.60 0.00");
  Enter("E_starty", "24.5");
  Enter("E_endey", "0.3");
  Update();
  EXPECT_EQ(layout.PlotArea, (TMapRect{0, 1, 99, 48}));
  EXPECT_EQ(Text("E_starty") + " " + Text("E_endey"), "23.60 0.10");
}

TEST_F(MapControl, TheOverlayKeepsItsFullPath) {
  Open(false);
  CreateFolder(home / "plans");
  for (const char* name : {"plans/site.EMF", "plans/other.EMF", "beside.EMF"}) map.maptoWMF(home / name);
  MapFileName = home / "map.VSMX";
  TWMFlayer& overlay = map.WMFlayer;

  Enter("e_metaname", (home / "plans/site.EMF").c_str());
  Update();
  Update();
  EXPECT_EQ(Text("e_metaname"), "site.EMF");
  EXPECT_EQ(overlay.WMFName, home / "plans/site.EMF");
  EXPECT_TRUE(overlay.WMFpresent && overlay.Visible);
  EXPECT_EQ(Text("labelxymap"), "100 x 50 Points (1:2.00)");
  EXPECT_TRUE(Text("labelxy").starts_with("Orginal: "));
  for (const auto& [typed, found] :
       {std::pair("other.emf", "plans/other.EMF"), {"beside.EMF", "beside.EMF"}, {"lost.EMF", "beside.EMF"}}) {
    Enter("e_metaname", typed);
    EXPECT_EQ(overlay.WMFName, home / found);
  }
  Click("bt_delmetalink");
  EXPECT_FALSE(overlay.WMFpresent || overlay.Visible);
  EXPECT_EQ(Text("labelxy"), "<No Grafic File>");
}

TEST_F(MapControl, AnAerialPhotographCanBeTheOverlay) {
  Open(false);
  QImage photograph(800, 600, QImage::Format_RGB32), page(580, 420, QImage::Format_RGB32);
  photograph.fill(Qt::blue);
  ASSERT_TRUE(photograph.save((home / "site.png").c_str()));
  Enter("e_metaname", (home / "site.png").c_str());
  for (const char* border : {"e_wmflinks", "e_wmfrechts"}) Get<QSpinBox>(border).setValue(100);
  EXPECT_EQ(Text("labelxykorr"), "Corrected: 1000 x 600 Pixel   (1:1.67)");
  map.PlotOn(page);
  EXPECT_EQ(page.pixelColor(QPoint(layout._xc[50], layout._yc[25]) / 5), Qt::blue);

  const ScriptedUser user;
  Enter("e_metaname", home.Write("torn.png", home.Read("site.png").substr(0, 40)).c_str());
  EXPECT_EQ(user.Seen.size(), 1u);
  EXPECT_EQ(map.WMFlayer.WMFName, home / "site.png");
}

TEST_F(MapControl, TheClassesOfALegendCanBeReadButNotTicked) {
  Open(false);
  const auto& list = Get<QListWidget>("cbDataClasses");
  EXPECT_TRUE(list.isEnabled());  // or it would not scroll
  EXPECT_EQ(list.item(0)->text(), "0.000<=  Value <1.000 | Class#1");
  EXPECT_FALSE(list.item(0)->flags().testFlag(Qt::ItemIsUserCheckable));
}

TEST_F(MapControl, TheBaseFontIsThatOfAllTexts) {
  Open(false);
  const ScriptedUser user({"Courier"});
  Click("btSelectGlobalfont");
  EXPECT_EQ(layout.GlobalFontname + layout.subtitle.fontname + layout.bodytext2.fontname, "CourierCourierCourier");
}

TEST_F(MapControl, SuggestedIsolinesWaitForUpdate) {
  Open(false);
  map.Contourlayer.Data(3, 3) = 10;
  Click("btSuggestIsolines");
  EXPECT_EQ(Text("e_contour_min") + " " + Text("e_contour_max") + " " + Text("e_contour_interval"), "0.00 10.00 0.500");
  EXPECT_EQ(window.Count("Redrawmap"), 0);
  Update();
  EXPECT_EQ(map.Contourlayer.legend.LineInterval, 0.5);
}

TEST_F(MapControl, ParticlesRunOnlyInAFlow) {
  Open(false);
  auto& timer = Control<QTimer>(control->Settings2D, "Particles2DTimer");
  Click("bt_Init2DParticles");
  EXPECT_EQ(silentUser.Seen.size(), 1u);
  EXPECT_FALSE(Get<QWidget>("bt_Run2DParticles").isEnabled() || timer.isActive());

  map.Vectorlayer.Data.Fill(1);
  Click("bt_Init2DParticles");
  EXPECT_TRUE(timer.isActive() && map.Particlelayer.ParticleInited);
  Click("bt_Run2DParticles");
  EXPECT_FALSE(timer.isActive());
}

TEST_F(MapControl, TheViewportButtonsKeepTheBoxInTheGrid) {
  Open(true);
  const TViewport3D& box = map.Datalayer3D.Settings.Viewport;
  EXPECT_EQ(box, (TViewport3D{0, 99, 0, 49, 0, 19}));
  for (const char* button :
       {"btData3DMoveXright", "btData3DThinYAxis", "btData3DMoveYleft", "btData3DThinZAxis", "btData3DMoveZup"})
    Click(button);
  EXPECT_EQ(box, (TViewport3D{1, 99, 0, 0, 1, 1}));
  Enter("eLowerX3D", "200");
  Click("btData3DMoveXright");
  Click("btData3DWholeZ");
  EXPECT_EQ(box, (TViewport3D{99, 99, 0, 0, 0, 19}));
}

TEST_F(MapControl, TheLightKeepsItsColourThroughDarkness) {
  Open(true);
  const ScriptedUser user({"0x0000FF"});
  Click("shlightcol");
  for (const int shading : {0, 40}) {
    Get<QSlider>("tbshading").setValue(shading);
    Update();
  }
  EXPECT_EQ(map.Maplayout3D.light_diffuse, (std::array<float, 4>{0.4f, 0, 0, 1}));
  Click("stereo_cb");
  EXPECT_TRUE(std::exchange(StereoView3D, false));
}

TEST_F(MapControl, AParticleStartBringsItsSection) {
  Open(true);
  Get<QComboBox>("cb_particleinlet3D").setCurrentIndex(StartSouth);
  EXPECT_EQ(map.Particle3D.ParticleArealimit, (TViewport3D{1, 99, 1, 1, 1, 20}));
  Click("btStartParticle3D");
  EXPECT_TRUE(map.Particle3D.AnimationRunning);
  Click("btPauseResumeParticle3D");
  EXPECT_FALSE(map.Particle3D.AnimationRunning || Get<QWidget>("btPauseResumeParticle3D").isEnabled());
}

TEST_F(MapControl, IsoSurfacesEndAtTenAndStayWhenTheirDialogIsCancelled) {
  Open(true);
  TIsoSurfaceLayerLegend& legend = map.IsoSurfaceLayer3D.legend;
  legend.nrSurfaces = 9;
  legend.IsoSurface[0] = {.levelValue = 0.0004f, .transparency = 0.25f};
  InNextDialog([] { Type(Control<QLineEdit>("e_name"), "lost"); }, QDialogButtonBox::Cancel);
  Click("btAddIsoSurface3D");
  Click("btAddIsoSurface3D");
  auto& list = Get<QListWidget>("cb_isosurf3D");
  EXPECT_EQ(list.count(), 10);
  EXPECT_NE(legend.IsoSurface[9].levelName, "lost");

  InNextDialog(
      [] {
        EXPECT_EQ(Control<QLabel>("l_alpha3D").text(), "25");
        Type(Control<QLineEdit>("e_name"), QString(50, 'x'));
      },
      QDialogButtonBox::Ok);
  emit list.itemDoubleClicked(list.item(0));
  list.item(0)->setCheckState(Qt::Checked);
  EXPECT_EQ(legend.IsoSurface[0].levelName, std::string(40, 'x'));
  EXPECT_EQ(legend.IsoSurface[0].levelValue, 0.0004f);
  EXPECT_TRUE(legend.IsoSurface[0].visible);
}

TEST_F(MapControl, TheGridEditorStoresOnlySizesThatWereChangedToANumber) {
  Open(false);
  layout.xspacing[0] = 0.125f;
  const auto edit = [] {
    auto& table = Control<QTableWidget>("grid");
    EXPECT_EQ(table.item(50, 3)->text(), "--");
    table.item(1, 1)->setText("wide");
    table.item(2, 1)->setText("3");
    table.item(0, 3)->setText("4");
    table.item(0, 4)->setText("South");
  };
  InNextDialog(edit, QDialogButtonBox::Cancel);
  Click("btEditAxis");
  EXPECT_EQ(layout.xspacing[2], 0.5);
  InNextDialog(edit, QDialogButtonBox::Ok);
  Click("btEditAxis");
  EXPECT_EQ(std::vector(layout.xspacing.begin(), layout.xspacing.begin() + 3), (std::vector<float>{0.125, 0.5, 3}));
  EXPECT_EQ(layout.yspacing[49], 4);
  EXPECT_EQ(layout.ylabels[49], "South");
  EXPECT_TRUE(MapChanged);
}

}  // namespace
}  // namespace quorvel
