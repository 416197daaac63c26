#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/results/QDXFile.h"

namespace quorvel {

// The name of a result ends in its time and its extension.
inline constexpr std::size_t StampLength = 23;
std::string WithoutStamp(const std::string& name);

// Reads a header of either kind, by its extension. False when it can't be read or describes no data that the viewer
// can hold; the header then has no data file name.
bool ReadResultHeader(TQDXFile& header, const std::string& filename);

// The day of a date dd.mm.yyyy in the real calendar, 1 January 1985 being day 1; 0 for what is no date.
int DateToDayNumber(std::string_view date);

// The headers of one simulation and one topic in a result folder.
class TQDXFileSeries {
 public:
  std::vector<TQDXFile> QDXFiles;  // by model time; those without a valid date first
  std::string rootfolder;
  bool Valid = false;

  void ClearSeries();

  // Collects the headers whose names begin with the base ID; without one, those that belong to the folder's first.
  // Outputs of special states are left out. 0, or -1 when there is none. No data file is opened.
  int ReadFolder(const std::string& folder, const std::string& baseID);
  // The series that a header belongs to; empty for contents that form none.
  void ReadSeriesOf(const TQDXFile& header);

  int GetQDXIndexinSeries(const TQDXFile& header) const;                 // -1 when it isn't there
  int GetQDXIndexinSeriesbyInfoFile(const std::string& filename) const;  // the same
  int GetMinTimeResolution() const;                                      // minutes: 10 to 120 in steps of 10
  std::vector<std::string> GetDateList() const;
};

}  // namespace quorvel
