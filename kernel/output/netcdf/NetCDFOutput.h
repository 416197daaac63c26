#pragma once

#include <string>

#include "common/results/QDXFile.h"

namespace quorvel {

// The whole state of the model as a NetCDF file. The name has neither folder nor extension. An output that fails costs
// a line in the log and counts as a lost file.

// A file for this time alone.
void WriteNetCDFAllData(const std::string& name, const std::string& simulationTitle);

// One more record in the file of the run, which is closed in between. The first call that succeeds gives it its name.
// The last output of a run may fall on the time of the regular one before it. It then replaces that record, as it does
// the other files, because readers need times that rise.
void WriteNetCDFAllDataInOneFile(const std::string& name, const std::string& simulationTitle, tSimFileState state);
void ReleaseNetCDFWriter();  // at the end of a run

}  // namespace quorvel
