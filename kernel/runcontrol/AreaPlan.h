#pragma once

namespace quorvel {

// Draws the area in the log, one character for each column, and lists its receptors.
void WriteAreaPlan();

}  // namespace quorvel
