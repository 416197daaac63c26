#pragma once

#include <string>

#include "kernel/model/grid/GridCell.h"

namespace quorvel {

// Pieces of the lines of the log.

std::string CellText(int i, int j, int k);  // "3,4,1"
std::string CellText(const tGridCell& cell);
std::string ColumnText(long long i, long long j);  // "3,4"

std::string Quoted(const std::string& text);

// With the fewest digits that give the number back in its own precision.
std::string ShortestText(float value);
std::string ShortestText(double value);

}  // namespace quorvel
