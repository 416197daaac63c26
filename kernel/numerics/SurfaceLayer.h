#pragma once

namespace quorvel {

inline constexpr double CMu = 0.11;  // Km = CMu·E²/ε, from the energy of the turbulence and its dissipation

// Turbulent exchange between a surface and the air at a distance z (m) from it, by the logarithmic law and the
// stability functions of Louis (1979). z0 is the roughness length (m), speeds are in m/s, temperatures in K, exchange
// coefficients in m²/s.

inline constexpr double KhPerKm = 1.35;  // exchange of heat against that of momentum in neutral air

// With the stability of the air: momentum from the wind vector or its speed, heat and vapour.
double CalcKmStabUV(double z, double u, double v, double z0, double tAir, double tSurface);
double CalcKmStab(double z, double speed, double z0, double tAir, double tSurface);
double CalcKhStab(double z, double speed, double z0, double tAir, double tSurface);

// In neutral air.
double CalcKmNeutralUV(double z, double u, double v, double z0);
double CalcKmNeutral(double z, double speed, double z0);
double CalcKhNeutral(double z, double speed, double z0);

// By the warmth of the surface alone.
double CalcKFreeConvection(double tSurface, double tAir, double z, double z0);

// Friction velocity, m/s: from an exchange coefficient, at least 1e-5, and from the logarithmic wind law.
double CalcUStarFromK(double K, double z, double u, double v);
double CalcUStarLog(double z, double u, double v, double z0);

// By that law: the gradient of a wind component at the distance z, 1/s, and Km under a wind of that speed at 10 m.
double CalcLogLawGradient(double z, double wind, double z0);
double CalcLogLawKm(double z, double speedAt10m, double z0);

}  // namespace quorvel
