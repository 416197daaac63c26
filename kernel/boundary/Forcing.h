#pragma once

#include <memory>
#include <string>
#include <vector>

#include "kernel/boundary/ForcingStep.h"

namespace quorvel {

// A series of meteorological states that drives a run.
class tFOFile {
 public:
  bool LoadFromFile(const std::string& path);  // false when missing, unreadable or without a valid check digit
  void SaveToFile(const std::string& path) const;

  // Lowers winds at the top that exceed the maximum, and the levels below with the log law. True when any step changed.
  bool LimitWindSpeed2500(double z_0, double maxWind);

  DateTime getForcingStartDateTime() const;
  DateTime getForcingEndDateTime() const;

  std::vector<std::unique_ptr<tImpulse>> fTimesteps;
};

extern tFOFile ForcingFile;  // as loaded

// What the forcing drives. Written by SetupFullForcing.
extern bool ForcingActive;  // a full forcing covers the run
extern bool ForceT, ForceQ, ForceWind, ForceRad, ForceClouds, ForcePrecip, ForcePollutants;
extern bool Nudging;

extern const tImpulse* CurrentForcingStep;  // the raw step in force
extern tImpulse ForcingNow;                 // interpolated to the model time; radiation is read from here

void AllocateForcingArrays();
bool SetupFullForcing(bool forceT, bool forceQ, bool forceWind, bool forceRadClouds, bool forcePrecip, bool nudging,
                      float nudgingFactor, tInterpolMethod method);

void SetCurrentForcingStep(DateTime t);
void CalcForcingRates();
const tImpulse* GetNextForcingStep();
void AdjustFlowUpdateInterval();

// Bring the forced values to the model time.
void InterpolateForcedRadiation();
void InterpolateForcedClouds();
void InterpolateForcedBackgroundPollutants();
void InterpolateForcedWindProfile();
void InterpolateForcedTemperatureProfile();
void InterpolateForcedHumidityProfile();
double GetForcedPrecipitation(double dt);  // kg/m² in the next dt seconds

// Nudge the three-dimensional fields towards the forcing, over some seconds.
void UpdateForcedWind(int interval);
void UpdateForcedTemperature(int interval);
void UpdateForcedHumidity(int interval);

}  // namespace quorvel
