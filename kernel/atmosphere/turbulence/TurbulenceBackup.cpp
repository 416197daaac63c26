#include "kernel/atmosphere/turbulence/TurbulenceBackup.h"

#include <array>

#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

std::array<Field3<float>, 3> TurbulenceBackup;  // E, its dissipation, and the vertical exchange
constexpr std::array<Field3<double>*, 3> BackedUpFields{&TKEField, &DissipationField, &KmVert};

template <class Copy>
void ForEachCellOfBackup(const Copy& copy) {
  for (std::size_t f = 0; f < BackedUpFields.size(); ++f)
    ParallelFor(1, NX, [&, f](int i) {
      for (int j = 1; j <= NY; ++j)
        for (int k = 1; k <= NZ; ++k) copy((*BackedUpFields[f])(i, j, k), TurbulenceBackup[f](i, j, k));
    });
}

}  // namespace

void AllocateTurbulenceBackup() {
  for (auto& field : TurbulenceBackup) field.Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
}

void BackUpTurbulence() {
  ForEachCellOfBackup([](const double& value, float& backup) { backup = static_cast<float>(value); });
}

void RestoreTurbulence() {
  ForEachCellOfBackup([](double& value, const float& backup) { value = backup; });
  ExchangeRevision.Raise();
}

}  // namespace quorvel
