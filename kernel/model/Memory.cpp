#include "kernel/model/Memory.h"

#include <algorithm>
#include <fstream>
#include <initializer_list>
#include <limits>
#include <string>

namespace quorvel {

namespace {

// The sum of some entries of a system file with a name and a number in each line.
double SumOfEntries(const char* file, std::initializer_list<std::string> names) {
  double sum = 0;
  std::ifstream entries(file);
  std::string name, unit;
  for (double value; entries >> name >> value; std::getline(entries, unit))
    if (std::find(names.begin(), names.end(), name) != names.end()) sum += value;
  return sum;
}

}  // namespace

double AvailableMemory() {
  double available = SumOfEntries("/proc/meminfo", {"MemAvailable:", "SwapFree:"}) * 1024;
  if (available == 0) available = std::numeric_limits<double>::max();  // unknown

  double limit;
  std::ifstream container("/sys/fs/cgroup/memory.max");
  if (!(container >> limit)) return available;
  return std::min(available, limit - SumOfEntries("/sys/fs/cgroup/memory.stat", {"anon"}));
}

}  // namespace quorvel
