#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <string_view>

#include "common/keyedfile/Arrays.h"
#include "common/system/DateTime.h"
#include "kernel/model/Constants.h"

namespace quorvel {

// Where a step of meteorological data comes from; a higher one wins when two have the same time.
enum tDataSrc { fInvalid, fEPW, fTRY, fWRFNST, fCOSMONST, fQuorNST, fMeasured };

// What the direct radiation of a step refers to: a horizontal plane, or the plane normal to the beam.
enum tRadiationSurface { fHorizontal, fLambert };

// What the steps of a series tell of the sky.
enum class SkyValues { Radiation, Clouds, Nothing };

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

// One time step of a full forcing: adds background pollutants and a vertical profile, which holds temperature, humidity
// and wind instead of the values at the measurement height.
struct tImpulse : tPreImpulse {
  // Rows of the profile: m, K, m/s eastwards and northwards (along the grid in a run), g/kg. Its first level is the
  // ground.
  enum ProfileRow { Height, PotentialT, WindU, WindV, SpecHumidity, ProfileRows };

  int getHeightLevelCount() const { return fProfileData.SizeJ(); }
  double getHeight(int level) const { return fProfileData(Height, level); }

  bool HasWind(int level) const;
  double getWindSpeedValue(int level) const;
  double getWindDirValue(int level) const;  // 0 at the ground
  void setUVVectorsFromWindSpdAndDir(int level, double speed, double direction);

  // The wind of the levels 1 and 2 from one measurement, by the logarithmic law; never calm.
  void setUVVectorsFromWindSpdAndDirTotal(double speed, double direction, double measuredHeight, double z0);

  // Puts an empty profile in place of one that can't be used; the step then counts as one without data.
  void ClearProfile();

  tDataSrc fDataSource = fMeasured;
  tRadiationSurface fRadSurface = fHorizontal;
  std::array<double, 10> fBckPollutantAr{};  // by species 1..9
  TArray2DFloat fProfileData;                // by ProfileRow and level
};

inline bool IsMissing(double value) { return std::abs(value - Missing) < CompareEpsilon; }

// A value of a step as a file has it; nothing unless the whole text is a number that a float can hold.
std::optional<float> ReadStepNumber(std::string_view text);

inline constexpr double LeastWind = 0.3;  // of the lowest level, m/s

// Where a wind comes from, degrees clockwise from north; 0 for a calm.
double getWindDirFromUandV(double u, double v);

// The wind at the height z relative to that at a reference height, by the logarithmic law; 0 up to the roughness length
// z0. The difference of a temperature from that of the surface follows the same law.
double LogLawRatio(double z, double referenceHeight, double z0);

// Together the three layers of the clouds of a step cover no more than the sky.
template <class Step>
void LimitClouds(Step& step) {
  step.fmClouds = std::min(step.fmClouds, 8 - step.flClouds);
  step.fhClouds = std::min(step.fhClouds, 8 - (step.flClouds + step.fmClouds));
}

}  // namespace quorvel
