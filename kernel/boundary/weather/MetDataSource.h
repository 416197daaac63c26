#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "kernel/boundary/forcing/ForcingStep.h"
#include "kernel/boundary/weather/EPWFile.h"
#include "kernel/boundary/weather/TRYFile.h"

namespace quorvel {

// What a file of measurements doesn't say itself.
struct CSVLayout {
  SkyValues RadOrClouds = SkyValues::Radiation;
  float z0 = 0.1f;  // m
  char valueSep = ',', decSep = '.';
  bool header = true;                                        // the first line is one
  float measureHeightTempQspec = 2, measureHeightWind = 10;  // m
  tRadiationSurface aRadSurface = fHorizontal;
};

struct tLoadCSVRes {
  bool success = false;
  int errorInLine = -1;  // the first step in time, from 0, that is not half an hour after the one before it
};

// A series of weather near the ground, whatever file it comes from, in the year of the model clock. Every load adds to
// the steps already held. A file that can't be read raises std::runtime_error with the reason.
class tMetDataSource {
 public:
  static constexpr const char* MDXFiletype = "Meteorological Data Source";

  // The series' own file. One that is missing is read as one without steps.
  void loadFromMDX(const std::string& aFileName);
  void saveToMDX(const std::string& aFileName) const;

  // An hourly weather year, refined to half hours and closed over New Year. False, and no steps, when that gives no
  // unbroken series: two records have the same time, or there are none. What single records of an EPW file lack is
  // interpolated.
  bool loadFromEPW(const std::string& aFileName);
  bool loadFromTRY(const std::string& aFileName);

  // Measurements for every half hour, in ten fields: date, time, three values of the sky, temperature in K, relative
  // humidity, speed and direction of the wind, precipitation. No success and no errorInLine: the second line doesn't
  // have ten fields.
  tLoadCSVRes loadFromCSV(const std::string& aFilename, const CSVLayout& layout);
  static float getFloatFromString(std::string_view aString, char decSep = '.');  // -999 for an empty text

  tDataSrc fDataSource = fInvalid;
  tRadiationSurface fRadSurface = fHorizontal;
  float fMeasurementHeightWind = 0, fMeasurementHeightTempQ = 0;  // m
  float fZ0 = 0;                                                  // m; the MDX file lacks it
  SkyValues fRadOrCloudsOrNothing = SkyValues::Radiation;         // and this too
  std::optional<tEPWLocation> fEPWLocation;                       // the file of the last import
  std::optional<tTRYFile> fTRYLocation;
  std::vector<tPreImpulse> fTimesteps;

  // The header of the MDX file, written back as it was read.
  std::string fFiletype = MDXFiletype;
  int fVersion = 1, fEncryptionLevel = 6, fChkSum = -1;
};

}  // namespace quorvel
