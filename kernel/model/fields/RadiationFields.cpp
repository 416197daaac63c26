#include "kernel/model/fields/RadiationFields.h"

#include "kernel/model/ParallelFor.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

double DirectSWTop = 0, DiffuseSWTop = 0, LWDownTop = 0;
tSunVector SunPosition;
float PhotonFluxDirect = 0, PhotonFluxDiffuse = 0;

Field3<double> DirectSW, DiffuseSWFactor, ScatteredSW;
Field3<float> MeanRadTemp;
Field2<std::uint8_t> ShadowFlag;

std::array<Field3<float>, 6> RadiationFields, LWFluxes;
std::array<Field2<float>, 8> SectorSWBioLevel, SectorLWBioLevel;

void AllocRadiationFields() {
  const int ni = NXAlloc + 1, nj = NYAlloc + 1, nk = NZAlloc + 1;
  for (auto* field : {&DirectSW, &DiffuseSWFactor, &ScatteredSW}) field->Resize(ni, nj, nk);
  MeanRadTemp.Resize(ni, nj, nk);
  ShadowFlag.Resize(ni, nj);
  for (auto* fluxes : {&RadiationFields, &LWFluxes})
    for (auto& field : *fluxes) field.Resize(ni, nj, nk);
  for (auto* sectors : {&SectorSWBioLevel, &SectorLWBioLevel})
    for (auto& field : *sectors) field.Resize(ni, nj);
}

void ResetRadiationFields() {
  DirectSW.Fill(0);
  for (auto* fluxes : {&RadiationFields, &LWFluxes}) ParallelFor(0, 5, [&](int d) { (*fluxes)[d].Fill(0); });
}

}  // namespace quorvel
