#include "kernel/atmosphere/Humidity.h"

namespace quorvel {

void UpdateHumidity(double) {}                     // PENDING
void SetLateralBoundaryQ() {}                      // PENDING
double GetQAtCell(const tGridCell&) { return 7; }  // PENDING

}  // namespace quorvel
