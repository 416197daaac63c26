#include "kernel/setup/description/ApplyDescription.h"

#include <optional>
#include <string>

#include "common/system/DateTime.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/workspace/Installation.h"
#include "common/workspace/Workspace.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"
#include "kernel/setup/area/AreaInput.h"
#include "kernel/setup/description/SectionAppliers.h"
#include "kernel/setup/description/VOZOFile.h"

namespace quorvel {

std::string FaultyFile;

namespace {

constexpr double LeastRoughness = 0.001;  // m

std::string ProjectFolder(const std::string& descriptionFile) {
  return CurrentProject ? CurrentProject->AbsolutePath() : FolderOf(descriptionFile);
}

void RejectVersion(const std::string& file) {
  PostLogLine("****** Format Error ********", fStError);
  PostLogLine("The simulation file " + file + " is in an old or invalid format!", fStError);
  PostLogLine("You need to check & update the file in order to use it with this version of Quorvel!", fStError);
}

std::string OutputFolderOf(const tVOZOFile& description) {
  const std::string& file = description.fFileName;
  return description.fOutDir.empty() ? WithExtension(file, "") + "_output"
                                     : PathInFolder(ProjectFolder(file), description.fOutDir);
}

// The clock runs in a year without a leap day.
bool SetClock(const std::string& date, const std::string& time) {
  const bool leapDay = date.substr(0, 2) == "29" && date.size() > 5 && ReadInt(date.substr(3, 2)) == 2;
  const int year = date.size() > 6 ? ReadInt(date.substr(6)) : 0;
  const auto start = ReadDateTime((leapDay ? "28.02." : date.substr(0, 6)) + IntText(ClockYear),
                                  time.size() == 5 ? time + ":00" : time);  // the seconds may be missing
  if (!start || year < 1) {
    PostLogLine("!! The simulation can't start on \"" + date + "\" at \"" + time + "\": no valid date and time.",
                fStError);
    return false;
  }
  if (leapDay) PostLogLine("** The model clock has no 29 February: the simulation starts on 28 February. **");
  ModelYear = year;
  ModelDateTime = SimStartDateTime = *start;
  return true;
}

void SetPeriod(int hours) {
  if (hours < 1)
    PostLogLine("** The simulation lasts " + IntText(hours) + " hours: it ends right after its start. **", fStWarning);
  SimHours = hours;
  TotalSimTime = hours * 3600.0;
  SimEndDateTime = AddSeconds(ModelDateTime, TotalSimTime);
  OutputInterval = 3600;
}

void SetInflow(const tVOZOFile& description) {
  WindSpeed = description.fWindSpeed;
  WindDir = description.fWindDir;
  RoughnessLength = Rounded(description.fz0);
  if (RoughnessLength < LeastRoughness) {
    RoughnessLength = LeastRoughness;
    PostLogLine("** z0 for wind is invalid (smaller 0.001), Replaced by 0.001 by Quorvel !!", fStError);
  }
  Temp2500m = description.fT_H;
  SpecHum2500m = description.fQ_H;
  RelHum2m = description.fQ_2m;
}

template <class Section>
void ApplyIfGiven(const std::optional<Section>& section, void (*apply)(const Section&)) {
  if (section) apply(*section);
}

enum class Drive { Simple, Full, Nested };

// The last kind of a file counts. A nesting is switched on only when its data cover the run.
void SetDrive(Drive drive) {
  LBCTypeTQ = LBCTypeTKE = drive == Drive::Nested ? NestedBorders : ForcedBorders;
  SimpleForcing = drive == Drive::Simple;
  FullForcing = drive == Drive::Full;
  NestingActive = false;
}

// Keeps the first file that stands in the way of the run. A file that is not there is a fault of the description.
void Blame(const tVOZOFile& description, const std::string& name) {
  const std::string path = FileOfProject(name, description.fFileName);
  if (FaultyFile.empty()) FaultyFile = FileExists(path) ? path : description.fFileName;
}

// Files are read only while nothing stands in the way.
void ApplyForcing(const tVOZOFile& description) {
  if (description.fSimpleFoSection) {
    SetDrive(Drive::Simple);
    ApplySimpleFoSection(*description.fSimpleFoSection);
  }
  if (description.fFullFoSection) {
    SetDrive(Drive::Full);
    if (FaultyFile.empty() && !ApplyFullFoSection(*description.fFullFoSection, description.fFileName))
      Blame(description, description.fFullFoSection->fFileName);
  }
  if (description.fNestingSection) {
    SetDrive(Drive::Nested);
    if (FaultyFile.empty() && !ApplyNestingSection(*description.fNestingSection, description.fFileName))
      Blame(description, description.fNestingSection->fFileName);
  }
}

void LogDrive() {
  if (SimpleForcing)
    PostLogLine("** Enabled SimpleForcing for T and q. Reading values... **");
  else if (FullForcing)
    PostLogLine("** Enabled FullForcing. Reading values... **");
  else if (NestingActive)
    PostLogLine("** Enabled Nesting. Reading values... **");
}

}  // namespace

std::string FileOfProject(const std::string& name, const std::string& descriptionFile) {
  return PathInFolder(ProjectFolder(descriptionFile), name);
}

bool ApplyVOZOFile(const tVOZOFile& description) {
  const std::string& file = description.fFileName;
  PostLogLine("*");
  PostLogLine("%% Parsing: \"" + file + "\" ...");
  FaultyFile.clear();
  SetInternalDefaults();
  ModelLocation = DefaultLocation();
  if (description.fVersion < 1) {
    RejectVersion(file);
    FaultyFile = file;
    return false;
  }

  SimName = description.fSimName;
  InputFile = FileOfProject(description.fINXFileName, file);
  if (!LoadAreaInputFile(InputFile)) Blame(description, description.fINXFileName);
  OutputBaseName = SafeFileName(description.fFilebaseName);
  SimOutputFolder = OutputFolderOf(description);
  if (!SetClock(description.fStartDate, description.fStartTime) && FaultyFile.empty()) FaultyFile = file;
  SetPeriod(description.fSimDuration);
  SetInflow(description);

  ApplyIfGiven(description.fTimingSection, ApplyTimingSection);
  ApplyIfGiven(description.fSoilSection, ApplySoilSection);
  ApplyIfGiven(description.fTurbulenceSection, ApplyTurbulenceSection);
  ApplyIfGiven(description.fLBCSection, ApplyLBCSection);
  ApplyForcing(description);
  ApplyIfGiven(description.fFacadeSection, ApplyFacadeSection);
  ApplyIfGiven(description.fSourcesSection, ApplySourcesSection);
  LogDrive();
  ApplyIfGiven(description.fTimeStepsSection, ApplyTimeStepsSection);
  ApplyIfGiven(description.fOutputSection, ApplyOutputSection);
  ApplyIfGiven(description.fCloudSection, ApplyCloudSection);
  ApplyIfGiven(description.fBackgroundSection, ApplyBackgroundSection);
  ApplyIfGiven(description.fSolarAdjustSection, ApplySolarAdjustSection);
  ApplyIfGiven(description.fBuildingSection, ApplyBuildingSection);
  ApplyIfGiven(description.fRuzazEduSection, ApplyRuzazEduSection);
  ApplyIfGiven(description.fRadSchemeSection, ApplyRadiationSchemeSection);
  ApplyIfGiven(description.fParallelSection, ApplyParallelSection);
  ApplyIfGiven(description.fSORSection, ApplySORSection);
  ApplyIfGiven(description.fInflowAvgSection, ApplyInflowAvgSection);
  if (description.fVellomarisSection) ApplyVellomarisSection(*description.fVellomarisSection, file);
  if (description.fCoolingDevSection) ApplyCoolingDevSection(*description.fCoolingDevSection, file);
  ApplyIfGiven(description.fTThreadSection, ApplyTThreadSection);
  ApplyIfGiven(description.fPlantModelSection, ApplyPlantModelSection);
  ApplyIfGiven(description.fBoughwaySection, ApplyBoughwaySection);
  return FaultyFile.empty();
}

}  // namespace quorvel
