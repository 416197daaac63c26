#pragma once

#include "kernel/model/grid/Grid.h"

namespace quorvel {

// Plain loops over the grid, in the order i, j, k; the levels run from 1.

template <class Body>
void ForEachColumn(const Body& body) {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) body(i, j);
}

template <class Body>
void ForEachCell(const Body& body) {
  ForEachColumn([&](int i, int j) {
    for (int k = 1; k <= NZ; ++k) body(i, j, k);
  });
}

}  // namespace quorvel
