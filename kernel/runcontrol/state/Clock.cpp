#include "kernel/runcontrol/state/Clock.h"

#include <cmath>
#include <cstdio>

namespace quorvel {

DateTime ModelDateTime{std::chrono::sys_days{std::chrono::year{ClockYear} / 1 / 1}};
int ModelYear = ClockYear;
DateTime SimStartDateTime, SimEndDateTime;
int SimHours = 1;
double TotalSimTime = 3600;
double ModelTime = 0;
double DtMain = 1;

namespace {

std::string TimeText(DateTime t, char separator) {
  const std::chrono::hh_mm_ss time{t - std::chrono::floor<std::chrono::days>(t)};
  char text[16];
  std::snprintf(text, sizeof text, "%02d%c%02d%c%02d", int(time.hours().count()), separator,
                int(time.minutes().count()), separator, int(time.seconds().count()));
  return text;
}

std::chrono::year_month_day DateOf(DateTime t) { return std::chrono::floor<std::chrono::days>(t); }

// The real year of a time of the clock: a run over New Year counts on.
int RealYear(DateTime t) { return ModelYear + int(DateOf(t).year()) - ClockYear; }

std::string DateText(DateTime t, int year) {
  char text[32];
  std::snprintf(text, sizeof text, "%02u.%02u.%d", unsigned(DateOf(t).month()), unsigned(DateOf(t).day()), year);
  return text;
}

}  // namespace

std::string ModelTimeStr() { return TimeText(ModelDateTime, '.'); }
std::string ModelClockStr() { return TimeText(ModelDateTime, ':'); }
std::string ModelDateStr() { return DateToModelYearStr(ModelDateTime); }
std::string ModelDateStr2018() { return DateText(ModelDateTime, ClockYear); }

std::string ModelDateISOStr() {
  char text[32];
  std::snprintf(text, sizeof text, "%d-%02u-%02u", RealYear(ModelDateTime), unsigned(DateOf(ModelDateTime).month()),
                unsigned(DateOf(ModelDateTime).day()));
  return text;
}

std::string TimeToHMSStr(DateTime t) { return TimeText(t, ':'); }
std::string DateToModelYearStr(DateTime t) { return DateText(t, RealYear(t)); }

std::string DurationStr(DateTime from, DateTime to) {
  const std::chrono::hh_mm_ss time{std::chrono::floor<std::chrono::seconds>(to - from)};
  return std::to_string(time.hours().count()) + "h " + std::to_string(time.minutes().count()) + "min " +
         std::to_string(time.seconds().count()) + "s";
}

DateTime AddSeconds(DateTime t, double seconds) { return t + std::chrono::milliseconds(std::llrint(seconds * 1000)); }

}  // namespace quorvel
