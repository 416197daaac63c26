#pragma once

#include <string>

#include "common/system/DateTime.h"

namespace quorvel {

// The model clock always runs in 2018, so that every run has the same days of the year; texts take the real year.
inline constexpr int ClockYear = 2018;

// Written by the application of the simulation description and advanced by the main loop.
extern DateTime ModelDateTime;
extern int ModelYear;  // real year of the start date
extern DateTime SimStartDateTime, SimEndDateTime;
extern int SimHours;         // hours to simulate
extern double TotalSimTime;  // the same in seconds

extern double ModelTime;  // seconds since the start of the main loop
extern double DtMain;     // current main time step, s

// Texts of the model clock.
std::string ModelTimeStr();      // hh.mm.ss
std::string ModelClockStr();     // hh:mm:ss
std::string ModelDateStr();      // dd.mm.yyyy
std::string ModelDateISOStr();   // yyyy-mm-dd
std::string ModelDateStr2018();  // dd.mm.2018

// Texts of any time of the model clock.
std::string TimeToHMSStr(DateTime t);        // hh:mm:ss
std::string DateToModelYearStr(DateTime t);  // dd.mm.yyyy
std::string DayAndMonthText(DateTime t);     // dd.mm.

// A date dd.mm.yyyy as yyyy-mm-dd, or with another separator.
std::string YearFirst(const std::string& date, char separator = '-');

// Now on the wall, as "dd.mm.yyyy@hh:mm:ss".
std::string WallClockText();

// The time between two moments, as "1h 2min 3s". They are in UTC: local time jumps twice a year.
std::string DurationStr(DateTime from, DateTime to);
DateTime UtcNow();

// The clock advanced by some seconds, in whole milliseconds.
DateTime AddSeconds(DateTime t, double seconds);

double SecondsBetween(DateTime from, DateTime to);

int YearOf(DateTime t);
DateTime MovedByYears(DateTime t, int count);  // 29 February becomes the 28th where the year lacks it

// The step of the weather series.
inline constexpr std::chrono::minutes HalfHour{30};
inline constexpr int HalfHoursOfAYear = 365 * 48;

}  // namespace quorvel
