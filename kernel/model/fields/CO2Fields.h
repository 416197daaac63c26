#pragma once

#include "common/system/Field.h"

namespace quorvel {

extern Field3<double> CO2Field;        // mg per kg of air; times AirDensity: mg/m³. By the CO2 transport
extern Field3<double> CO2SourceField;  // mg/(kg s), negative = uptake by plants. By CalcAgsGrid
extern double CO2Background;           // mg/kg. By InitCO2Concentration
extern double MaxDeltaCO2;             // largest change of the last step, mg/kg

// The emissions of species 1 feed the CO2 field. Written by the run before the main loop.
extern bool CO2SourcesOn;

void AllocateCO2Arrays();
void ResetCO2Arrays();

}  // namespace quorvel
