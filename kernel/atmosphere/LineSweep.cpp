#include "kernel/atmosphere/LineSweep.h"

#include "kernel/runcontrol/state/Log.h"

namespace quorvel {

LateralEnds EndsByType(int boundaryType, const std::vector<double>& column) {
  LateralEnds ends;
  if (boundaryType == 2) ends.inflow = column.data();
  ends.cyclic = boundaryType == 3;
  return ends;
}

void WarnOfInstability(const std::string& rate, const LargestChange& largest) {
  if (largest.value > 200)
    PostLogLine("WARNING: " + rate + ">200. Instability. Max " + rate + " found at " + std::to_string(largest.i) + "," +
                    std::to_string(largest.j) + "," + std::to_string(largest.k) + " (incl. nesting grids)",
                fStWarning);
}

}  // namespace quorvel
