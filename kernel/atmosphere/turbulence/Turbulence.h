#pragma once

namespace quorvel {

// The turbulence model: kinetic energy E of the turbulence and its dissipation, as a column and as fields.

inline constexpr double CLength = 0.16;                            // mixing length = CLength·E^1.5/ε
inline constexpr double SurfTkeDivisor = 0.3312;                   // E at a surface = u*²/SurfTkeDivisor
inline constexpr double SigmaE1D = 1, SigmaEps1D = 1.3;            // exchange of momentum against that of E and of ε
inline constexpr double C1Eps = 1.44, C2Eps = 1.92, C3Eps = 1.44;  // weights in ε: shear, destruction, buoyancy

// E at a surface, from the friction velocity.
inline double CalcWallTke(double uStar) { return uStar * uStar / SurfTkeDivisor; }

// The turbulence iteration of the run control.
inline constexpr double TurbRelaxFactorStart = 1;
inline constexpr int TurbulenceIterationLimit = 7000;  // most sub-steps
extern double TurbRelaxFactor;  // weight of a new Km against the old one. Lowered by an unstable iteration

void AllocateTurbulence();  // sizes its work fields from the size of the grid

// The column: neutral start, and one step of dt seconds, which returns the largest change per second.
void InitTurbulence1D();
double CalcE1D(double dt);
double CalcEps1D(double dt);

// Changes of one step below which the turbulence has settled, so that an update spares its further steps.
struct SettledTurbulence {
  double E = 1e-4, eps = 1e-5;  // m²/s², m²/s³
};

// The fields: start from the column; one step of dissipation and E; all of it over a time span in stable steps.
void InitTurbulence3D();
void CalcTurbulence3D(double dt);
void UpdateTurbulence(double span, SettledTurbulence limits = {});

// Dissipation that keeps the mixing length below that of the logarithmic law and below 100 m: z m over the ground, and
// at a level.
double DissipationOfLogLaw(double E, double z);
double LeastDissipation(double E, int k);

// A nesting in data of this model gives the turbulence of the column and of the borders; otherwise both are calculated.
bool TurbulenceFromHost();

}  // namespace quorvel
