#include <gtest/gtest.h>

#include "kernel/netcdf/Projection.h"

namespace quorvel {
namespace {

TEST(Projection, Zones) {
  EXPECT_EQ(UTMZoneOfLongitude(7), 32);
  EXPECT_EQ(UTMZoneOfLongitude(-0.5f), 30);
  EXPECT_EQ(UTMZoneOfLongitude(-180), 1);
  EXPECT_EQ(UTMZoneOfLongitude(180), 61);
  EXPECT_EQ(UTMCentralMeridian(32), 9);
  EXPECT_EQ(UTMCentralMeridian(1), -177);
}

TEST(Projection, KnownPlaces) {
  const tUTMPoint equator = LatLonToUTMXY({9, 0});
  EXPECT_EQ(equator.easting, 500000);
  EXPECT_EQ(equator.northing, 0);
  EXPECT_NEAR(LatLonToUTMXY({9, -0.001f}).northing, 10000000 - 110.5, 1);

  const tUTMPoint eiffelTower = LatLonToUTMXY(2.2945, 48.8583);
  EXPECT_NEAR(eiffelTower.easting, 448252, 10);
  EXPECT_NEAR(eiffelTower.northing, 5411944, 20);
}

// There and back to within the single precision of a northing.
TEST(Projection, ThereAndBack) {
  for (const tLonLat place : {tLonLat{7.5f, 53}, {-70.6f, -33.4f}, {151.2f, -33.9f}, {-2.9f, 70}}) {
    const tLonLat back = UTMXYToLatLon(LatLonToUTMXY(place), UTMZoneOfLongitude(place.longitude), place.latitude < 0);
    EXPECT_NEAR(back.longitude, place.longitude, 2e-5);
    EXPECT_NEAR(back.latitude, place.latitude, 2e-5);
  }
}

}  // namespace
}  // namespace quorvel
