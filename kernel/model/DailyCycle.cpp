#include "kernel/model/DailyCycle.h"

#include <chrono>

#include "kernel/model/Clock.h"

namespace quorvel {

double InterpolateDailyCycle(const std::array<float, 24>& hourly) {
  using namespace std::chrono;
  const auto minuteOfDay = floor<minutes>(ModelDateTime - floor<days>(ModelDateTime)).count();
  const auto hour = minuteOfDay / 60;
  return BetweenHours(hourly[hour], hourly[(hour + 1) % 24], int(minuteOfDay % 60));
}

}  // namespace quorvel
