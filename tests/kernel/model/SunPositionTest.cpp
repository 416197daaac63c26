#include <gtest/gtest.h>

#include <cmath>

#include "common/workspace/Location.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {
namespace {

struct AlmanacEntry {
  const char* place;
  double latitude, longitude, timezoneLongitude;
  int month, day, hour, minute;
  double height, azimuth;
};

// Heights and azimuths of 2018 from an almanac.
TEST(SunPosition, AgreesWithTheAlmanac) {
  ModelRotation = 0;
  for (const AlmanacEntry& entry : std::initializer_list<AlmanacEntry>{
           {"Mainz, morning", 50.0, 8.27, 15, 6, 21, 9, 0, 41.79, 103.61},
           {"Mainz, winter", 50.0, 8.27, 15, 12, 21, 14, 0, 13.60, 202.35},
           {"Mainz, equinox", 50.0, 8.27, 15, 3, 21, 12, 0, 39.78, 168.88},
           {"Sydney, summer", -33.87, 151.21, 150, 1, 15, 9, 0, 47.59, 84.86},
           {"Sydney, winter", -33.87, 151.21, 150, 7, 15, 15, 0, 20.14, 315.80},
           {"Quito", -0.18, -78.47, -75, 12, 1, 10, 0, 53.03, 127.94},
           {"Singapore, sun in the north", 1.35, 103.82, 120, 6, 21, 13, 0, 67.86, 3.92},
           {"Tromsø, midnight sun", 69.65, 18.96, 15, 6, 21, 0, 0, 3.12, 3.26},
           {"Tromsø, before midnight", 69.65, 18.96, 15, 6, 21, 23, 30, 3.13, 356.32},
           {"Svalbard, clock far from the sun", 78.22, 15.65, -15, 7, 1, 23, 0, 11.63, 13.75}}) {
    SCOPED_TRACE(entry.place);
    ModelLocation = {entry.place, entry.latitude, entry.longitude, entry.timezoneLongitude, 0, ""};
    const tSunVector sun = CalcSunPosition(MakeDateTime(2018, entry.month, entry.day, entry.hour, entry.minute));
    EXPECT_NEAR(sun.height, entry.height, 0.4);
    EXPECT_NEAR(std::remainder(sun.azimuth - entry.azimuth, 360), 0, 0.8);
  }
}

// Every direction is one, wherever the place and whatever the time: rays are made from it.
TEST(SunPosition, IsANumberEverywhere) {
  for (const double latitude : {-90.0, -23.4, 0.0, 23.4, 90.0})
    for (int hour = 0; hour < 24 * 365; hour += 7) {
      ModelLocation = {"", latitude, 0, 0, 0, ""};
      const tSunVector sun = CalcSunPosition(MakeDateTime(2018, 1, 1) + std::chrono::hours(hour));
      ASSERT_TRUE(std::abs(sun.height) <= 90 && sun.azimuth >= 0 && sun.azimuth <= 360) << latitude << " " << hour;
    }
}

TEST(SunPosition, RotatedGrid) {
  ModelLocation = {"", 50, 15, 15, 0, ""};
  const DateTime noon = MakeDateTime(2018, 6, 21, 12);
  ModelRotation = 0;
  const double azimuth = CalcSunPosition(noon).azimuth;
  ModelRotation = 200;
  EXPECT_NEAR(CalcSunPosition(noon).azimuth, azimuth + 160, 1e-9);
  ModelRotation = 0;
}

TEST(SunPosition, IncidenceOnPlanes) {
  SunPosition = {30, 350, 0};
  EXPECT_NEAR(CalcIncidenceAngleTilted(0, 77), 60, 1e-9);    // horizontal: whatever its azimuth
  EXPECT_NEAR(CalcIncidenceAngleTilted(90, 350), 30, 1e-9);  // a wall that faces the sun
  EXPECT_NEAR(CalcIncidenceAngleTilted(60, 350), 0, 1e-5);
  EXPECT_NEAR(CalcIncidenceAngleTilted(90, 20), CalcIncidenceAngleTilted(90, 320), 1e-9);  // on both sides of north
  EXPECT_EQ(CalcCosIncidenceTilted(90, 170), 0);                                           // a wall in its own shade
}

}  // namespace
}  // namespace quorvel
