#pragma once

#include <cstdint>
#include <string>

#include "common/system/DateTime.h"
#include "common/workspace/Installation.h"

namespace quorvel {

class tQvProject;

// Names, paths and identifiers of the run. Written at program start, by the console menu and by the application of the
// simulation description.
extern std::string InstallRoot;  // without a trailing separator
extern std::string SimName;
extern std::string ConfigName;
extern std::string InputFile;        // the area input
extern std::string OutputBaseName;   // begins every output file name
extern std::string SimOutputFolder;  // root of the run's output
extern std::string NodeName;
extern std::string RunID;  // keys the run history; stored in every result header
extern std::string SystemDBFile, UserDBFile;
extern std::string BannerTitle;  // first line of the start-up banner
extern std::string BuildNumberText, BuildVersionText;
extern const tQvProject* CurrentProject;

extern DateTime RunStartTime;  // in UTC; origin of the elapsed time in the log

extern bool CheckRun;  // sets the model up and writes one output, without a simulation

extern std::int64_t ViewFactorUpdateCost;  // expected cost of all view-factor updates of the run, ms

// Switches that the set-up finds out. Written by the area-input loader and the object manager.
extern bool ReceptorsActive;
extern bool ObjectsActive;
extern bool GreeningsPresent;

}  // namespace quorvel
