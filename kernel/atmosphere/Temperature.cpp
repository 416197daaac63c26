#include "kernel/atmosphere/Temperature.h"

namespace quorvel {

void InitTProfile1D() {}                             // PENDING
double GetMeanForcedT() { return 293; }              // PENDING
void CalcLwCooling1D() {}                            // PENDING
double CalcT1D(double) { return 0; }                 // PENDING
void InitTemperature3D() {}                          // PENDING
void UpdateTemperature(double) {}                    // PENDING
void SetLateralBoundaryT() {}                        // PENDING
void CalcReferenceTProfile() {}                      // PENDING
void SaveTSnapshot() {}                              // PENDING
double GetTAtCell(const tGridCell&) { return 293; }  // PENDING

}  // namespace quorvel
