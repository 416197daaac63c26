// The main window's ways to the tools; what they do is tested with them.

#include "tests/viewer/shell/ViewerFixture.h"

namespace quorvel {
namespace {

TEST_F(Viewer, TheRibbonCalculatesAndShowsTheDistribution) {
  Get<QComboBox>("cbTargetlayer").setCurrentText("[Isolinelayer]");
  Get<QComboBox>("cbSourcelayer").setCurrentText("7");
  Run("btCalcLayer");
  Run("bt_HistoContourlayer");
  EXPECT_TRUE(Text("l_set1").starts_with("Number of data: 200\nMinimum: 7.00")) << Text("l_set1");
}

TEST_F(Viewer, AnImportResetsTheDisplayAreaEvenWhenCancelled) {
  GlobalMap->Maplayout.PlotArea = {1, 1, 4, 4};
  InNextDialog([] {}, QDialogButtonBox::Cancel);
  Run("bt_Importdata");
  EXPECT_EQ(GlobalMap->Maplayout.PlotArea, (TMapRect{0, 0, 9, 19}));
  EXPECT_TRUE(MapChanged);
}

}  // namespace
}  // namespace quorvel
