#include "kernel/radiation/SunPosition.h"

namespace quorvel {

// PENDING
tSunVector CalcSunPosition(DateTime) { return {}; }
double CalcIncidenceAngleTilted(double, double) { return 0; }
double CalcCosIncidenceTilted(int, int) { return 0; }

}  // namespace quorvel
