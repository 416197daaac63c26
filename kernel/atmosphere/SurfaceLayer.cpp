#include "kernel/atmosphere/SurfaceLayer.h"

namespace quorvel {

double CalcKmStabUV(double, double, double, double, double, double) { return 0.01; }  // PENDING
double CalcKmStab(double, double, double, double, double) { return 0.01; }            // PENDING
double CalcKhStab(double, double, double, double, double) { return 0.01; }            // PENDING
double CalcKmNeutralUV(double, double, double, double) { return 0.01; }               // PENDING
double CalcKmNeutral(double, double, double) { return 0.01; }                         // PENDING
double CalcKhNeutral(double, double, double) { return 0.01; }                         // PENDING
double CalcKFreeConvection(double, double, double, double) { return 0.001; }          // PENDING
double CalcUStarFromK(double, double, double, double) { return 1e-5; }                // PENDING
double CalcUStarLog(double, double, double, double) { return 0; }                     // PENDING

}  // namespace quorvel
