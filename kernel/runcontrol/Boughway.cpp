// PENDING: the wind-sector analysis
#include "kernel/runcontrol/Boughway.h"

#include "kernel/model/Log.h"
#include "kernel/model/Settings.h"

namespace quorvel {

void RunBoughwayAnalysis() {
  if (BoughwayActive) PostLogLine("!! This version has no Boughway analysis. The run goes on without it.", fStError);
}

}  // namespace quorvel
