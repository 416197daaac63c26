#include "kernel/netcdf/Projection.h"

#include <cmath>

namespace quorvel {

namespace {

constexpr double A = 6378137;  // semi-axes of the ellipsoid, m
constexpr double B = 6356752.314;
constexpr double N = 0.0016792204056686158;  // its third flattening
constexpr double N2 = N * N, N3 = N2 * N, N4 = N3 * N, N5 = N4 * N;
constexpr double MeanRadius = 6367444.657 * (1 + N2 / 4 + N4 / 64);
constexpr double ESquared = (A * A - B * B) / (B * B);
constexpr double Scale = 0.9996;
constexpr double FalseEasting = 500000, FalseNorthingSouth = 10000000;
constexpr double DegreesPerRadian = 57.29577951308232, RadiansPerDegree = 0.017453292519943295;

// Angles enter the series rounded to single precision.
float Radians(double degrees) { return static_cast<float>(degrees * RadiansPerDegree); }

// What the series need of a latitude
struct tEllipsoidTerms {
  explicit tEllipsoidTerms(double latitude)
      : cosine(std::cos(latitude)),
        tangent(std::tan(latitude)),
        nu2(ESquared * cosine * cosine),
        radius(A * A / (B * std::sqrt(1 + nu2))) {}
  double cosine, tangent, nu2, radius;
};

}  // namespace

int UTMZoneOfLongitude(float longitude) { return static_cast<int>(std::floor(longitude + 180.0) / 6 + 1); }

int UTMCentralMeridian(int zone) { return zone * 6 - 183; }

double MeridianArcLength(double latitude) {
  constexpr double beta = -3 * N / 2 + 9 * N3 / 16 - 3 * N5 / 32;
  constexpr double gamma = 15 * N2 / 16 - 15 * N4 / 32;
  constexpr double delta = -35 * N3 / 48 + 105 * N5 / 256;
  constexpr double epsilon = 315 * N4 / 512;
  return MeanRadius * (latitude + beta * std::sin(2 * latitude) + gamma * std::sin(4 * latitude) +
                       delta * std::sin(6 * latitude) + epsilon * std::sin(8 * latitude));
}

double FootpointLatitude(double arcLength) {
  constexpr double beta = 3 * N / 2 - 27 * N3 / 32 + 269 * N5 / 512;
  constexpr double gamma = 21 * N2 / 16 - 55 * N4 / 32;
  constexpr double delta = 151 * N3 / 96 - 417 * N5 / 128;
  constexpr double epsilon = 1097 * N4 / 512;
  const double y = arcLength / MeanRadius;
  return y + beta * std::sin(2 * y) + gamma * std::sin(4 * y) + delta * std::sin(6 * y) + epsilon * std::sin(8 * y);
}

tUTMPoint LatLonToUTMXY(tLonLat position) {
  const double phi = Radians(position.latitude);
  const int zone = UTMZoneOfLongitude(position.longitude);
  const double l = double(Radians(position.longitude)) - Radians(UTMCentralMeridian(zone));
  const tEllipsoidTerms at(phi);
  const double n = at.radius, c = at.cosine, nu2 = at.nu2, t = at.tangent;
  const double t2 = t * t, t4 = t2 * t2, t6 = t4 * t2;
  const double c2 = c * c, c4 = c2 * c2, c6 = c4 * c2, c8 = c4 * c4;
  const double l2 = l * l, l4 = l2 * l2, l6 = l4 * l2, l8 = l4 * l4;

  const double x = n * c * l + n / 6 * c2 * c * (1 - t2 + nu2) * l2 * l +
                   n / 120 * c4 * c * (5 - 18 * t2 + t4 + 14 * nu2 - 58 * t2 * nu2) * l4 * l +
                   n / 5040 * c6 * c * (61 - 479 * t2 + 179 * t4 - t6) * l6 * l;
  const double y = MeridianArcLength(phi) + t / 2 * n * c2 * l2 +
                   t / 24 * n * c4 * (5 - t2 + 9 * nu2 + 4 * nu2 * nu2) * l4 +
                   t / 720 * n * c6 * (61 - 58 * t2 + t4 + 270 * nu2 - 330 * t2 * nu2) * l6 +
                   t / 40320 * n * c8 * (1385 - 3111 * t2 + 543 * t4 - t6) * l8;

  const double northing = y < 0 ? y * Scale + FalseNorthingSouth : y * Scale;
  return {static_cast<float>(x * Scale + FalseEasting), static_cast<float>(northing)};
}

tUTMPoint LatLonToUTMXY(double longitude, double latitude) {
  return LatLonToUTMXY({static_cast<float>(longitude), static_cast<float>(latitude)});
}

tLonLat UTMXYToLatLon(tUTMPoint point, int zone, bool south) {
  const double x = (point.easting - FalseEasting) / Scale;
  const double y = (south ? point.northing - FalseNorthingSouth : point.northing) / Scale;
  const double phi = FootpointLatitude(y);
  const tEllipsoidTerms at(phi);
  const double n = at.radius, nu2 = at.nu2, t = at.tangent;
  const double t2 = t * t, t4 = t2 * t2, t6 = t4 * t2, nu4 = nu2 * nu2;
  const double u = x / n, u2 = u * u, u4 = u2 * u2, u6 = u4 * u2;

  const double p2 = -1 - nu2;
  const double p3 = -1 - 2 * t2 - nu2;
  const double p4 = 5 + 3 * t2 + 6 * nu2 - 6 * t2 * nu2 - 3 * nu4 - 9 * t2 * nu4;
  const double p5 = 5 + 28 * t2 + 24 * t4 + 6 * nu2 + 8 * t2 * nu2;
  const double p6 = -61 - 90 * t2 - 45 * t4 - 107 * nu2 + 162 * t2 * nu2;
  const double p7 = -61 - 662 * t2 - 1320 * t4 - 720 * t6;
  const double p8 = 1385 + 3633 * t2 + 4095 * t4 + 1575 * t6;

  const double latitude = phi + t * (u2 / 2 * p2 + u4 / 24 * p4 + u6 / 720 * p6 + u4 * u4 / 40320 * p8);
  const double longitude =
      Radians(UTMCentralMeridian(zone)) + (u + u2 * u / 6 * p3 + u4 * u / 120 * p5 + u6 * u / 5040 * p7) / at.cosine;
  return {static_cast<float>(longitude * DegreesPerRadian), static_cast<float>(latitude * DegreesPerRadian)};
}

}  // namespace quorvel
