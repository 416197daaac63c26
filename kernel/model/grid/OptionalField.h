#pragma once

#include "common/system/Field.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

// Sizes a field that the run uses for the whole grid and frees one that it does not use.
template <class T>
void SizeIf(bool inUse, Field3<T>& field) {
  if (inUse)
    field.Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  else
    field = {};
}

}  // namespace quorvel
