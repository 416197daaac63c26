#pragma once

#include <optional>

#include "common/keyedfile/DataXStorage.h"
#include "kernel/boundary/forcing/ForcingStep.h"

namespace quorvel {

// What the forcing file and the file of a data source have in common: their element "impulse" and the texts of origin
// and radiation surface. The readers take an occurrence of the selected element.

struct StepTag {
  const char* name;
  float tPreImpulse::*value;
};
inline constexpr StepTag SkyTags[] = {{"dirRad", &tPreImpulse::fdirRad},
                                      {"difRad", &tPreImpulse::fdifRad},
                                      {"lwRad", &tPreImpulse::flwRad},
                                      {"lClouds", &tPreImpulse::flClouds},
                                      {"mClouds", &tPreImpulse::fmClouds},
                                      {"hClouds", &tPreImpulse::fhClouds},
                                      {"precipitation", &tPreImpulse::fPrecipitation},
                                      {"atmPressure", &tPreImpulse::fPressure}};

float ReadStepValue(const TDataXStorage& file, int n, const char* tag);  // -999 unless the tag holds a number

// In the year of the model clock; nothing for 29 February, which that year lacks, and for unreadable texts.
std::optional<DateTime> ReadStepTime(const TDataXStorage& file, int n);
void WriteStepTime(TDataXStorage& file, DateTime time);

// An unknown text leaves its value as it is.
void ReadOrigin(const TDataXStorage& file, int n, tDataSrc& source, tRadiationSurface& surface);
void WriteOrigin(TDataXStorage& file, tDataSrc source, tRadiationSurface surface);

}  // namespace quorvel
