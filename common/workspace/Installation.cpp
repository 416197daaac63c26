#include "common/workspace/Installation.h"

#include "common/system/Host.h"
#include "common/system/Paths.h"

namespace quorvel {

namespace {

std::string Banner(const std::string& version, const std::string& season) {
  return "QUORVEL® V" + version + " " + season + ", simulation of urban micro-climate in three dimensions";
}

std::string versionText = "4.4.6";

}  // namespace

std::string ProductBanner = Banner(versionText, "Summer21");

std::string GetInstallRoot() { return FolderOf(FolderOf(ProgramFile())); }
std::string GetSysBasedataFolder() { return GetInstallRoot() + "/sys.basedata"; }
std::string GetSysUserdataFolder() { return GetInstallRoot() + "/sys.userdata"; }

std::string GetLocalNodeName() { return "localmachine"; }

TLocation DefaultLocation() {
  return {.Name = "Northern Coast",
          .latitude = 53,
          .longitude = 7,
          .timezoneLongitude = 15,
          .altitude = 0,
          .NameTimeZone = "CET/ UTC+1"};
}

std::string GetVersionText() { return versionText; }

void SetProgramVersion(const std::string& version, const std::string& season) {
  versionText = version;
  ProductBanner = Banner(version, season);
}

}  // namespace quorvel
