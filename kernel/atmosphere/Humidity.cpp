#include "kernel/atmosphere/Humidity.h"

namespace quorvel {

void InitQProfile1D() {}                           // PENDING
double CalcQ1D(double) { return 0; }               // PENDING
void CopyQ1DTo3D() {}                              // PENDING
void UpdateHumidity(double) {}                     // PENDING
void SetLateralBoundaryQ() {}                      // PENDING
double GetQAtCell(const tGridCell&) { return 7; }  // PENDING

}  // namespace quorvel
