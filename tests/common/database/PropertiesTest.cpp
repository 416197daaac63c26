#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "common/database/DataID.h"
#include "common/database/Properties.h"

namespace quorvel {
namespace {

long Items(std::string_view list, char separator) {
  return list.empty() ? 0 : std::count(list.begin(), list.end(), separator) + 1;
}

TEST(Properties, TablesAgreeWithThemselves) {
  for (const auto& table :
       {SoilProperties, ProfileProperties, MaterialProperties, WallProperties, SingleWallProperties, PlantProperties,
        Plant3DProperties, PlantLProperties, SourceProperties, GreeningProperties}) {
    std::set<std::string_view> tags;
    for (const tQuorPropertyDescriptor& property : table) {
      SCOPED_TRACE(property.TagName);
      EXPECT_TRUE(tags.insert(property.TagName).second);
      if (property.DataType == edtCHOICE) {
        EXPECT_LT(property.iDefault, Items(property.Choices, '|'));
      } else if (property.DataType == edtFLOATCOLLECTION) {
        EXPECT_EQ(Items(property.sDefault, ','), Items(property.ValueCaptions, '|'));
      }
    }
  }
}

TEST(DataID, CountsCharactersNotBytes) {
  EXPECT_EQ(FullDataID("12"), "000012");
  EXPECT_EQ(FullDataID("A1B2C3D4"), "A1B2C3");
  EXPECT_EQ(FullDataID("Bäume"), "0Bäume");
  EXPECT_EQ(FullDataID("Straßenbaum"), "Straße");
  EXPECT_EQ(FilledDataID("0000007"), "0000007");
}

}  // namespace
}  // namespace quorvel
