#pragma once

#include <array>
#include <vector>

#include "common/system/DateTime.h"

namespace quorvel {

// Where a step of meteorological data comes from; a higher one wins when two have the same time.
enum tDataSrc { fInvalid, fEPW, fTRY, fWRFNST, fCOSMONST, fQuorNST, fMeasured };

// What the direct radiation of a step refers to: a horizontal plane, or the plane normal to the beam.
enum tRadiationSurface { fHorizontal, fLambert };

enum tInterpolMethod { fLinear, fCosine, fCubic, fLogarithmic };

// One time step of a meteorological series. Missing values are -999.
struct tPreImpulse {
  DateTime fDateTime;
  float fdirRad = -999, fdifRad = -999, flwRad = -999;      // W/m²
  float flClouds = -999, fmClouds = -999, fhClouds = -999;  // oktas
  float fPrecipitation = -999;                              // mm in the interval that ends at the step
  float fPressure = -999;                                   // hPa
  float fTemp = -999, fQSpec = -999;                        // K, g/kg at the measurement height
  float fWindSpeed = -999, fWindDir = -999;                 // m/s, degrees
};

// One time step of a full forcing: adds background pollutants and a vertical profile.
struct tImpulse : tPreImpulse {
  tDataSrc fDataSource = fMeasured;
  tRadiationSurface fRadSurface = fHorizontal;
  bool fIsCurrent = false;
  std::array<double, 10> fBckPollutantAr{};  // by species 1..9

  // Rows: height (m), potential temperature (K), u, v (m/s, along the grid), specific humidity (g/kg).
  std::array<std::vector<float>, 5> fProfileData;
};

}  // namespace quorvel
