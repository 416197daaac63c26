#include <gmock/gmock.h>

#include "kernel/databases/PlantDatabase.h"
#include "tests/kernel/DatabaseFile.h"

namespace quorvel {
namespace {

using namespace std::chrono_literals;
using testing::Each;
using testing::ElementsAre;

TEST(PlantDB, ProfilesOfEachPlantAreItsOwn) {
  std::vector<std::string> errors;
  tPlantDB plants([&](const std::string& text, const std::string& style) {
    if (style == "sterror") errors.push_back(text);
  });
  const std::string full = "=1,1,1,1,1,1,1,1,1,1,1,1";
  plants.InitDBSystem(
      "Plants",
      WriteDatabaseFile("plants.qdb",
                        {{"PLANT", {"ID=1", "LAD-Profile" + full, "RAD-Profile" + full, "Season-Profile" + full}},
                         {"PLANT", {"ID=2", "LAD-Profile=0.5,0.7", "RAD-Profile=1,1,2", "Season-Profile=0.2,0.4,1.2"}},
                         {"PLANT", {"ID=3", "Albedo=0.95"}}}),
      "");
  plants.PostProcessDB();
  EXPECT_THAT(plants.Data[1].LADprofil, ElementsAre(0.5f, 0.7f, 0, 0, 0, 0, 0, 0, 0, 0));
  EXPECT_THAT(plants.Data[1].RADprofil, ElementsAre(0.25f, 0.25f, 0.5f, 0, 0, 0, 0, 0, 0, 0));
  EXPECT_THAT(plants.Data[1].Seasonprofil, ElementsAre(0.2f, 0.4f, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1));
  EXPECT_THAT(plants.Data[2].LADprofil, Each(0));
  EXPECT_THAT(errors, ElementsAre("#1: ID=000002 Name= : This  plant has an invalid Season Profile for month 2. Fixed "
                                  "to 1 !!",
                                  "#2: ID=000003 Name= : This  plant has an invalid high albedo value. Fixed to 0.9 "
                                  "!!"));
}

TEST(PlantDB, SeasonFactorRunsThroughTheMiddlesOfTheMonths) {
  tPlantDB plants;
  for (int month = 0; month < 12; ++month) plants.Data[0].Seasonprofil[month] = 0.05f * (month + 1);
  const auto factor = [&](int month, int day, bool southern = false) {
    const std::chrono::sys_days date = std::chrono::year(2018) / month / day;
    return plants.GetSeasonFactor(0, DateTime(date) + 13h + 5min, southern);
  };
  EXPECT_FLOAT_EQ(factor(1, 15), 0.05f);
  EXPECT_FLOAT_EQ(factor(2, 14), 0.10f);
  EXPECT_FLOAT_EQ(factor(7, 15, true), 0.05f);
  EXPECT_FLOAT_EQ(factor(1, 30), 0.075f);                           // half way from January to February
  EXPECT_FLOAT_EQ(factor(12, 31), (15 * 0.60f + 16 * 0.05f) / 31);  // 16 days after the middle of December
}

}  // namespace
}  // namespace quorvel
