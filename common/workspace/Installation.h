#pragma once

#include <string>

#include "common/workspace/Location.h"

namespace quorvel {

std::string GetInstallRoot();  // the folder above the program's own
std::string GetSysBasedataFolder();
std::string GetSysUserdataFolder();

std::string GetLocalNodeName();
TLocation DefaultLocation();

// The version of the running program. The kernel's stands from the start; other programs set theirs first of all.
std::string GetVersionText();      // "4.4.6"
extern std::string ProductBanner;  // shown at start-up and stored in every result header
void SetProgramVersion(const std::string& version, const std::string& season);

}  // namespace quorvel
