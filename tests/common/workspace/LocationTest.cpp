#include <gtest/gtest.h>

#include "common/workspace/Location.h"

namespace quorvel {
namespace {

TEST(Location, Validity) {
  EXPECT_TRUE(IsValidLocation({.Name = "X", .latitude = 89, .longitude = -179, .timezoneLongitude = 179}));
  EXPECT_FALSE(IsValidLocation({.Name = "X", .latitude = 89.5}));
  EXPECT_FALSE(IsValidLocation({.Name = "X", .timezoneLongitude = 180}));
  EXPECT_FALSE(IsValidLocation({.Name = ""}));
}

TEST(Location, DegreesMinutesSeconds) {
  const struct {
    double decimal;
    TCoordinateWGS angle;
  } cases[] = {
      {53.2, {53, 12, 0, false}}, {-7.5, {7, 30, 0, true}}, {-0.5, {0, 30, 0, true}}, {7.25, {7, 15, 0, false}}};
  for (const auto& c : cases) {
    const TCoordinateWGS angle = DecimalToCoordinateWGS(c.decimal);
    EXPECT_EQ(angle.degrees, c.angle.degrees);
    EXPECT_EQ(angle.minutes, c.angle.minutes);
    EXPECT_EQ(angle.seconds, c.angle.seconds);
    EXPECT_EQ(angle.negative, c.angle.negative);
    EXPECT_NEAR(CoordinateWGSToDecimal(angle), c.decimal, 1e-12);
  }
  const TLocation back = WGSToLocation(LocationToWGS({.Name = "X", .latitude = -7.5, .NameTimeZone = "CET"}));
  EXPECT_EQ(back.Name + back.NameTimeZone, "XCET");
  EXPECT_EQ(back.latitude, -7.5);
}

}  // namespace
}  // namespace quorvel
