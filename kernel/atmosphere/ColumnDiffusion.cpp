#include "kernel/atmosphere/ColumnDiffusion.h"

namespace quorvel {

double SolveDiffusion1D(int, int, const double*, const double*, const double*, double, ColumnEnd, ColumnEnd, double*) {
  return 0;
}  // PENDING
double SolveDiffusion1DSource(int, int, const double*, const double*, const double*, const double*, double, ColumnEnd,
                              ColumnEnd, double*) {
  return 0;
}  // PENDING
double SolveDiffusion1DSourceSink(int, int, const double*, const double*, const double*, const double*, const double*,
                                  double, ColumnEnd, ColumnEnd, double*) {
  return 0;
}  // PENDING
void SolveTridiagonal(const double*, const double*, const double*, const double*, int, int, double*) {}  // PENDING

}  // namespace quorvel
