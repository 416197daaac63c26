#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "viewer/results/files/QDXFileSeries.h"

namespace quorvel {

struct TDataRecord {
  std::int64_t timestamp = 0;  // s
  std::string Date, Time;
  float Value = 0;
};

struct tVariableSeries {
  std::string NameVars, UnitVars, CaptionVar;
  bool Show = false;
  std::vector<TDataRecord> DataRecord = {};  // one for each file
};

// The course of every variable at one cell, or at one of its walls.
class TQuorvelDataSheet {
 public:
  std::vector<tVariableSeries> VariableSeries;
  int nrDataRecords = 0;
  std::string Name;

  int nrVariables() const { return static_cast<int>(VariableSeries.size()); }
  void GetVarlistFromQDXFile(const TQDXFile& header);
  // The variables are those of the first file. What a file doesn't give is missing; the first failure is told.
  void GetDatafromQDXfileSeries(const TQDXFileSeries& series, int i, int j, int k, int direction);
};

}  // namespace quorvel
