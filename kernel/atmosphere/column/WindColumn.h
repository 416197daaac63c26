#pragma once

namespace quorvel {

// One step of the wind over dt seconds. Returns the largest change, m/s².
double CalcWind1D(double dt);

// Squared shear of the column's wind at a level below NZ1D, 1/s²; at level 1 by the logarithmic law.
double ShearSquared1D(int k);

}  // namespace quorvel
