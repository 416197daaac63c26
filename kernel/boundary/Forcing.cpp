// PENDING: full forcing. Its loader refuses every file, so that no run is computed without its weather.
#include "kernel/boundary/Forcing.h"

namespace quorvel {

tFOFile ForcingFile;
bool ForcingActive = false;
bool ForceT = false, ForceQ = false, ForceWind = false, ForceRad = false, ForceClouds = false;
bool ForcePrecip = false, ForcePollutants = false, Nudging = false;
const tImpulse* CurrentForcingStep = nullptr;
tImpulse ForcingNow;

bool tFOFile::LoadFromFile(const std::string&) { return false; }
void tFOFile::SaveToFile(const std::string&) const {}
bool tFOFile::LimitWindSpeed2500(double, double) { return false; }
DateTime tFOFile::getForcingStartDateTime() const { return {}; }
DateTime tFOFile::getForcingEndDateTime() const { return {}; }

void AllocateForcingArrays() {}
bool SetupFullForcing(bool, bool, bool, bool, bool, bool, float, tInterpolMethod) { return false; }
void SetCurrentForcingStep(DateTime) {}
void CalcForcingRates() {}
const tImpulse* GetNextForcingStep() { return nullptr; }
void AdjustFlowUpdateInterval() {}
void InterpolateForcedRadiation() {}
void InterpolateForcedClouds() {}
void InterpolateForcedBackgroundPollutants() {}
void InterpolateForcedWindProfile() {}
void InterpolateForcedTemperatureProfile() {}
void InterpolateForcedHumidityProfile() {}
double GetForcedPrecipitation(double) { return 0; }
void UpdateForcedWind(int) {}
void UpdateForcedTemperature(int) {}
void UpdateForcedHumidity(int) {}

}  // namespace quorvel
