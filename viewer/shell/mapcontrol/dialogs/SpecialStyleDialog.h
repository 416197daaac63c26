#pragma once

#include "common/legend/SpecialDefinitions.h"

namespace quorvel {

// Edits code, name and styles of one item of the special-layer legend. True after "OK".
struct TDlgSetSLDStyle {
  static bool execute(TSpecialDefinitions& item);
};

}  // namespace quorvel
