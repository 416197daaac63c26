#include "kernel/model/fields/Column1D.h"

#include <algorithm>

#include "kernel/model/grid/Grid.h"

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

}  // namespace quorvel
