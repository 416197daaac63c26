#pragma once

#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// Puts values into a 2D layer as the page shows them: row by row from the top.
inline void SetRows(Field2<float>& grid, const std::vector<std::vector<float>>& rows) {
  for (int j = 0; j < std::ssize(rows); ++j)
    for (int i = 0; i < std::ssize(rows[j]); ++i) grid(i, j) = rows[j][i];
}

}  // namespace quorvel
