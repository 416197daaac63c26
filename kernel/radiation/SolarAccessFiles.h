#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/results/QDXFile.h"
#include "common/system/DateTime.h"
#include "kernel/radiation/SunPosition.h"
#include "kernel/runcontrol/state/Clock.h"
#include "kernel/runcontrol/state/Log.h"

namespace quorvel {

// What the analyses of solar access share: their periods and their result files.

struct tSunPeriod {
  DateTime start;
  int steps, minutes;  // number and length of the steps
  std::string label;   // in file names and names of variables

  // Hours that some steps make.
  float Hours(int count) const { return float(count * minutes / 60.0); }
};
tSunPeriod SunDay(DateTime dayStart);
tSunPeriod SunYear();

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

// A header for the columns inside a border, with everything but the kind of the file and its variables.
TQDXFile SolarAccessHeader(const std::string& tag, int border);
void WriteSolarAccessPair(const TQDXFile& header, const std::string& label, const std::vector<float>& data);

// Calls write(path) for a file in the folder of the results. A failure is logged and the run goes on.
void WriteSolarAccessFile(const std::string& name, const std::function<void(const std::string& path)>& write);

}  // namespace quorvel
