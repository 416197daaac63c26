#pragma once

namespace quorvel {

// Draws the area in the log, one character for each column, and lists its receptors.
void WriteAreaPlan();

// The same with the columns of the emission sources.
void LogSourceMap();

}  // namespace quorvel
