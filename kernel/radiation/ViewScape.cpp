#include "kernel/radiation/ViewScape.h"

namespace quorvel {

void CalcViewFactorsReceptors() {}  // PENDING

}  // namespace quorvel
