// PENDING: isoprene
#include "kernel/surfaces/Isoprene.h"

namespace quorvel {

float GetIsopreneFluxPerHour(int, int, int) { return 0; }
float GetIsopreneFluxPerSecond(int, int, int) { return 0; }

}  // namespace quorvel
