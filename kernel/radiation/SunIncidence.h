#pragma once

namespace quorvel {

struct tSunVector;

// Direct light on the ground per light along the beam: on a horizontal plane into DirectSWHorFactor, on the slope of
// the terrain into LambertFactor.
void CalcSunIncidenceFlat(const tSunVector& sun);
void CalcSunIncidenceDEM(const tSunVector& sun);
float LambertFactorOfColumn(int i, int j, const tSunVector& sun);

}  // namespace quorvel
