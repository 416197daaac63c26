#include "tests/viewer/results/support/ViewerTest.h"
#include "tests/windows/support/Controls.h"
#include "viewer/results/export/ExportData.h"
#include "viewer/results/export/LayerWorkbook.h"
#include "windows/tables/SheetView.h"

namespace quorvel {
namespace {

class LayerExport : public ViewerTest {
 protected:
  LayerExport() {
    Load(ResultPair().Write(home.Path()));
    navigator.variables.data = navigator.variables.vectorY = 1;
    Cut(PlaneXY, 0);
  }
};

TEST_F(LayerExport, ARowForEachCellWithItsOwnDistances) {
  LayerWorkbook workbook;
  workbook.AddSheet();
  const ScriptedUser exporting({home / "map.CSV", home / "map.pdf"});
  workbook.Export();
  EXPECT_EQ(exporting.LastPrompt.start, MapsDir + "/Park.csv");
  const auto lines = ReadTextLines(home / "map.CSV").value();
  ASSERT_EQ(lines.size(), 7u);
  EXPECT_EQ(lines[1], "\"0,1\",0,1,0.50,6.50,1010");
  EXPECT_EQ(lines[6], "\"2,0\",2,0,4.50,2.00,1200");
  workbook.Export();
  EXPECT_THAT(exporting.Seen.back(), HasSubstr("Nothing was exported"));
}

TEST_F(LayerExport, EachOpeningAddsASheet) {
  InNextDialog([] { EXPECT_FALSE(Control<QToolButton>("btDeleteSheet").isEnabled()); }, QDialogButtonBox::Cancel);
  TdlgExportData::Execute();
  GlobalMap->Maplayout.Maintitle.caption = "Second";
  const auto steps = [] {
    EXPECT_EQ(Control<QTabBar>("sheets").count(), 2);
    Click("btDeleteSheet");
    EXPECT_EQ(Control<QLineEdit>("e_dataname").text(), "Park");
    Control<QCheckBox>("cbExpVecty").click();
    EXPECT_EQ(Control<SheetView>("expvars_grid").Content().At(0, 6).Text(), "Vector y");
  };
  InNextDialog(steps, QDialogButtonBox::Cancel);
  TdlgExportData::Execute();
}

}  // namespace
}  // namespace quorvel
