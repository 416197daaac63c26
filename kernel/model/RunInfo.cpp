#include "kernel/model/RunInfo.h"

namespace quorvel {

std::string InstallRoot, SimName, ConfigName, InputFile, OutputBaseName, SimOutputFolder, NodeName, RunID;
std::string SystemDBFile, UserDBFile, BannerTitle, BuildNumberText, BuildVersionText;
const tQvProject* CurrentProject = nullptr;
DateTime RunStartTime;
bool CheckRun = false;
std::int64_t ViewFactorUpdateCost = 0;
bool ReceptorsActive = false, ObjectsActive = false, GreeningsPresent = false;

}  // namespace quorvel
