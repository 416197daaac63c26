#include "kernel/output/ResultFile.h"

#include <exception>
#include <system_error>

#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/LostFiles.h"
#include "kernel/output/OutputFolders.h"

namespace quorvel {

namespace {

std::string SkipReason;  // empty while files are written

// Without the path, so that files lost in the same way count together.
std::string ReasonOf(const std::exception& error) {
  const auto* ofSystem = dynamic_cast<const std::system_error*>(&error);
  return ofSystem ? ofSystem->code().message() : error.what();
}

enum class FileKind { Other, NetCDF };

bool Attempt(const std::string& path, const std::function<void(const std::string& path)>& write,
             FileKind kind = FileKind::Other) {
  if (!SkipReason.empty()) {
    NoteLostFile(path, SkipReason);
    return false;
  }
  try {
    write(path);
    return true;
  } catch (const std::exception& error) {
    const std::string what =
        kind == FileKind::NetCDF ? "NetCDF file " + path + ": " + ReasonOf(error) : "output file " + path;
    PostLogLine("!! Error: Could not write " + what, fStError);
    NoteLostFile(path, ReasonOf(error));
    return false;
  }
}

[[noreturn]] void RaiseMissing(const std::string& path) {
  throw std::system_error(std::make_error_code(std::errc::no_such_file_or_directory), path);
}

// The root is not made anew: with a lost drive it would come back on another one, and the results with it.
void RequireFolder(const std::string& folder) {
  if (!OutputRoot.empty() && !FolderExists(OutputRoot)) RaiseMissing(OutputRoot);
  CreateFolder(folder);
}

}  // namespace

bool WriteResultFile(const std::string& folder, const std::string& name,
                     const std::function<void(const std::string& path)>& write) {
  return Attempt(folder + "/" + SafeFileName(name), [&](const std::string& path) {
    RequireFolder(folder);
    write(path);
  });
}

void WriteNetCDFResult(const std::string& name, const std::function<void(const std::string& path)>& write) {
  const auto inItsFolder = [&](const std::string& path) {
    RequireFolder(NetCDFFolder);
    write(path);
  };
  Attempt(NetCDFFolder + "/" + SafeFileName(name), inItsFolder, FileKind::NetCDF);
}

void WriteResultLines(const std::string& folder, const std::string& name, const std::vector<std::string>& lines) {
  WriteResultFile(folder, name, [&](const std::string& path) { WriteTextLines(path, lines); });
}

void AppendToSeries(const std::string& folder, const std::string& name, const std::vector<std::string>& rows) {
  Attempt(folder + "/" + SafeFileName(name), [&](const std::string& path) {
    if (!FileExists(path)) RaiseMissing(path);
    std::string text;
    for (const std::string& row : rows) text.append(text.empty() ? "" : "\n").append(row);
    AppendTextLine(path, text);
  });
}

std::string SeriesTimeText() { return ResultText(ModelTime / 60, 2) + " " + ModelDateStr() + " " + ModelTimeStr(); }

SkippingFiles::SkippingFiles(const std::string& reason) { SkipReason = reason; }
SkippingFiles::~SkippingFiles() { SkipReason.clear(); }

}  // namespace quorvel
