#include "common/workspace/Location.h"

#include <cmath>

namespace quorvel {

bool IsValidLocation(const TLocation& location) {
  return !location.Name.empty() && std::abs(location.latitude) <= 89 && std::abs(location.longitude) <= 179 &&
         std::abs(location.timezoneLongitude) <= 179;
}

TCoordinateWGS DecimalToCoordinateWGS(double value) {
  const double degrees = std::trunc(value);
  const double minutes = std::trunc((value - degrees) * 60);
  const double seconds = std::trunc((value - degrees - minutes / 60) * 3600);
  return {int(std::abs(degrees)), int(std::abs(minutes)), int(std::abs(seconds)), value < 0};
}

double CoordinateWGSToDecimal(const TCoordinateWGS& coordinate) {
  const double value = coordinate.degrees + coordinate.minutes / 60.0 + coordinate.seconds / 3600.0;
  return coordinate.negative ? -value : value;
}

TlocationWGS LocationToWGS(const TLocation& location) {
  TlocationWGS result;
  result.Name = location.Name;
  result.NameTimeZone = location.NameTimeZone;
  result.latitude = DecimalToCoordinateWGS(location.latitude);
  result.longitude = DecimalToCoordinateWGS(location.longitude);
  result.timezoneLongitude = DecimalToCoordinateWGS(location.timezoneLongitude);
  return result;
}

TLocation WGSToLocation(const TlocationWGS& locationWGS) {
  TLocation result;
  result.Name = locationWGS.Name;
  result.NameTimeZone = locationWGS.NameTimeZone;
  result.latitude = CoordinateWGSToDecimal(locationWGS.latitude);
  result.longitude = CoordinateWGSToDecimal(locationWGS.longitude);
  result.timezoneLongitude = CoordinateWGSToDecimal(locationWGS.timezoneLongitude);
  return result;
}

}  // namespace quorvel
