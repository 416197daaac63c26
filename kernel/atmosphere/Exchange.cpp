#include "kernel/atmosphere/Exchange.h"

namespace quorvel {

void InitK1DNeutral() {}                 // PENDING
double UpdateExchange1D() { return 0; }  // PENDING
void CalcRichardson1D() {}               // PENDING
void CalcKm1DMixingLength() {}           // PENDING
double CalcKm1DFromTKE() { return 0; }   // PENDING
void CalcKh1D() {}                       // PENDING
void CalcKE1D() {}                       // PENDING
void CalcKEps1D() {}                     // PENDING
void CopyExchange1DTo3D() {}             // PENDING
void UpdateExchange3D() {}               // PENDING
void CalcWallExchange() {}               // PENDING
void CalcMixingLength3D() {}             // PENDING

}  // namespace quorvel
