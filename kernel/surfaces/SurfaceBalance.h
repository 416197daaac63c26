#pragma once

namespace quorvel {

// The surface temperature and humidity of the ground close its energy balance. They are level 0 of PotTemp and
// SpecHumField.

void CalcSurfaceAlbedo();
void CalcSurfaceTemperatures();

// Mean surface humidity (g/kg) at a surface temperature (K) and an air humidity (g/kg), before the soils are linked:
// with the start values of the soil water.
double CalcInitialSurfaceHumidity(double surfaceTemp, double airHumidity);

// Mean surface temperature of the open ground, K.
double GetMeanSurfaceTemperature();

// An invalid surface temperature writes one panic dump in a run. Also by the main loop, which clears the mark at its
// start and sets it with its own dump.
extern bool PanicWritten;

}  // namespace quorvel
