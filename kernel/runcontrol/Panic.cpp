#include "kernel/runcontrol/Panic.h"

#include <algorithm>
#include <string>

#include "common/system/Host.h"
#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/Output.h"
#include "kernel/surfaces/soil/SurfaceBalance.h"

namespace quorvel {

bool PanicWritten = false;

namespace {

void WritePanicDump() {
  if (PanicWritten) {
    PostLogLine("!! (No new files produced now)", fStError);
    return;
  }
  PostLogLine("!! In order to locate the problem, I am writing a panic dump of the recent model state", fStError);
  PostLogLine("!! I will call it \"PANIC\". Please have a look at it in the normal output folders...", fStError);
  WriteOutputFiles(SimName, " ##PANIC##", fsPanicDump);
  PanicWritten = true;
}

constexpr double UnstableChange = 200;

// What has gone wrong; empty when nothing has. A change that is not finite counts as infinite.
std::string Trouble() {
  if (IsWindUnstable()) return "The wind field has become unstable.";
  if (std::max({MaxDeltaT, MaxDeltaQ, MaxDeltaCO2}) > UnstableChange)
    return "The temperature, the humidity or the CO2 field has become unstable.";
  if (!NotFiniteResult.empty()) return "The results hold a value that is not finite, first in: " + NotFiniteResult;
  return "";
}

}  // namespace

void ReportAndResetSurface(const FailedSearch& search) {
  if (search.impossible) {
    PostLogLine("!! Error in T0 prognose in [" + ColumnText(search.i, search.j) + "]: Invalid T0 $$", fStError);
    PostLogLine("!! I am resetting to reference temperature and q0=7.0. Maybe this solves the problem...", fStError);
    PostLogLine("!! However, this is normaly the beginning of the end of this simulation.", fStError);
    WritePanicDump();
    ResetSurface(search.i, search.j);
  }
  if (search.givenUp) PostLogLine("!! Problem: Max iterations for t_soil[0] reached", fStError);
}

void DumpUnstableWind() {
  PostLogLine("!! ERROR: Initiating Wind speed got unstable !!", fStError);
  PostLogLine("          Within the 10 s of init, the changes of (u,v,w) raised critically  ", fStError);
  PostLogLine("          The init was canceled and a _PANIC_ dump was written! ", fStError);
  WriteOutputFiles(SimName, "PANIC DUMP WIND", fsPanicDump);
}

bool StopsInPanic() {
  const std::string trouble = Trouble();
  if (trouble.empty()) return false;
  WriteOutputFiles(SimName, "##PANIC##", fsPanicDump);
  PanicWritten = true;
  ShowMessage(SimName + ": " + trouble +
              "\nThis is critical in the main loop.\n"
              "I have written a \"PANIC\" dump of the latest field to disc.\n"
              "Explore this file to have an idea, where the problem happened.\n"
              "I will stop now.\n"
              "Suggestion: Have a look at the PANIC-dump to identify the problem !\n"
              "Also it might help to decrease the timestep used in the QuorGuide Timestep section\n"
              "(see Quorvel knowledgebase topic #13)");
  return true;
}

}  // namespace quorvel
