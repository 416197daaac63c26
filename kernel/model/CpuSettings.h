#pragma once

namespace quorvel {

// How many processor cores the parallel loops of the kernel use.
class tQuorParallel_CPU {
 public:
  tQuorParallel_CPU();

  // Takes what the computer has when more is asked for.
  void SetActiveCores(int cores);
  void ShowSettings() const;  // logs the summary

  bool UseMultiCore = false;
  int NrCoresActive = 1;
  int NrCoresInstalled = 1;
  int NrCoresAvailable = 1;
  int ThreadsbyCoreSystem = 1;
  int NrThreadsAvailable = 1;
  int nrCoresRequested = 1;
};

extern tQuorParallel_CPU CPUSettings;

}  // namespace quorvel
