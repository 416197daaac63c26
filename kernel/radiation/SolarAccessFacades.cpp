#include "kernel/radiation/SolarAccess.h"

namespace quorvel {

// PENDING
void CalcSolarAccessFacadesDay(DateTime) {}
void CalcSolarAccessFacadesYear() {}

}  // namespace quorvel
