#include "viewer/results/explorer/QuorvelDataSheet.h"

#include "common/system/DateTime.h"
#include "viewer/results/files/QuorvelDatafile.h"

namespace quorvel {

void TQuorvelDataSheet::GetVarlistFromQDXFile(const TQDXFile& header) {
  if (header.numberVars == 0) return;
  VariableSeries.clear();
  nrDataRecords = 0;
  Name = header.SimBaseID.empty() ? "Workfile" : header.SimBaseID;
  for (int v = 0; v < header.numberVars; ++v)
    VariableSeries.push_back(
        {header.nameVars[v], header.UnitVars[v], header.nameVars[v] + " (" + header.UnitVars[v] + ")"});
}

void TQuorvelDataSheet::GetDatafromQDXfileSeries(const TQDXFileSeries& series, int i, int j, int k, int direction) {
  if (series.QDXFiles.empty() || series.QDXFiles.front().numberVars == 0) return;
  GetVarlistFromQDXFile(series.QDXFiles.front());
  nrDataRecords = static_cast<int>(series.QDXFiles.size());

  TQuorvelDatafile reader;
  for (const TQDXFile& header : series.QDXFiles) {
    reader.associatedQDXFile = header;
    if (header.filetype == 3)
      reader.GetDataPointValuesFacades(i, j, k, direction);
    else
      reader.GetDataPointValues(i, j, k);
    std::vector<float>& values = reader.PointDataSelection.Value;
    values.resize(VariableSeries.size(), MissingValue);
    const bool dated = ReadDateTime(header.simdate, header.simtime).has_value();
    const std::int64_t seconds = dated ? header.CalendarSeconds() : header.TimeInfo.timevalue;
    for (int v = 0; v < nrVariables(); ++v)
      VariableSeries[v].DataRecord.push_back({seconds, header.simdate, header.simtime, values[v]});
  }
}

}  // namespace quorvel
