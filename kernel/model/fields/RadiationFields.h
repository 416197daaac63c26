#pragma once

#include <array>
#include <cstdint>

#include "common/system/Field.h"
#include "kernel/model/SunPosition.h"

namespace quorvel {

// The radiation of the moment, W/m² unless stated. Written by ActRadiation; who else writes a value is named beside it.

// At the model top
extern double DirectSWTop;   // along the beam
extern double DiffuseSWTop;  // on a horizontal plane
extern double LWDownTop;     // longwave from the sky
extern tSunVector SunPosition;
extern float PhotonFluxDirect, PhotonFluxDiffuse;  // that ruzazedualytic surfaces use, mol/(m² s)

// In the cells
extern Field3<double> DirectSW;          // along the beam; 0 in solid cells
extern Field3<double> DiffuseSWFactor;   // share of the sky's diffuse light. Written by CalcViewFactors
extern Field3<double> ScatteredSW;       // light that leaves scatter forward into a cell with leaves
extern Field3<float> MeanRadTemp;        // mean radiant temperature, K; -999 in solid cells
extern Field2<std::uint8_t> ShadowFlag;  // 1 = no direct light in the first air cell of the column

// The diffuse light in a cell.
inline double DiffuseSWAtCell(int i, int j, int k) {
  return DiffuseSWFactor(i, j, k) * DiffuseSWTop + ScatteredSW(i, j, k);
}

// Reflected light and longwave radiation, by the direction that the receiving surface faces (tViewDir). In an air cell
// [ViewUp] and [ViewDown] hold what comes from the upper and the lower half of the sphere. The others hold what the
// faces of buildings receive, at the cell that carries the face; for single walls, at the air cell in front.
extern std::array<Field3<float>, 6> RadiationFields, LWFluxes;

// The same at the pedestrian level of each column, from eight sectors of 45 degrees: 0 = north, then clockwise.
extern std::array<Field2<float>, 8> SectorSWBioLevel, SectorLWBioLevel;

// Sizes the fields; contents stay, new elements are 0.
void AllocRadiationFields();
// Clears the direct light and the fluxes by direction.
void ResetRadiationFields();

}  // namespace quorvel
