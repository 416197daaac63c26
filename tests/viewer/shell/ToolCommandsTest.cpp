// The main window's ways to the tools; what they do is tested with them.

#include "tests/viewer/results/support/ResultPair.h"
#include "tests/viewer/shell/ViewerFixture.h"
#include "viewer/results/composer/PoolComposer.h"

namespace quorvel {
namespace {

TEST_F(Viewer, TheRibbonCalculatesAndShowsTheDistribution) {
  Get<QComboBox>("cbTargetlayer").setCurrentText("[Isolinelayer]");
  Get<QComboBox>("cbSourcelayer").setCurrentText("7");
  Run("btCalcLayer");
  Run("bt_HistoContourlayer");
  EXPECT_TRUE(Text("l_set1").starts_with("Number of data: 200\nMinimum: 7.00")) << Text("l_set1");
}

TEST_F(Viewer, OnlyAnImportResetsTheDisplayArea) {
  GlobalMap->Maplayout.PlotArea = {1, 1, 4, 4};
  MapChanged = false;
  InNextDialog([] {}, QDialogButtonBox::Cancel);
  Run("bt_Importdata");
  EXPECT_EQ(GlobalMap->Maplayout.PlotArea, (TMapRect{1, 1, 4, 4}));
  EXPECT_FALSE(MapChanged);

  InNextDialog([&] { Type(Control<QLineEdit>("e_filea"), home.Write("a", std::string(800, '\1')).c_str()); },
               QDialogButtonBox::Ok);
  Run("bt_Importdata");
  EXPECT_EQ(GlobalMap->Maplayout.PlotArea, (TMapRect{0, 0, 9, 19}));
  EXPECT_TRUE(MapChanged);
}

TEST_F(Viewer, ASceneOffersNoWorkWithHidden2DLayers) {
  const auto offered = [this] {
    int count = 0;
    for (const char* name : {"btExportLayer", "bt_Importdata", "bt_normalizeData", "btFrondel"})
      count += Get<QAction>(name).isEnabled();
    return count;
  };
  EXPECT_EQ(offered(), 4);
  MapGridsZ = 3;
  GlobalMap->SetDefault3Dmap(10, 20, 3, 2, 2, 2);
  window->Redrawmap();
  EXPECT_EQ(offered(), 0);
}

TEST_F(Viewer, AComposedMapKeepsWhatWasTypedAndGetsThePoolsTexts) {
  WriteFloats(home / "Old.QDT", {5});
  PoolComposer composer;
  composer.ii = 10, composer.jj = 20;
  composer.OpenPool(home.Write("Old.QDI", "Old run\n1\n1\n1\n1\nWind (m/s)\n\n2\n2\n2\n"));
  composer.assigned[PoolComposer::Data] = 1;
  Type(Get<QLineEdit>("e_subtitle"), "Typed before");
  Type(Get<QLineEdit>("e_textfootright"), "Typed before");
  composer.Create2D();
  EXPECT_EQ(GlobalMap->Datalayer.Data(0, 19), 5);
  EXPECT_EQ(GlobalMap->Maplayout.subtitle.caption, "x/y cut at z= 0");
  EXPECT_EQ(Text("e_subtitle"), "x/y cut at z= 0");
  EXPECT_EQ(Text("e_textfootright"), "Typed before");
}

}  // namespace
}  // namespace quorvel
