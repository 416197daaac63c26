#include "kernel/runcontrol/state/CpuSettings.h"

#include <algorithm>
#include <thread>

#include "kernel/runcontrol/state/ParallelFor.h"

namespace quorvel {

tQuorParallel_CPU CPUSettings;

tQuorParallel_CPU::tQuorParallel_CPU() {
  NrCoresInstalled = NrCoresAvailable = std::max(1, int(std::thread::hardware_concurrency()));
  nrCoresRequested = NrCoresAvailable;
  SetActiveCores(NrCoresAvailable);
}

void tQuorParallel_CPU::SetActiveCores(int cores) {
  if (cores > NrCoresAvailable) nrCoresRequested = cores = NrCoresAvailable;
  NrCoresActive = cores;
  UseMultiCore = cores > 1;
  NrThreadsAvailable = cores * ThreadsbyCoreSystem;
}

int ActiveThreads() { return CPUSettings.UseMultiCore ? CPUSettings.NrCoresActive : 1; }

}  // namespace quorvel
