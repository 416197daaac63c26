#include "kernel/boundary/weather/EPWFile.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "common/workspace/Location.h"
#include "kernel/boundary/forcing/ForcingStep.h"
#include "kernel/boundary/weather/RecordFormulas.h"
#include "kernel/boundary/weather/WeatherText.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/SunPosition.h"

namespace quorvel {

namespace {

using Record = tEPWLocation::tMetParam;

constexpr std::size_t HeaderLines = 8, GroundLine = 3;
constexpr std::size_t LocationFields = 8, TimeZoneField = 8, FieldsOfADepth = 16, DataFields = 35;
constexpr std::size_t MonthField = 1, DayField = 2, HourField = 3, FlagsField = 5, WindDirField = 20;
constexpr float NoPrecipitationDepth = 999, NoPrecipitationQuantity = 99;
constexpr float SensorAtNight = -20;  // Wh/m²; a sensor that cools towards the sky tells a little less than 0

// In Pa. The exponent is not that of the Magnus formula; the long-wave radiation below is tried with this one.
double VapourPressure(const Record& record) {
  const double T = record.fBulbTemp.value;
  const auto saturation = float(6.112 * std::exp((17.62 * T + ZeroCelsius) / (T + 516.27)));
  return double(record.fQrel.value) * saturation;
}

// --- Reading ---------------------------------------------------------------------------------------------------------

std::vector<tSoilParam> ReadGround(std::string_view line) {
  std::vector<std::string_view> fields = SplitAt(line, ',');
  if (fields.size() < 2 || Trim(fields[1]).empty()) return {};
  const int depths = RequireInteger(fields[1], "the number of ground temperatures in line 4");
  if (depths > std::ssize(fields) || int(2 + FieldsOfADepth * std::max(depths, 0)) > std::ssize(fields))
    throw std::runtime_error("line 4 holds fewer ground temperatures than it says");

  std::vector<tSoilParam> ground(std::max(depths, 0));
  auto field = fields.begin() + 2;
  for (tSoilParam& soil : ground) {
    for (float* value : {&soil.fDepth, &soil.fConductivity, &soil.fDensity, &soil.fSpecificHeat})
      *value = ParseEPWValue(*field++);
    for (float& temperature : soil.fTempMonthAr) temperature = ParseEPWValue(*field++);
  }
  return ground;
}

// Records that are missing would move all that follow, and put daylight into the night.
void RequirePlace(const std::vector<std::string_view>& fields, DateTime expected) {
  const DateTime day =
      RequireDay(RequireInteger(fields[DayField], "the day"), RequireInteger(fields[MonthField], "the month"));
  const std::string time = DayAndTime(day + std::chrono::hours(RequireInteger(fields[HourField], "the hour")));
  if (time != DayAndTime(expected))
    throw std::runtime_error("its time is " + time + " where " + DayAndTime(expected) + " must stand");
}

Record ReadRecord(std::string_view line, DateTime time) {
  std::vector<std::string_view> fields = SplitAt(line, ',');
  fields.resize(DataFields);  // many files lack the last columns
  RequirePlace(fields, time);
  if (!Trim(fields[WindDirField]).empty() && !ReadStepNumber(Trim(fields[WindDirField])))
    throw std::runtime_error("the wind direction is not a number");

  Record r;
  r.fDateTime = time;
  auto field = fields.begin() + FlagsField;
  r.fDataSource = *field++;
  // clang-format off
  for (float* value : {&r.fBulbTemp.value, &r.fDewPoint.value, &r.fQrel.value, &r.fAtmPressure.value,
                       &r.fExHorRad, &r.fExDirRad, &r.fHorInfraredRadInt.value,
                       &r.fGlobHorRad.value, &r.fDirRadNorm, &r.fDiffHorRad.value,
                       &r.fGlobalHorIlluminance, &r.fDirNorIlluminance, &r.fDiffHorIlluminance, &r.fZenithIlluminance,
                       &r.fWindDir.value, &r.fWindSpd.value, &r.fSkyCoverTotal.value, &r.fSkyCoverOpaque,
                       &r.fVisibility, &r.fCeilingHeight, &r.fPresentWeatherObs, &r.fPresentWeatherCodes,
                       &r.fPrecWater, &r.fAerosolOptDepth, &r.fSnowDepth, &r.fDSinceSnow, &r.fAlbedo,
                       &r.fLiqPrecDepth, &r.fLiqPrecQuant})
    *value = ParseEPWValue(*field++);
  // clang-format on
  r.fAtmPressure.value /= 100;  // the file has Pa
  return r;
}

// That of the file, unless the sun would stand highest far from noon: some files give the longitude with the wrong
// sign, or none.
float TimeZoneOf(const std::vector<std::string_view>& location, float longitude) {
  const float given = location.size() > TimeZoneField ? ParseEPWValue(location[TimeZoneField]) : Missing;
  const bool isLikely = std::abs(given) <= 14 && std::abs(std::remainder(given - longitude / 15, 24)) <= 4;
  return isLikely ? given : std::round(longitude / 15);
}

// --- Gaps ------------------------------------------------------------------------------------------------------------

template <class Quantity>
float StepTowards(Quantity a, Quantity b, int steps) {
  return float(a.value + (double(b.value) - a.value) / steps);
}

// The shorter way round: between 350 and 10 degrees lies the north.
float StepTowards(tWindDir a, tWindDir b, int steps) {
  return float(std::fmod(a.value + std::remainder(double(b.value) - a.value, 360) / steps + 360, 360));
}

// Fills the gaps of one quantity, and with them the same records of the quantities that go with it.
template <class Tested, class... Others>
void FillGaps(std::vector<Record>& records, Tested Record::*tested, Others Record::*... others) {
  const int count = int(records.size());
  const auto isValid = [&](int n) { return (records[n].*tested).valid(); };
  const auto findValid = [&](int n, int direction) {
    while (n >= 0 && n < count && !isValid(n)) n += direction;
    return n;
  };
  const auto fill = [&](int n, int from, int to, int steps) {
    const auto oneStep = [&](auto quantity) {
      (records[n].*quantity).value = StepTowards(records[from].*quantity, records[to].*quantity, steps);
    };
    oneStep(tested), (oneStep(others), ...);
    records[n].fContainsInterpolVal = true;
  };

  const int first = findValid(0, 1), last = findValid(count - 1, -1);
  if (first == count) return;
  if (first > 0) fill(0, last, first, count + first - last - 1);
  if (last < count - 1) fill(count - 1, last, 0, count - 1 - last);
  for (int n = 1; n < count - 1; ++n) {
    if (isValid(n)) continue;
    const int next = std::min(findValid(n, 1), count - 1);
    fill(n, n - 1, next, next - (n - 1));
  }
}

// The sine of the sun's height in the middle of the hour that a record tells of.
std::vector<double> SunOfRecords(const tEPWLocation& file) {
  const TLocation place{.Name = file.fLocName,
                        .latitude = file.fLocLat,
                        .longitude = file.fLocLong,
                        .timezoneLongitude = 15 * file.fTimeZone};
  std::vector<double> sun;
  for (const Record& record : file.fMetParamList)
    sun.push_back(SinDeg(CalcSunPosition(record.fDateTime - std::chrono::minutes(30), place).height));
  return sun;
}

// Nights are dark. By day the light lies on the line between the hours beside a gap, unless the sun stands so low in
// both that they tell nothing of the noon between them. No hour is brighter than the sun above the atmosphere.
void FillLight(std::vector<Record>& records, tGlobHorRad Record::*light, const std::vector<double>& sun) {
  const int count = int(records.size());
  const auto at = [&](int n) -> tGlobHorRad& { return records[n % count].*light; };
  for (int n = 0; n < count; ++n)
    if (!at(n).valid() && sun[n] <= 0) at(n).value = 0;

  int before = 0;
  while (before < count && !at(before).valid()) ++before;
  if (before == count) return;
  for (const int end = before + count; before < end;) {
    int behind = before + 1;
    double highest = 0;
    for (; !at(behind).valid(); ++behind) highest = std::max(highest, sun[behind % count]);
    const double perHour = (double(at(behind).value) - at(before).value) / (behind - before);
    const bool tellsOfNoon = std::max(sun[before % count], sun[behind % count]) >= highest / 2;
    for (int n = before + 1; n < behind && tellsOfNoon; ++n) {
      const double line = at(before).value + perHour * (n - before);
      at(n).value = float(std::min(line, SolarConstant * sun[n % count]));
      records[n % count].fContainsInterpolVal = true;
    }
    before = behind;
  }
}

}  // namespace

float ParseEPWValue(std::string_view text) { return ReadStepNumber(Trim(text)).value_or(Missing); }

float Record::getLWRad() const {
  const auto emission = [](double celsius) { return 5.670367e-8 * std::pow(celsius + ZeroCelsius, 4); };
  const double clear = emission(fBulbTemp.value) * (0.79 - 0.174 * std::pow(10, -0.041 * VapourPressure(*this)));
  const double cloudy = emission(fDewPoint.value);
  const double cover = fSkyCoverTotal.value / 10.0;
  return float(cover * cloudy + (1 - cover) * clear);
}

float Record::getQspec() const {
  if (!fBulbTemp.valid() || !fQrel.valid()) return Missing;
  return float(VapourDensity(VapourPressure(*this), fBulbTemp.value + ZeroCelsius));
}

float Record::getTpot() const {
  if (!fBulbTemp.valid() || !fAtmPressure.valid()) return Missing;
  return float(PotentialTemperature(fBulbTemp.value + ZeroCelsius, fAtmPressure.value));
}

float Record::getQuorPrecip() const {
  if (fLiqPrecDepth < 0 || fLiqPrecDepth >= NoPrecipitationDepth) return 0;
  const bool hoursGiven = fLiqPrecQuant > 0 && fLiqPrecQuant < NoPrecipitationQuantity;
  return hoursGiven ? fLiqPrecDepth / fLiqPrecQuant : fLiqPrecDepth;
}

void tEPWLocation::LoadFromEPWFile(const std::string& aFileName) {
  const std::vector<std::string> lines = ReadWeatherLines(aFileName);
  if (lines.size() < HeaderLines || !ContainsIgnoringCase(SplitAt(lines[0], ',')[0], "LOCATION"))
    throw std::runtime_error("it is no EPW file, which begins with LOCATION and has a header of 8 lines");
  const std::vector<std::string_view> location = SplitAt(lines[0], ',');
  if (location.size() < LocationFields) throw std::runtime_error("line 1 lacks latitude and longitude");
  fLocName = location[1];
  fLocLat = ParseEPWValue(location[6]);
  fLocLong = ParseEPWValue(location[7]);
  fTimeZone = TimeZoneOf(location, fLocLong);
  fSoilParamList = ReadGround(lines[GroundLine]);

  fMetParamList.clear();
  DateTime time = MakeDateTime(ClockYear, 1, 1);
  ForEachDataLine(lines, HeaderLines, [&](std::string_view line) {
    time += std::chrono::hours(1);
    fMetParamList.push_back(ReadRecord(line, time));
  });
}

void tEPWLocation::fillInvalidVals() {
  FillGaps(fMetParamList, &Record::fWindDir);  // first, so that the next line finds no gap in it
  FillGaps(fMetParamList, &Record::fWindSpd, &Record::fWindDir);
  FillGaps(fMetParamList, &Record::fAtmPressure);
  FillGaps(fMetParamList, &Record::fBulbTemp);
  FillGaps(fMetParamList, &Record::fQrel);
  FillGaps(fMetParamList, &Record::fDewPoint);
  for (Record& record : fMetParamList)
    for (float* light : {&record.fDiffHorRad.value, &record.fGlobHorRad.value})
      if (*light < 0 && *light > SensorAtNight) *light = 0;
  if (std::abs(fLocLat) <= 90 && std::abs(fLocLong) <= 180) {  // else nobody knows when its night is
    const std::vector<double> sun = SunOfRecords(*this);
    FillLight(fMetParamList, &Record::fDiffHorRad, sun);
    FillLight(fMetParamList, &Record::fGlobHorRad, sun);
  }
  FillGaps(fMetParamList, &Record::fSkyCoverTotal);
}

}  // namespace quorvel
