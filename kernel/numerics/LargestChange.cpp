#include "kernel/numerics/LargestChange.h"

#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"

namespace quorvel {

void WarnOfInstability(const std::string& rate, const LargestChange& largest) {
  if (largest.value <= 200) return;
  PostLogLine("WARNING: " + rate + ">200. Instability. Max " + rate + " found at " +
                  CellText(largest.i, largest.j, largest.k) + " (incl. nesting grids)",
              fStWarning);
}

}  // namespace quorvel
