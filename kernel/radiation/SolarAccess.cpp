#include "kernel/radiation/SolarAccess.h"

namespace quorvel {

// PENDING
void CalcSolarAccessDay(DateTime) {}
void CalcSolarAccessYear() {}
void CalcSolarAccessReceptors() {}

}  // namespace quorvel
