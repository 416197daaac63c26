#pragma once

namespace quorvel {

struct tSoilDataRec;

enum tSoilKind { NaturalSoil, SealedSoil, WaterBody };  // tSoilDataRec::versiegelung

inline constexpr double Frozen = 273.12;  // K; below, the water of the soil counts as ice

// Plants can use the water between wilting point and field capacity: the water content (m³/m³) that holds a share of
// it, and the share that a water content holds, from the least to 1.
inline constexpr double LeastWaterAvail = 0.1;
double WaterContent(const tSoilDataRec& soil, double share);
double AvailableShare(const tSoilDataRec& soil, double water);

// The water content at the start of a run, from the per cent of the settings.
double StartWaterContent(const tSoilDataRec& soil, double percent);

// Humidity of the air at the surface of a soil that is wet to a share, g/kg.
double HumidityOverSoil(double wetShare, double surfaceTemp, double airHumidity);

// The same over any kind of ground, by the water content of its top layer and its field capacity, m³/m³.
double HumidityOverGround(tSoilKind kind, bool irrigated, double T, double water, double fieldCapacity,
                          double airHumidity);

}  // namespace quorvel
