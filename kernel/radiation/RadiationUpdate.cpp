#include "kernel/radiation/RadiationUpdate.h"

namespace quorvel {

void ActRadiation(DateTime) {}  // PENDING

}  // namespace quorvel
