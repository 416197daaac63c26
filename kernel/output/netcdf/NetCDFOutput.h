#pragma once

#include <string>

namespace quorvel {

// The whole state of the model as a NetCDF file. The name has neither folder nor extension. An output that fails costs
// a line in the log and counts as a lost file.

// A file for this time alone.
void WriteNetCDFAllData(const std::string& name, const std::string& simulationTitle);

// One more record in the file of the run, which is closed in between. The first call that succeeds gives it its name.
void WriteNetCDFAllDataInOneFile(const std::string& name, const std::string& simulationTitle);
void ReleaseNetCDFWriter();  // at the end of a run

}  // namespace quorvel
