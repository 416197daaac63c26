#include "kernel/boundary/forcing/StepTags.h"

#include <algorithm>
#include <array>
#include <string>

#include "common/text/Numbers.h"
#include "kernel/model/Clock.h"

namespace quorvel {

namespace {

constexpr std::array SourceNames{"inValid", "EPW", "TRY", "WRF", "COSMO", "Quorvel", "measured"};  // by tDataSrc
constexpr std::array SurfaceNames{"horizontal", "lambert"};  // by tRadiationSurface

template <class Enum, std::size_t Count>
void SetByName(Enum& value, const std::array<const char*, Count>& names, const std::string& name) {
  const auto found = std::find(names.begin(), names.end(), name);
  if (found != names.end()) value = Enum(found - names.begin());
}

}  // namespace

float ReadStepValue(const TDataXStorage& file, int n, const char* tag) {
  return ReadStepNumber(file.GetTagValueAsString(n, tag, "")).value_or(Missing);
}

std::optional<DateTime> ReadStepTime(const TDataXStorage& file, int n) {
  const std::string date = file.GetTagValueAsString(n, "date", "01.01.2000");
  const std::string time = file.GetTagValueAsString(n, "time", "12:00:00");
  return ReadDateTime(date.substr(0, 6) + IntText(ClockYear), time);
}

void WriteStepTime(TDataXStorage& file, DateTime time) {
  file.AddTagAsString("date", DateText(time));
  file.AddTagAsString("time", TimeText(time));
}

void ReadOrigin(const TDataXStorage& file, int n, tDataSrc& source, tRadiationSurface& surface) {
  SetByName(source, SourceNames, file.GetTagValueAsString(n, "dataSrc", SourceNames[fInvalid]));
  SetByName(surface, SurfaceNames, file.GetTagValueAsString(n, "radSurface", SurfaceNames[fHorizontal]));
}

void WriteOrigin(TDataXStorage& file, tDataSrc source, tRadiationSurface surface) {
  file.AddTagAsString("dataSrc", SourceNames[source]);
  file.AddTagAsString("radSurface", SurfaceNames[surface]);
}

}  // namespace quorvel
