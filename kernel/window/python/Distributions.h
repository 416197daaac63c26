#pragma once

#include <functional>
#include <string>
#include <vector>

namespace quorvel {

struct TPythonVersion {
  std::string SysVersion;   // "3.11"
  std::string Version;      // "3.11.2"
  std::string InstallPath;  // the folder of its python3, with "/" at its end
  bool IsAnaconda = false, IsVirtualEnvironment = false;
};

// The python3 programs of the search path that answer, in its order.
std::vector<TPythonVersion> FindPythonDistributions();

// Runs pip of the distribution with the typed words as its arguments; double quotes keep words together.
void RunPip(const TPythonVersion& python, const std::string& words,
            const std::function<void(const std::string& text)>& onOutput);

}  // namespace quorvel
