#pragma once

#include <functional>
#include <string>
#include <vector>

namespace quorvel {

// Calls write(path) for a file of the results, in a folder that is made when it is missing. A failure costs this file
// alone: the log names it, it counts as lost, and the run goes on. Returns whether the file was written.
bool WriteResultFile(const std::string& folder, const std::string& name,
                     const std::function<void(const std::string& path)>& write);
// The same in the folder of the NetCDF files, where the log also tells the reason.
void WriteNetCDFResult(const std::string& name, const std::function<void(const std::string& path)>& write);
// The same for a text table.
void WriteResultLines(const std::string& folder, const std::string& name, const std::vector<std::string>& lines);

// Adds rows to a series that has been begun with its header lines. Failures as above.
void AppendToSeries(const std::string& folder, const std::string& name, const std::vector<std::string>& rows);

// How a row of the series of buildings, plants and objects begins: minutes of the run, date and time.
std::string SeriesTimeText();

// While one with a reason lives, the routines above write and log nothing: their files count as lost for that reason.
class SkippingFiles {
 public:
  explicit SkippingFiles(const std::string& reason);
  ~SkippingFiles();
  SkippingFiles(const SkippingFiles&) = delete;
  SkippingFiles& operator=(const SkippingFiles&) = delete;
};

}  // namespace quorvel
