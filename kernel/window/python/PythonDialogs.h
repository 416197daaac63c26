#pragma once

#include "kernel/window/python/Distributions.h"

namespace quorvel {

// Two dialogs for a program that links Python. The kernel itself opens neither.

struct TDlgSelectPython {
  static int SelectDistribution(const std::vector<TPythonVersion>& distributions);  // its index, -1 for none
};

struct TdlgRunPip {
  static void Execute_PIPShell(const TPythonVersion& localPythonEnv);
};

}  // namespace quorvel
