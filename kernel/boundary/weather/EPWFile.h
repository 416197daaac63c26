#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "common/system/DateTime.h"

namespace quorvel {

// A value of a weather file with the range of its quantity. The format's markers for missing values lie outside it.
template <int Least, int Most>
struct RangedValue {
  float value = 0;
  bool valid() const { return value >= Least && value <= Most; }
};
using tBulbTemp = RangedValue<-70, 70>;     // °C
using tDewPoint = RangedValue<-70, 70>;     // °C
using tQrel = RangedValue<0, 110>;          // %
using tAtmPres = RangedValue<310, 1200>;    // hPa
using tGlobHorRad = RangedValue<0, 9000>;   // Wh/m²
using tDiffHorRad = RangedValue<0, 9000>;   // Wh/m²
using tInfraredRad = RangedValue<50, 700>;  // Wh/m²; many a file has 0 where it was not measured
using tWindSpd = RangedValue<0, 40>;        // m/s
using tWindDir = RangedValue<0, 360>;       // degrees
using tSkyCoverTotal = RangedValue<0, 10>;  // tenths

float ParseEPWValue(std::string_view text);  // -999 unless the text is a number

// The ground at one depth.
struct tSoilParam {
  float fDepth = 0;  // m
  float fConductivity = 0, fDensity = 0, fSpecificHeat = 0;
  std::array<float, 12> fTempMonthAr{};  // °C, from January
};

// A weather file in the EnergyPlus Weather format.
class tEPWLocation {
 public:
  // One hour, in the order of the file's fields. Radiation and precipitation are those of the hour before its time.
  struct tMetParam {
    float getDirRadHor() const { return fGlobHorRad.value - fDiffHorRad.value; }
    float getLWRad() const;       // from the sky, W/m², by temperature, humidity and sky cover
    float getQspec() const;       // g/m³; -999 without temperature or humidity
    float getTpot() const;        // K, referred to 1000 hPa; -999 without temperature or pressure
    float getQuorPrecip() const;  // mm/h; 0 without a depth, which without a quantity fell in one hour

    DateTime fDateTime;
    std::string fDataSource;  // flags of source and uncertainty
    tBulbTemp fBulbTemp;
    tDewPoint fDewPoint;
    tQrel fQrel;
    tAtmPres fAtmPressure;
    float fExHorRad = 0, fExDirRad = 0;  // outside the atmosphere, Wh/m²
    tInfraredRad fHorInfraredRadInt;
    tGlobHorRad fGlobHorRad;
    float fDirRadNorm = 0;  // Wh/m²
    tDiffHorRad fDiffHorRad;
    float fGlobalHorIlluminance = 0, fDirNorIlluminance = 0, fDiffHorIlluminance = 0;  // lux
    float fZenithIlluminance = 0;                                                      // cd/m²
    tWindDir fWindDir;
    tWindSpd fWindSpd;
    tSkyCoverTotal fSkyCoverTotal;
    float fSkyCoverOpaque = 0;  // tenths
    float fVisibility = 0;      // km
    float fCeilingHeight = 0;   // m
    float fPresentWeatherObs = 0, fPresentWeatherCodes = 0;
    float fPrecWater = 0;  // precipitable water, mm
    float fAerosolOptDepth = 0;
    float fSnowDepth = 0;   // cm
    float fDSinceSnow = 0;  // days
    float fAlbedo = 0;
    float fLiqPrecDepth = 0, fLiqPrecQuant = 0;  // mm in so many hours
    bool fContainsInterpolVal = false;           // set by fillInvalidVals
  };

  // Record n lies n hours after New Year of the model clock. One whose month, day and hour say otherwise stops the
  // reading with an error.
  void LoadFromEPWFile(const std::string& aFileName);

  // Draws straight lines through the gaps of the key quantities; the end of the year joins its beginning. Light is none
  // while the sun is down, and stays missing where the hours beside a gap don't tell how bright the day was.
  void fillInvalidVals();

  std::string fLocName;
  float fLocLong = 0, fLocLat = 0;  // degrees
  float fTimeZone = 0;              // hours ahead of Greenwich
  std::vector<tMetParam> fMetParamList;
  std::vector<tSoilParam> fSoilParamList;
};

}  // namespace quorvel
