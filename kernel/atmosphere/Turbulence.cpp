#include "kernel/atmosphere/Turbulence.h"

namespace quorvel {

double TurbRelaxFactor = TurbRelaxFactorStart;

void InitTurbulence3D() {}                                         // PENDING
void CalcTurbulence3D(double) {}                                   // PENDING
void UpdateTurbulence(double) {}                                   // PENDING
double CalcWallTke(double, double, double, double) { return 0; }   // PENDING
double CalcWallEpsZ(double, double, double, double) { return 0; }  // PENDING
void SetLateralBoundaryE() {}                                      // PENDING
void SetLateralBoundaryEps() {}                                    // PENDING

}  // namespace quorvel
