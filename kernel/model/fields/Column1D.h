#pragma once

#include <vector>

namespace quorvel {

// The one-dimensional column beside the model area: it gives the start profiles, the values of the inflow borders and
// those of the model top. Levels 0 (surface) to NZ1D; up to NZ they are the levels of the grid. Written by the column
// steps named beside each profile; a full forcing and a nesting write the profiles that they drive.

inline constexpr double Dt1D = 1;  // time step of the column while it is spun up, s

extern std::vector<double> U1D, V1D;     // wind, m/s. CalcWind1D, SetUniformWindProfile1D
extern std::vector<double> T1D;          // potential temperature, K. CalcT1D
extern std::vector<double> Q1D;          // specific humidity, g/kg. CalcQ1D
extern std::vector<double> TKE1D;        // turbulent kinetic energy E, m²/s². CalcE1D
extern std::vector<double> Eps1D;        // its dissipation, m²/s³. CalcEps1D
extern std::vector<double> LwCooling1D;  // long-wave heating, K/s. CalcLwCooling1D

// Written by UpdateExchange1D.
extern std::vector<double> Km1D, Kh1D;      // exchange coefficients of momentum and of heat, m²/s
extern std::vector<double> KE1D, KEps1D;    // those of E and of its dissipation, m²/s
extern std::vector<double> Ri1D;            // gradient Richardson number
extern std::vector<double> MixingLength1D;  // m
extern std::vector<double> KmLimit1D;       // upper limit of Km1D, m²/s

// Reference temperature of the buoyancy at the levels 1 to NZ of the grid, K. Written by CalcReferenceTProfile and by
// the wind-sector analysis.
extern std::vector<double> TRefProfile;

// Sizes the profiles from the allocation size of the column; contents stay.
void AllocateColumn1D();
// Sets all profiles to 0, for a new run.
void ResetColumn1D();

}  // namespace quorvel
