#pragma once

#include "kernel/boundary/forcing/ForcingFile.h"

namespace quorvel {

// A series of weather that drives a run, as the simulation description asks for.

extern tFOFile ForcingFile;  // as loaded
extern tFOFile RunForcing;   // the steps of the run, on the levels of the column. Written by SetupFullForcing

// What the forcing drives. Written by SetupFullForcing.
extern bool ForcingActive;  // a full forcing covers the run
extern bool ForceT, ForceQ, ForceWind, ForcePrecip;
extern bool ForceRad, ForceClouds;  // at most one
extern bool ForcePollutants;        // nothing in a description asks for it yet
extern bool Nudging;                // the three-dimensional fields follow the changes of the forcing
extern double NudgingFactor;

// Checks the loaded forcing against the run and brings it onto the model grid. False, with the reason in the log, when
// the run can't use it.
bool SetupFullForcing(bool forceT, bool forceQ, bool forceWind, bool forceRadClouds, bool forcePrecip, bool nudging,
                      float nudgingFactor, tInterpolMethod method);

// The interval of the forcing that holds the model time. Written by SetCurrentForcingStep.
extern const tImpulse* CurrentForcingStep;  // its first step, as it stands in RunForcing
extern tImpulse ForcingRates;               // change per second up to the next step; precipitation: kg/m² per second
void SetCurrentForcingStep(DateTime t);
const tImpulse* GetNextForcingStep();

// Adapts FlowInterval to the speed at which the forced wind turns.
void AdjustFlowUpdateInterval();

// Bring the forced values to the model time: radiation and clouds into ForcingNow, clouds, background pollutants and
// the profiles of the column also into the model.
extern tImpulse ForcingNow;
void InterpolateForcedRadiation();
void InterpolateForcedClouds();
void InterpolateForcedBackgroundPollutants();
void InterpolateForcedWindProfile();
void InterpolateForcedTemperatureProfile();
void InterpolateForcedHumidityProfile();
double GetForcedPrecipitation(double dt);  // kg/m² in dt seconds

// Nudging: add what the forcing has changed since the last call to the three-dimensional fields.
extern DateTime LastWindNudgeTime, LastTNudgeTime, LastQNudgeTime;
void UpdateForcedWind();
void UpdateForcedTemperature();
void UpdateForcedHumidity();

}  // namespace quorvel
