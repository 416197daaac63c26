#include "kernel/runcontrol/reports/LogPage.h"

#include <filesystem>
#include <system_error>

#include "common/system/Files.h"
#include "common/workspace/Installation.h"

namespace quorvel {

namespace {

std::string page;  // of the run

}  // namespace

void CreateHtmlLog(const std::string& runID) try {
  const std::string folder = GetInstallRoot() + "/sys.workbench/" + runID;
  page = folder + "/" + runID + ".logfile.html";
  std::error_code ignored;  // the workbench itself is never made: without it there are no pages
  std::filesystem::create_directory(folder, ignored);
  WriteTextLines(page, {});
  std::filesystem::create_directory(folder + "/img", ignored);
  AppendHtmlTemplate("header.html");
  AppendHtmlTemplate("basefiles.html");
} catch (const std::system_error&) {
}

void AppendHtmlTemplate(const std::string& name) try {
  const auto lines = ReadTextLines(GetSysBasedataFolder() + "/html_elements/templates/" + name);
  if (!lines) return;
  for (const std::string& line : *lines) AppendTextLine(page, line);
} catch (const std::system_error&) {
}

}  // namespace quorvel
