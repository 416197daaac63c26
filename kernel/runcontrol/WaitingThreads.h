#pragma once

#include <unistd.h>

#include <cstdlib>

namespace quorvel {

// Threads of a loop that wait for one another shall soon go to sleep: beside any other busy program, threads that spin
// make a run ten times slower. The OpenMP library reads this only when it is loaded, so the program starts anew with
// it. The first thing that a main does before it simulates.
inline void LetWaitingThreadsSleep(char** arguments) {
  if (std::getenv("OMP_WAIT_POLICY") || std::getenv("GOMP_SPINCOUNT")) return;
  setenv("GOMP_SPINCOUNT", "1000", 1);
  execv("/proc/self/exe", arguments);  // returns only when it fails; then the run is slower, not wrong
}

}  // namespace quorvel
