#pragma once

#include "kernel/netcdf/Variables.h"

// The units of NetCDF variables. A valid range belongs to the unit, not to the variable.
namespace quorvel::units {

inline constexpr tUnit Index{"", 0, 15000};      // also identifiers and counts
inline constexpr tUnit Fraction{"", 0, 1};       // also flags
inline constexpr tUnit Number{"", -500, 15000};  // all else without a unit
inline constexpr tUnit Metre{"m", 0, 100000};
inline constexpr tUnit Percent{"%", 0, 1000};
inline constexpr tUnit Degree{"degree", 0, 360};
inline constexpr tUnit Celsius{"degree Celsius", -50, 150};
inline constexpr tUnit Kelvin{"K", 0, 400};
inline constexpr tUnit KPerHour{"K h-1", -50, 50};
inline constexpr tUnit KPerS{"K s-1", -50, 50};
inline constexpr tUnit KMPerS{"K m s-1", -50, 50};
inline constexpr tUnit GPerKg{"g kg-1", 0, 1000};
inline constexpr tUnit GPerM2{"g m-2", 0, 100};
inline constexpr tUnit GPerM2S{"g m-2 s-1", -500, 1000};
inline constexpr tUnit MgPerM2S{"mg m-2 s", -500, 1000};
inline constexpr tUnit GPerM3{"g m-3", 0, 10000};
inline constexpr tUnit GPerM3S{"g m-3 s-1", -500, 10000};
inline constexpr tUnit GMPerKgS{"g m kg-1 s-1", -500, 1000};
inline constexpr tUnit MgPerM3{"mg m-3", 0, 10000};
inline constexpr tUnit MgPerCellHour{"mg cell-1 h-1", -50, 10000};
inline constexpr tUnit MPerS{"m s-1", -50, 50};
inline constexpr tUnit WPerM2{"W m-2", -900, 10000};
inline constexpr tUnit WPerM2K{"W m-2 K-1", -900, 10000};
inline constexpr tUnit MmPerS{"mm s-1", 0, 10000};
inline constexpr tUnit UgPerM2{"ug m-2", 0, 10000};
inline constexpr tUnit UgPerM3{"ug m-3", 0, 10000};
inline constexpr tUnit UgPerS{"ug s-1", 0, 10000};
inline constexpr tUnit M2PerM3{"m2 m-3", 0, 1000};
inline constexpr tUnit M2PerS{"m2 s-1", -500, 1000};
inline constexpr tUnit SPerM{"s m-1", -500, 10000};
inline constexpr tUnit Ppm{"ppm", 0, 100000};
inline constexpr tUnit M3PerM3{"m3 m-3", 0, 10000};
inline constexpr tUnit NPerM3{"N m-3", -500, 10000};
inline constexpr tUnit Newton{"N", -500, 10000};
inline constexpr tUnit UmolPerM2S{"umol m-2 s-1", -500, 10000};

}  // namespace quorvel::units
