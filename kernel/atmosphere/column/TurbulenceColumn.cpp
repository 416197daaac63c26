#include <algorithm>
#include <cmath>

#include "common/system/Hypot.h"
#include "kernel/atmosphere/column/WindColumn.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/model/Constants.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/ColumnDiffusion.h"
#include "kernel/numerics/SurfaceLayer.h"

namespace quorvel {

namespace {

std::vector<double> Source1D, Sink1D;  // of the inner levels

double Cube(double x) { return x * x * x; }

double SurfaceUStar() { return std::sqrt(Km1D[0] * Hypot2D(U1D[1], V1D[1]) / (DZ[1] / 2)); }

// Production of E by buoyancy; negative in stable air.
double Buoyancy(int k) {
  const double below = k > 1 ? (T1D[k - 1] + T1D[k]) / 2 : T1D[1];
  const double above = (T1D[k] + T1D[k + 1]) / 2;
  return -Gravity * ThermalExpansion * Kh1D[k] * (above - below) * RDZ[k];
}

// Only unstable air produces turbulence.
double Production(double buoyancy) { return BuoyancyProdFactor * MaxOfTwo(0, static_cast<float>(buoyancy)); }

// For the dissipation the gradient next to the surface follows from the surface's exchange coefficient.
double ShearSquaredForEps(int k) {
  if (k > 1) return ShearSquared1D(k);
  const double distance = DZ[1] / 2;
  const auto gradient = [=](double wind) { return CalcUStarFromK(Km1D[0], distance, wind, 0) / (KappaVK * distance); };
  const double dudz = gradient(U1D[1]), dvdz = gradient(V1D[1]);
  return dudz * dudz + dvdz * dvdz;
}

}  // namespace

double DissipationOfLogLaw(double E, double z) { return CLength * E * std::sqrt(E) / std::min(KappaVK * z, 100.0); }
double LeastDissipation(double E, int k) { return DissipationOfLogLaw(E, ZLevel[k]); }

void InitTurbulence1D() {
  Km1D[0] = CalcKmStabUV(DZ[1] / 2, U1D[1], V1D[1], ColumnZ0, T1D[1], T1D[0]);
  const double uStar = CalcUStarFromK(Km1D[0], DZ[1] / 2, U1D[1], V1D[1]);
  for (int k = 0; k <= NZ1D; ++k) {
    TKE1D[k] = CalcWallTke(uStar);
    Eps1D[k] = Cube(uStar) / (KappaVK * (ZLevel[k] + ColumnZ0));
  }
}

// The dissipation is a sink: right above the ground it takes more than all of E within a second.
double CalcE1D(double dt) {
  TKE1D[0] = CalcWallTke(SurfaceUStar());
  TKE1D[NZ1D] = 0;
  Source1D.resize(NZ1D + 1), Sink1D.resize(NZ1D + 1);
  for (int k = 1; k < NZ1D; ++k) {
    Source1D[k] = Km1D[k] * ShearSquared1D(k) + Production(Buoyancy(k));
    Sink1D[k] = -Eps1D[k] / std::max(TKE1D[k], MinValue);
  }
  const double change = SolveDiffusion1DSourceSink(0, NZ1D, DZ.data(), KE1D.data(), TKE1D.data(), Sink1D.data(),
                                                   Source1D.data(), dt, HeldEnd, HeldEnd, TKE1D.data());
  for (int k = 0; k <= NZ1D; ++k)
    if (TKE1D[k] < 0) TKE1D[k] = MinValue;
  return change;
}

double CalcEps1D(double dt) {
  Eps1D[0] = Cube(SurfaceUStar()) / (KappaVK * DZ[1] / 2);
  Eps1D[NZ1D] = 0;
  Source1D.resize(NZ1D + 1), Sink1D.resize(NZ1D + 1);
  for (int k = 1; k < NZ1D; ++k) {
    const double rate = Eps1D[k] / std::max(TKE1D[k], MinValue);
    Source1D[k] = C1Eps * rate * Km1D[k] * ShearSquaredForEps(k) + Production(C3Eps * rate * Buoyancy(k));
    Sink1D[k] = -C2Eps * rate;
  }
  const double change = SolveDiffusion1DSourceSink(0, NZ1D, DZ.data(), KEps1D.data(), Eps1D.data(), Sink1D.data(),
                                                   Source1D.data(), dt, HeldEnd, HeldEnd, Eps1D.data());
  for (int k = 1; k <= NZ1D; ++k) Eps1D[k] = std::max(Eps1D[k], LeastDissipation(TKE1D[k], k));
  return change;
}

}  // namespace quorvel
