#include <gmock/gmock.h>

#include "kernel/databases/WallDatabases.h"
#include "tests/kernel/DatabaseFile.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::FloatEq;

std::string MaterialsFile() {
  return WriteDatabaseFile("materials.qdb", {{"MATERIAL", {"ID=0", "Transmission=0.1"}},
                                             {"MATERIAL", {"ID=12", "Transmission=0.5"}},
                                             {"MATERIAL", {"ID=13", "Transmission=1", "Reflection=1.2", "Density=0"}}});
}

TEST(MaterialDB, RepairsImpossibleValues) {
  std::vector<std::string> log;
  tMaterialDB materials([&](const std::string& text, const std::string&) { log.push_back(text); });
  materials.InitDBSystem("Materials", MaterialsFile(), "");
  EXPECT_THAT(materials.Data[2].reflection, FloatEq(0.2f));
  EXPECT_EQ(materials.Data[2].Density, 1500);
  EXPECT_THAT(log, testing::Contains("#2: ID=000013 Name= : This  material has an invalid density value. Fixed to 1500 "
                                     "(Stone) !!"));
  EXPECT_EQ(log.back(), ":: Materials: Check validity...  Errors corrected");
}

// A list with gaps takes nothing from the wall before it, and one with too many values harms nobody.
TEST(WallDB, LayersAndWhatFollowsFromThem) {
  tMaterialDB materials;
  materials.InitDBSystem("Materials", MaterialsFile(), "");
  tWallDB walls;
  walls.InitDBSystem(
      "Walls",
      WriteDatabaseFile("walls.qdb",
                        {{"WALL", {"ID=1", "Materials=12, 13,\t13", "ThicknessLayers=0.1,0.2,0.3,4,5,6,7,8"}},
                         {"WALL", {"ID=2", "Materials=12,unknown", "ThicknessLayers=0.1"}},
                         {"WALL", {"ID=3", "ThicknessLayers=0.1,0.2,-1"}}}),
      "");
  walls.CalcNonPersistentItems(materials);
  EXPECT_THAT(walls.Data[0].thicknessSum, FloatEq(0.6f));
  EXPECT_THAT(walls.Data[0].transmissionWall, FloatEq(0.5f));
  EXPECT_THAT(walls.Data[0].materialIndex, ElementsAre(1, 2, 2));

  EXPECT_THAT(walls.Data[1].thicknessLayer, ElementsAre(FloatEq(0.1f), 0.5f, 0.5f));
  EXPECT_THAT(walls.Data[1].materialID, ElementsAre("000012", "unknow", "000000"));
  EXPECT_THAT(walls.Data[1].transmissionWall, FloatEq(0.5f * 0.1f * 0.1f));

  EXPECT_THAT(walls.Data[2].thicknessLayer, ElementsAre(FloatEq(0.1f), FloatEq(0.2f), FloatEq(0.01f)));
  EXPECT_TRUE(walls.Data[2].CanBeGreened);
}

TEST(SingleWallDB, TakesTransmissionFromItsMaterial) {
  tMaterialDB materials;
  materials.InitDBSystem("Materials", MaterialsFile(), "");
  tSingleWallDB walls;
  walls.InitDBSystem("Single walls",
                     WriteDatabaseFile("singlewalls.qdb", {{"SINGLEWALL", {"ID=1", "Material=12", "Thickness=0.005"}},
                                                           {"SINGLEWALL", {"ID=2", "Material=99"}}}),
                     "");
  walls.CalcNonPersistentItems(materials);
  EXPECT_EQ(walls.Data[0].MaterialID, "12");
  EXPECT_EQ(walls.Data[0].transmissionWall, 0.5f);
  EXPECT_FLOAT_EQ(walls.Data[0].Thickness, 0.01f);
  EXPECT_EQ(walls.Data[1].MaterialIndex, 0);
}

}  // namespace
}  // namespace quorvel
