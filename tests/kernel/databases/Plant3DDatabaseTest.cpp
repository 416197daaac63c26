#include <gmock/gmock.h>

#include <cmath>

#include "kernel/databases/Plant3DDatabase.h"
#include "tests/kernel/DatabaseFile.h"

namespace quorvel {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

float LeafArea(const TCustom3DPlantGeometry& geometry) {
  double area = 0;
  for (int k = 0; k < geometry.zCells; ++k)
    for (int i = 0; i < geometry.xyCells[0]; ++i)
      for (int j = 0; j < geometry.xyCells[1]; ++j)
        area += geometry.GetLAD(i, j, k) * geometry.cellsizexy[0] * geometry.cellsizexy[1] *
                (geometry.myz_top[k] - geometry.myz_bottom[k]);
  return static_cast<float>(area);
}

// Trees keep their leaves on every grid: a crown of 9 × 9 × 6 m on a stem of 2 m.
TEST(Plant3DDB, ProjectionKeepsTheLeafArea) {
  tPlant3DDB plants;
  tPlant3DDataRec& tree = plants.Data[0];
  tree.Cellsize = 1, tree.xyCells = 11, tree.zCells = 8;
  tree.LADMatrix.Resize(11, 11, 8);
  for (int i = 1; i <= 9; ++i)
    for (int j = 1; j <= 9; ++j)
      for (int k = 2; k < 8; ++k) tree.LADMatrix(i, j, k) = 0.5f;

  for (const float x : {3.0f, 1.0f, 0.8f, 0.6f, 0.5f, 0.4f, 0.25f})
    for (const float y : {x, 1.0f})
      for (const float layer : {2.0f, 1.0f, 0.4f}) {
        SCOPED_TRACE(testing::Message() << x << " x " << y << " m wide, " << layer << " m high");
        const TCustom3DPlantGeometry projected =
            plants.ProjectToCustomGeometry(0, {x, y}, std::vector<float>(30, layer));
        EXPECT_NEAR(LeafArea(projected) / (0.5 * 9 * 9 * 6), 1, 0.1);
        const int i = projected.xyCells[0] / 2, j = projected.xyCells[1] / 2, top = projected.zCells - 1;  // the stem
        EXPECT_EQ(projected.xyCells[0] % 2 + projected.xyCells[1] % 2, 2);
        EXPECT_FLOAT_EQ(projected.GetLAD(i, j, top), 0.5f);
        EXPECT_EQ(projected.GetLAD(i, j, 0), 0);
        EXPECT_EQ(projected.GetLAD(-1, j, top), 0);
        for (const double inside : {4.0, 5.0}) {  // m from the stem
          EXPECT_EQ(projected.GetLAD(i + int(std::lround(inside / x)), j, top) > 0, inside < 4.5);
          EXPECT_EQ(projected.GetLAD(i, j + int(std::lround(inside / y)), top) > 0, inside < 4.5);
        }
      }
}

TEST(Plant3DDB, TallPlantFillsAllLayers) {
  tPlant3DDB plants;
  tPlant3DDataRec& tree = plants.Data[0];
  tree.Cellsize = 1, tree.xyCells = 11, tree.zCells = 10;
  tree.LADMatrix.Resize(11, 11, 10);
  EXPECT_EQ(plants.ProjectToCustomGeometry(0, {2, 4}, {1, 1, 2}).zCells, 3);
  EXPECT_THAT(plants.ProjectToCustomGeometry(0, {2, 4}, {1, 1, 2}).xyCells, ElementsAre(7, 3));
  EXPECT_EQ(plants.ProjectToCustomGeometry(0, {2, 4}, {5, 5, 5}).zCells, 2);
}

TEST(Plant3DDB, ReadsLeavesAndWhatIsMissing) {
  std::vector<std::string> errors;
  tPlant3DDB plants([&](const std::string& text, const std::string& style) {
    if (style == "sterror") errors.push_back(text);
  });
  plants.InitDBSystem(
      "3D plants",
      WriteDatabaseFile("plants3d.qdb",
                        {{"PLANT3D",
                          {"ID=1", "Albedo=0.2", "Transmittance=0.2", "xy_cells=3", "z_cells=2",
                           "<LAD-Profile type=\"sparematrix-3D\" dataI=\"3\" dataJ=\"3\" zlayers=\"2\" "
                           "defaultValue=\"0.00000\">",
                           "1,2,1,0.75000", "</LAD-Profile>", "RAD-Profile=0.5", "Season-Profile=0.05"}},
                         {"PLANT3D", {"ID=2", "Transmittance=0.2", "xy_cells=0"}},
                         {"PLANT3D", {"ID=3", "Albedo=0.2", "Transmittance=0.2", "cellsize=1e9"}}}),
      "");
  EXPECT_EQ(plants.Data[0].LADMatrix(1, 2, 1), 0.75f);
  EXPECT_EQ(plants.Data[0].LADMatrix(1, 1, 1), 0);
  EXPECT_THAT(plants.Data[0].RADprofil, ElementsAre(0.5f, 0.1f, 0.1f, 0.1f, 0.1f, 0.1f, 0.1f, 0.1f, 0.1f, 0.1f));
  EXPECT_THAT(plants.Data[0].Seasonprofil, Each(1));
  EXPECT_FLOAT_EQ(plants.Data[1].Albedo, 0.1f);
  for (const int damaged : {1, 2})
    EXPECT_EQ(LeafArea(plants.ProjectToCustomGeometry(damaged, {0.5f, 0.5f}, {1, 1})), 0);
  EXPECT_THAT(errors, ElementsAre(HasSubstr("Season Profile for month 0"), HasSubstr("low albedo"),
                                  HasSubstr("stands without leaves"), HasSubstr("stands without leaves")));
}

TEST(Plant3DDB, ASmallFileCannotTakeAllMemory) {
  std::vector<DatabaseItem> forest;
  for (int tree = 0; tree < 9; ++tree)
    forest.push_back({"PLANT3D", {"ID=" + std::to_string(tree), "xy_cells=270", "z_cells=270", "cellsize=0.1"}});
  tPlant3DDB plants(Silent);
  plants.InitDBSystem("3D plants", WriteDatabaseFile("forest.qdb", forest), "");
  EXPECT_EQ(plants.Data[0].zCells, 270);
  EXPECT_EQ(plants.Data[8].zCells, 0);
}

}  // namespace
}  // namespace quorvel
