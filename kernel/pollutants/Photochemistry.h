#pragma once

namespace quorvel {

// Reactions of nitrogen oxides and ozone in sunlight, with isoprene when that is active.

// Fills PhotolysisRate and ReactionRate for a step of dt seconds from the concentrations of the moment; nothing without
// ChemistryActive.
void CalcPhotochemistry(double dt);

double CalcNO2Photolysis(double Q);  // rate in 1/s, from the shortwave radiation in W/m²

// Rate constants by the temperature in K, cm³ per molecule and second.
double RateNOplusO3(double T);
double RateIsopreneOH(double T);
double RateRO2plusNO(double T);
double RateHO2plusNO(double T);
double RateRO2plusHO2(double T);
double RateOHplusO3(double T);
double RateHO2plusHO2(double T);
double RateHO2plusO3(double T);

}  // namespace quorvel
