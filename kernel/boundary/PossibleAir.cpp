#include "kernel/boundary/PossibleAir.h"

#include "kernel/model/LogTexts.h"
#include "kernel/model/input/PossibleValues.h"

namespace quorvel {

namespace {

constexpr float LeastTemperature = 150, MostHumidity = 50;

}  // namespace

std::string TemperatureFault(float T) {
  return T >= LeastTemperature ? "" : "a temperature of " + ShortestText(T) + " K";
}

std::string HumidityFault(float humidity) {
  return humidity >= 0 && humidity <= MostHumidity ? "" : "a humidity of " + ShortestText(humidity) + " g/kg";
}

std::string WindFault(float speed) { return speed <= MostWind ? "" : "a wind of " + ShortestText(speed) + " m/s"; }

}  // namespace quorvel
