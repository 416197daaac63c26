#include "kernel/runcontrol/Panic.h"

#include <string>

#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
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

}  // namespace

void ReportAndResetSurface(const FailedSearch& search) {
  if (search.impossible) {
    PostLogLine(
        "!! Error in T0 prognose in [" + std::to_string(search.i) + "," + std::to_string(search.j) + "]: Invalid T0 $$",
        fStError);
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

}  // namespace quorvel
