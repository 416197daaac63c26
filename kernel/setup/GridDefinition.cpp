#include "kernel/setup/GridDefinition.h"

namespace quorvel {

bool GridValid = true;
double ModelTop3D = 0;

// PENDING
void DefineModelGrid() {}
void Find2mLevel() {}

}  // namespace quorvel
