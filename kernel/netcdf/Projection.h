#pragma once

namespace quorvel {

// Universal Transverse Mercator on the WGS84 ellipsoid.

struct tLonLat {
  float longitude, latitude;  // degrees
};
struct tUTMPoint {
  float easting, northing;  // m
};

int UTMZoneOfLongitude(float longitude);
int UTMCentralMeridian(int zone);  // degrees

double MeridianArcLength(double latitude);   // radians -> m from the equator
double FootpointLatitude(double arcLength);  // and back

tUTMPoint LatLonToUTMXY(tLonLat position);  // in the zone of its longitude
tUTMPoint LatLonToUTMXY(double longitude, double latitude);
tLonLat UTMXYToLatLon(tUTMPoint point, int zone, bool south);

}  // namespace quorvel
