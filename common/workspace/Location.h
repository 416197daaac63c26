#pragma once

#include <string>

namespace quorvel {

// A place on the earth. Angles in decimal degrees, positive to the north and to the east.
struct TLocation {
  std::string Name;
  double latitude = 0;
  double longitude = 0;
  double timezoneLongitude = 0;  // reference meridian of the time zone
  double altitude = 0;           // m
  std::string NameTimeZone{};    // such as "CET/ UTC+1"
};

// An angle in whole degrees, minutes and seconds, none of them negative.
struct TCoordinateWGS {
  int degrees = 0;
  int minutes = 0;
  int seconds = 0;
  bool negative = false;  // south or west
};

// A place with its angles in degrees, minutes and seconds.
struct TlocationWGS {
  std::string Name;
  TCoordinateWGS latitude, longitude;
  double latitude_dec = 0, longitude_dec = 0;
  TCoordinateWGS timezoneLongitude;
  int timezoneLongitude_dec = 0;
  std::string NameTimeZone;
  bool Valid = false;
};

// Has a name, and angles short of the poles and of the date line.
bool IsValidLocation(const TLocation& location);

// Seconds are cut off, not rounded.
TCoordinateWGS DecimalToCoordinateWGS(double value);
double CoordinateWGSToDecimal(const TCoordinateWGS& coordinate);

TlocationWGS LocationToWGS(const TLocation& location);     // names and the three angles
TLocation WGSToLocation(const TlocationWGS& locationWGS);  // the same

}  // namespace quorvel
