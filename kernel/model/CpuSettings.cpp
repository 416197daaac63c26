#include "kernel/model/CpuSettings.h"

#include <algorithm>
#include <thread>

#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"

namespace quorvel {

tQuorParallel_CPU CPUSettings;

tQuorParallel_CPU::tQuorParallel_CPU() {
  NrCoresInstalled = NrCoresAvailable = std::max(1, int(std::thread::hardware_concurrency()));
  SetActiveCores(NrCoresAvailable);
}

void tQuorParallel_CPU::SetActiveCores(int cores) {
  NrCoresActive = nrCoresRequested = std::min(cores, NrCoresAvailable);
  UseMultiCore = NrCoresActive > 1;
  NrThreadsAvailable = NrCoresActive * ThreadsbyCoreSystem;
}

void tQuorParallel_CPU::ShowSettings() const {
  const std::string line(42, '-');
  PostLogLine("*");
  for (const std::string& text :
       {line, std::string(" Quorvel Parallel Computing CPU "), line, std::string("Summary of CPU core usage ....")})
    PostLogLine(text, fSt);
  PostLogLine("  Nr CPU cores installed: " + std::to_string(NrCoresInstalled), fStSmall);
  PostLogLine("  Nr CPU threads available: " + std::to_string(ThreadsbyCoreSystem * NrCoresInstalled), fStSmall);
  PostLogLine("  Nr CPU cores used     : " + std::to_string(NrCoresActive), fStSmall);
  PostLogLine("  Nr CPU threads reserved: " + std::to_string(NrThreadsAvailable), fStSmall);
  PostLogLine(std::string(85, '-'), fStSmall);
}

int ActiveThreads() { return CPUSettings.UseMultiCore ? CPUSettings.NrCoresActive : 1; }

}  // namespace quorvel
