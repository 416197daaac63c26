#pragma once

#include "viewer/map2d/page/Primitives.h"

namespace quorvel {

// Shrinks the 2D map to a window of its cells, which keep their values, sizes, marks and co-ordinates.
struct TdlgCut2window {
  static bool execute();                  // to the plot area, when the user agrees; the caller redraws
  static void DoCutMap(TMapRect region);  // its corners may be in any order and outside the map
  static void DoCutMapAnimation();        // to the plot area, step by step
};

}  // namespace quorvel
