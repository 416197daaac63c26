#include "kernel/numerics/LargestChange.h"

#include <sstream>

#include "kernel/model/Log.h"

namespace quorvel {

void WarnOfInstability(const std::string& rate, const LargestChange& largest) {
  if (largest.value <= 200) return;
  std::ostringstream text;
  text << "WARNING: " << rate << ">200. Instability. Max " << rate << " found at " << largest.i << "," << largest.j
       << "," << largest.k << " (incl. nesting grids)";
  PostLogLine(text.str(), fStWarning);
}

}  // namespace quorvel
