#include "kernel/output/LostFiles.h"

#include <map>

#include "common/text/Numbers.h"

namespace quorvel {

namespace {

std::map<std::string, std::string> ReasonOfFile;

}  // namespace

void NoteLostFile(const std::string& path, const std::string& reason) { ReasonOfFile.emplace(path, reason); }

int LostFileCount() { return static_cast<int>(ReasonOfFile.size()); }

std::vector<std::string> LostFilesReport() {
  if (ReasonOfFile.empty()) return {};
  std::map<std::string, int> filesOfReason;
  for (const auto& [path, reason] : ReasonOfFile) ++filesOfReason[reason];
  std::vector<std::string> lines{"!! Result files that are missing or incomplete: " + IntText(LostFileCount())};
  for (const auto& [reason, files] : filesOfReason) lines.push_back("!! " + IntText(files, 6) + ": " + reason);
  return lines;
}

void ForgetLostFiles() { ReasonOfFile.clear(); }

}  // namespace quorvel
