#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace quorvel {

enum tSimFileState { fsNormal, fsCheck, fsInitialisation, fsPanicDump };

enum tSimFileContent {
  fcUnknown,
  fcAtmosphere,
  fcSurface,
  fcSoil,
  fcPollutants,
  fcHumitor,
  fcVegetation,
  fcFacade,
  fcSolarAccess,
  fcFacadeStatic,
  fcFacadeSolarAccess,
  fcRadiation,
  fcZadiRuzev,
  fcRuzazedu,
  fcFrondel,
  fcNestingData,
  fcBoughwayGridding,
  fcBoughwayWindSectors
};

// Seconds from the time stamp _HH.MM.SS_DD.MM.YYYY at the end of an old file's name, months of 30 days and no year.
std::int64_t FileStampToSeconds(std::string_view filename);

struct TTimeInfo {
  std::int64_t timevalue = 0;  // s; orders the files of a simulation within one year
};

// The header of a result: describes the data file of the same name. The data file is a plain sequence of 32-bit
// floats: in a facade file first the object code of every cell, then variable after variable, each with k outermost,
// then j, then i, and DataPerVariable values a cell. -999 marks cells without data.
class TQDXFile {
 public:
  std::string DataFilename;     // .QDT
  std::string InfoFilename;     // .QDX, or .QDI of an older version
  std::uint8_t filetype = 255;  // 1 two-dimensional, 2 three-dimensional, 3 facades, 5 Boughway, 255 unknown
  tSimFileContent fileContent = fcUnknown;
  int fileversion = 0;  // of an imported old header
  bool canBuiltTimeSeries = false;
  std::string SimBaseID;  // base name of the output without time stamp
  tSimFileState SimFileState = fsNormal;
  int SpatialDimensions = 0;  // 2 or 3
  int GridsI = 0, GridsJ = 0, GridsK = 0;
  std::vector<float> sizedx, sizedy, sizedz;  // m, of every column, row and layer
  int numberVars = 0;
  int DataPerVariable = 1;  // 3 for facades: walls facing x, y and z
  // Writers give names with their unit in brackets, "Wind Speed (m/s)"; readers split them.
  std::vector<std::string> nameVars, UnitVars;
  bool zZeroAtTop = false;  // the data file begins with the top layer
  std::string Title;
  std::string simdate, simtime;  // DD.MM.YYYY, HH.MM.SS
  TTimeInfo TimeInfo;
  std::string projectname;
  std::string Modelversion;  // product banner of the program that wrote the file
  std::string SimGUID;       // the run's identifier
  float Georef_Lat = 0, Georef_Lon = 0;
  int GeorefXY_UTMZone = -1;         // -1 unknown
  float Georef_x = 0, Georef_y = 0;  // m
  std::string Locationname;
  float ModelRotation = 0;   // degrees
  float Sunposition = -999;  // azimuth in degrees; -999 when the sun is down or unknown
  float WindInflow = -999;   // degrees, relative to the grid; -999 unknown

  void WriteFile(const std::string& filename) const;  // the header; the caller writes the data file

  // 0; -1 not a header of this kind; -2 the file is gone. A failure leaves the other values as they were.
  int ReadFile(const std::string& filename);
  int ImportQDIFile(const std::string& filename);  // headers of older versions

  std::int64_t GetLayerSize() const;           // values of one variable
  std::int64_t GetVariableStart(int v) const;  // index of the first value of variable v, counted from 1

  // True calendar seconds of simdate and simtime: what files are ordered by. The smallest value without a valid date.
  std::int64_t CalendarSeconds() const;
};

// Parts the texts "Wind Speed (m/s)" of the variables into names and units.
void SplitNamesAndUnits(std::vector<std::string>& names, std::vector<std::string>& units);

}  // namespace quorvel
