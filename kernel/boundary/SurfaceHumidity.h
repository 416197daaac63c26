#pragma once

namespace quorvel {

// Mean surface humidity (g/kg) at a surface temperature (K) and an air humidity (g/kg), before the soils are linked:
// with the start values of the soil water.
double CalcInitialSurfaceHumidity(double surfaceTemp, double airHumidity);

}  // namespace quorvel
