#pragma once

#include <functional>

namespace quorvel {

// Draws the area without its nesting border into the log, a character for each column, north at the top.
void DrawAreaMap(const std::function<char(int i, int j)>& characterOf);

// Draws the area in the log, one character for each column, and lists its receptors.
void WriteAreaPlan();

}  // namespace quorvel
