#pragma once

#include <string>
#include <vector>

#include "common/system/DateTime.h"

namespace quorvel {

// A test reference year in the layout of 1986: 24 lines of header, then a line of 80 columns for each hour.
class tTRYFile {
 public:
  struct tMetParam {
    double getTPot() const;   // K, referred to 1000 hPa
    double getQSpec() const;  // g/m³

    DateTime fDateTime;  // in the year of the model clock; hour 24 is the next day's midnight
    std::string fDataSource;
    double fSkyCoverTotal = 0;  // oktas
    double fWindDir = 0;        // degrees
    double fWindSpd = 0;        // m/s
    int fObsWeather = 0;
    double fPrecWater = 0;                  // precipitation of the hour, mm
    double fAtmPressure = 0;                // hPa
    double fBulbTemp = 0;                   // K
    double fQrel = 0;                       // %
    double fDirRadHor = 0, fDifRadHor = 0;  // W/m²
    double fBrightnessLUX = 0;
    double fLWOutHor = 0, fLWAtmosHor = 0;  // long-wave radiation of ground and sky, W/m²
  };

  // A field that is no number gives 0. A date that the year lacks or a line that is cut off stops the reading with an
  // error; the records before it stay.
  void LoadFromTRYFile(const std::string& aFileName);

  std::string fLocName;
  double fLocLong = 0, fLocLat = 0;  // degrees
  double fLocHeight = 0;             // m
  std::vector<tMetParam> fMetParamList;
};

}  // namespace quorvel
