#include "kernel/atmosphere/Column1D.h"

#include <algorithm>

#include "kernel/atmosphere/ColumnDiffusion.h"
#include "kernel/atmosphere/SurfaceLayer.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"

namespace quorvel {

std::vector<double> U1D, V1D, T1D, Q1D, TKE1D, Eps1D, LwCooling1D;
std::vector<double> Km1D, Kh1D, KE1D, KEps1D, Ri1D, MixingLength1D, KmLimit1D;
std::vector<double> TRefProfile;

namespace {

std::vector<double>* const AllProfiles[] = {&U1D,        &V1D,  &T1D,  &Q1D,    &TKE1D, &Eps1D,          &LwCooling1D,
                                            &Km1D,       &Kh1D, &KE1D, &KEps1D, &Ri1D,  &MixingLength1D, &KmLimit1D,
                                            &TRefProfile};

}  // namespace

void AllocateColumn1D() {
  for (auto* profile : AllProfiles) profile->resize(NZ1DAlloc + 1);
}

void ResetColumn1D() {
  for (auto* profile : AllProfiles) std::fill(profile->begin(), profile->end(), 0.0);
}

double CalcWind1D(double dt) {
  const auto step = [dt](std::vector<double>& wind) {
    return SolveDiffusion1D(0, NZ1D, DZ.data(), Km1D.data(), wind.data(), dt, HeldEnd, HeldEnd, wind.data());
  };
  const double changeU = step(U1D), changeV = step(V1D);
  return std::max(changeU, changeV);
}

double ShearSquared1D(int k) {
  const auto gradient = [k](const std::vector<double>& wind) {
    if (k > 1) return ((wind[k + 1] + wind[k]) / 2 - (wind[k] + wind[k - 1]) / 2) / DZ[k];
    const double distance = DZ[1] / 2;
    return CalcUStarLog(distance, wind[1], 0, ColumnZ0) / (KappaVK * distance);
  };
  const double dudz = gradient(U1D), dvdz = gradient(V1D);
  return dudz * dudz + dvdz * dvdz;
}

}  // namespace quorvel
