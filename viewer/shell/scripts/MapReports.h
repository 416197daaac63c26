#pragma once

#include "viewer/shell/scripts/ScriptTerminal.h"

namespace quorvel {

// They raise std::runtime_error when the map is a scene, whose 2D layers nobody sees.

// Statistics of the map's data layer, without cells that are missing or marked 1 or 2 in the special layer.
void AnalyseMap(ScriptTerminal& output);
// The same for the masked cells, or for all others.
void AnalyseMask(ScriptTerminal& output, bool outside);
// Replaces the output by a table of the masked cells. It counts them from 1.
void ListSpecials(ScriptTerminal& output);

}  // namespace quorvel
