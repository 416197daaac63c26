// PENDING: CO2 transport
#include "kernel/pollutants/CO2Transport.h"

namespace quorvel {

void InitCO2Concentration() {}
void CalcCO2Transport(double) {}

}  // namespace quorvel
