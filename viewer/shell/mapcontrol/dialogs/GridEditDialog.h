#pragma once

#include "viewer/map2d/page/MapLayout.h"

namespace quorvel {

// Edits the size and the label of each column and row. True after "OK", which stores the cells whose text has been
// changed, and of sizes only those above 0.
struct TfrmGridedit {
  static bool Execute(TMapLayout& layout);
};

}  // namespace quorvel
