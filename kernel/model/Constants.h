#pragma once

namespace quorvel {

// Physical constants of the kernel. The float values are defined in single precision and widened where they are used.
inline constexpr double Gravity = 9.807;             // m/s²
inline constexpr double KappaVK = 0.4;               // von Kármán constant
inline constexpr float AirDensity = 1.29f;           // kg/m³
inline constexpr float RhoCp = 1200;                 // volumetric heat capacity of air, J/(m³ K)
inline constexpr float CpAir = 1005;                 // J/(kg K)
inline constexpr float ThermalExpansion = 0.00353f;  // 1/K
inline constexpr float StefanBoltzmann = 5.67e-8f;   // W/(m² K⁴)
inline constexpr float CpWaterVol = 4.182e6f;        // volumetric heat capacity of water, J/(m³ K)
inline constexpr float CpIceVol = 1.8782e6f;         // and of ice
inline constexpr float LambdaWater = 0.598f;         // heat conductivity of water, W/(m K)
inline constexpr float WaterDensity = 998.2f;        // kg/m³
inline constexpr double KinViscosity = 1.33e-5;      // m²/s
inline constexpr double DynViscosity = 1.8e-5;       // kg/(m s)
inline constexpr double DiffusivityH2O = 3.3e-5;     // m²/s
inline constexpr double Boltzmann = 1.38e-23;        // J/K
inline constexpr double KmMin = 1.33e-5;             // least exchange coefficient of momentum, m²/s
inline constexpr double KhMin = 2.15e-5;             // and of heat
inline constexpr double PlantDragCoef = 0.2;         // drag of leaves in the flow
inline constexpr double WallZ0 = 0.01;               // roughness of walls in the flow, m
inline constexpr double RoofZ0 = 0.01;               // roughness of roofs in the flow, m
inline constexpr double BuoyancyProdFactor = 1.0;    // weight of the buoyancy production of turbulence

inline constexpr double ZeroCelsius = 273.15;    // K
inline constexpr float StandardPressure = 1013;  // hPa
inline constexpr double MolarRatioH2O = 0.622;   // molar mass of water vapour against that of dry air
inline constexpr double ParOfLight = 0.48;       // photosynthetically active share of the sunlight
inline constexpr double HottestSurface = 400;    // K; a ground or a wall above it has gone wrong
inline constexpr float ColumnTop = 2500;         // of the one-dimensional column, m

inline constexpr double MinValue = 1e-9;           // keeps divisors from zero
inline constexpr double CompareEpsilon = 1e-5;     // two values closer than this count as the same
inline constexpr int RoundDigits = -6;             // decimal position of derived heights and spacings
inline constexpr int BracketMaxSteps = 200;        // widening of a surface temperature's bracket
inline constexpr int FalsePositionMaxSteps = 300;  // and the search within it
inline constexpr int Missing = -999;               // marks missing data in grids, files and identifiers

}  // namespace quorvel
