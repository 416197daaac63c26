#include "kernel/runcontrol/DefaultConfig.h"

#include <chrono>

#include "common/system/DateTime.h"
#include "common/system/Host.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/workspace/Installation.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"

namespace quorvel {

namespace {

// The day of the program file, without leading zeros.
std::string BuildNumber() {
  const std::chrono::year_month_day day = std::chrono::floor<std::chrono::days>(FileDateTime(ProgramFile()));
  return IntText(int(day.year())) + IntText(unsigned(day.month())) + IntText(unsigned(day.day())) + ".01";
}

}  // namespace

void InitDefaultConfig() {
  BuildNumberText = "Build number: " + BuildNumber();
  BuildVersionText = GetVersionText() + " (64bit)";
  InstallRoot = GetInstallRoot();
  SimName = "Default Config";
  ConfigName = "[Internal Defaults]";
  SimOutputFolder = PathFromText("C:\\Quorvel Results");
  OutputBaseName = "MyOutput_V4";
  NodeName = "QUORnode_" + GetLocalNodeName();
  SetInternalDefaults();
  ModelLocation = DefaultLocation();
  InputFile = InstallRoot + "/input/default.in";
}

}  // namespace quorvel
