// PENDING: the wind-sector analysis
#include "kernel/runcontrol/Boughway.h"

#include "kernel/runcontrol/state/Log.h"
#include "kernel/runcontrol/state/Settings.h"

namespace quorvel {

void RunBoughwayAnalysis() {
  if (BoughwayActive) PostLogLine("!! This version has no Boughway analysis. The run goes on without it.", fStError);
}

}  // namespace quorvel
