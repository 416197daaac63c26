#include "kernel/atmosphere/Temperature.h"

namespace quorvel {

void InitTemperature3D() {}                          // PENDING
void UpdateTemperature(double) {}                    // PENDING
void SetLateralBoundaryT() {}                        // PENDING
void CalcReferenceTProfile() {}                      // PENDING
void SaveTSnapshot() {}                              // PENDING
double GetTAtCell(const tGridCell&) { return 293; }  // PENDING

}  // namespace quorvel
