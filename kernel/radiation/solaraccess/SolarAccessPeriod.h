#pragma once

#include <string>

#include "common/system/DateTime.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/SunPosition.h"

namespace quorvel {

// The days and years over which the analyses of solar access follow the sun.
struct tSunPeriod {
  DateTime start;
  int steps, minutes;  // number and length of the steps
  std::string label;   // in file names and names of variables

  double Hours(int count) const { return count * minutes / 60.0; }  // that some steps make
};

inline tSunPeriod SunDay(DateTime dayStart) { return {dayStart, 144, 10, DateToModelYearStr(dayStart)}; }

// The last step begins one hour before the end of the year.
inline tSunPeriod SunYear() {
  return {MakeDateTime(ClockYear, 1, 1), HalfHoursOfAYear - 1, 30, std::to_string(ModelYear)};
}

// Calls visit(sun) for every step of a period that has the sun above the horizon, and returns their number.
template <class Visit>
int ForEachSunStep(const tSunPeriod& period, const std::string& status, const Visit& visit) {
  int count = 0;
  for (int step = 0; step < period.steps; ++step) {
    const DateTime t = period.start + step * std::chrono::minutes(period.minutes);
    ShowHeader3(status + TimeToHMSStr(t) + " " + DateToModelYearStr(t));
    if (const tSunVector sun = CalcSunPosition(t); sun.height > 0) visit(sun), ++count;
  }
  ShowHeader3("");
  return count;
}

}  // namespace quorvel
