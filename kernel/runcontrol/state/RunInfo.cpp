#include "kernel/runcontrol/state/RunInfo.h"

namespace quorvel {

std::string InstallRoot, SimName, ConfigName, InputFile, OutputBaseName, SimOutputFolder, NodeName, RunID;
std::string SystemDBFile, UserDBFile, BuildNumberText, BuildVersionText, ProductBanner;
const tQvProject* CurrentProject = nullptr;
DateTime RunStartTime;
bool ReceptorsActive = false, ObjectsActive = false, GreeningsPresent = false;

}  // namespace quorvel
