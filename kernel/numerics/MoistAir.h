#pragma once

namespace quorvel {

// Properties of moist air. Temperatures in K, specific humidities in g/kg, vapour pressures in hPa at the reference
// pressure.

double CalcQSat(double T);               // saturation specific humidity
double CalcESat(double T);               // saturation vapour pressure
double QToVapourPressure(double q);      // vapour pressure of a specific humidity
double CalcTdew(double q, double T);     // wet-bulb temperature
double CalcLatentHeat(double T);         // of vaporisation, J/kg
double CalcVapourDiffusivity(double T);  // of vapour in air, m²/s

double CalcRelativeHumidity(double q, double T);  // %

// The vapour pressure that the radiation takes, by the molar masses; QToVapourPressure is that of CalcQSat.
double VapourPressureForRadiation(double q);

}  // namespace quorvel
