#pragma once

#include "common/system/DateTime.h"

namespace quorvel {

struct TLocation;

// Where the model area lies. Written by the application of the simulation defaults and the area-input loader.
extern TLocation ModelLocation;

inline constexpr double SolarConstant = 1361;  // sunlight above the atmosphere, W/m²

struct tSunVector {
  double height = 0;       // above the horizon, degrees
  double azimuth = 0;      // clockwise from the grid's north (+y), degrees
  double declination = 0;  // degrees
};

// The sun over the model area at a local standard clock time.
tSunVector CalcSunPosition(DateTime t);
// The same over any place.
tSunVector CalcSunPosition(DateTime t, const TLocation& place);

// The current SunPosition against a plane, by its tilt (0 = horizontal, 90 = vertical) and the azimuth that it faces,
// in degrees: the angle of incidence in degrees, and its cosine, at least 0.
double CalcIncidenceAngleTilted(double tilt, double azimuth);
double CalcCosIncidenceTilted(int tilt, int azimuth);

}  // namespace quorvel
