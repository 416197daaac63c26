#include "kernel/atmosphere/MoistAir.h"

namespace quorvel {

double CalcQSat(double) { return 14; }                           // PENDING
double CalcESat(double) { return 23; }                           // PENDING
double QToVapourPressure(double q) { return q / 611.2 * 1013; }  // PENDING
double CalcTdew(double, double T) { return T; }                  // PENDING
double CalcLatentHeat(double) { return 2.45e6; }                 // PENDING
double CalcVapourDiffusivity(double) { return 2.5e-5; }          // PENDING

}  // namespace quorvel
