#include "kernel/atmosphere/ColumnInit.h"

namespace quorvel {

void Init1DSimple() {}  // PENDING
void Init1DForced() {}  // PENDING
void Init1DNested() {}  // PENDING

}  // namespace quorvel
