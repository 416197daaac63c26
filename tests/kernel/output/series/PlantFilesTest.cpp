#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/output/series/PlantFiles.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

using testing::ElementsAre;

class PlantFiles : public OutputWorld {
 protected:
  void SetUp() override {
    OutputWorld::SetUp();
    OutputVegetation = true;
    tPlantListItem hedge, tree;
    hedge.PlantGeometry = SimplePlant, hedge.Observe = true, hedge.name = "Linden/Oak";
    tree.PlantGeometry = Plant3D, tree.Observe = true, tree.name = "Linden/Oak";
    tree.RootCell = {2, 3, 1}, tree.LeafSurface = 120.5F, tree.RootSurface = 60, tree.LeafCells = 8;
    PlantList = {hedge, tree, tree, tree};
    PlantList[3].Observe = false;
  }
};

// Simple plants and those that nobody observes have no series; of two with one name each has its own.
TEST_F(PlantFiles, ListAndSeriesOfTrees) {
  WriteVegetationList("Run"), WritePlantFileHeaders("Run");
  EXPECT_THAT(Files(),
              ElementsAre("vegetation/Run_Plants3D.SLDX", "vegetation/dynamic/Run Plant Linden_Oak #2.DAT",
                          "vegetation/dynamic/Run Plant Linden_Oak.DAT", "vegetation/static/Run Vegetation List.DAT"));
  EXPECT_THAT(ReadTextLines(VegetationStaticFolder + "/Run Vegetation List.DAT").value(),
              ElementsAre("# PlantIndex PlantName RootCell.i RootCell.j RootCell.k Leaf.Surface[m²] Root.Surface[m²] "
                          "Leaf.NrCells[n] Observed[y/n]",
                          "1 Linden/Oak 2 3 1 120.50 60.00 8  1", "2 Linden/Oak 2 3 1 120.50 60.00 8  1",
                          "3 Linden/Oak 2 3 1 120.50 60.00 8  0"));
}

TEST_F(PlantFiles, RowsOfASeries) {
  WritePlantFileHeaders("Run");
  tPlantListItem& tree = PlantList[2];
  tree.TLeafAverage = 293.15F, tree.TLeafmin = 283.15F, tree.TLeafmax = 303.15F;
  tree.WaterAvailabilityNorm = 0.25F, tree.WiltingNorm = 0.125F, tree.WaterAvailabilityTotal = 12.5F;
  tree.rsAverage = 150, tree.TranspirationFlux = 1.5F, tree.WaterAccessFactor = 0.75F, tree.LatentHeatFluxAvg = 80;
  tree.IsopreneFluxAvg = 0.5F, tree.IsopreneFluxTotal = 4, tree.ReceivedPARAvg = 900;
  tree.DragAtStem = 33;  // at the last results
  PlantOwner(2, 3, 4) = 2, LADField(2, 3, 4) = 1, UWind(2, 3, 4) = 5;
  ModelTime = 600;
  WritePlantTimeSeries("Run");
  OutputVegetation = false;
  WritePlantTimeSeries("Run");
  const auto series = ReadTextLines(VegetationDynamicFolder + "/Run Plant Linden_Oak #2.DAT").value();
  ASSERT_EQ(series.size(), 2u);
  EXPECT_EQ(series[1],
            "10.00 21.06.2018 12.00.00 20.0000 10.0000 30.0000 0.2500 0.1250 12.5000 150.00000 1.5000 0.7500  80.0000 "
            "0.5000 4.0000 900.0000 25.8000");
}

}  // namespace
}  // namespace quorvel
