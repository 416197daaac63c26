// A table of measurements becomes a data source.

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "kernel/boundary/weather/HalfHours.h"
#include "kernel/boundary/weather/MetDataSource.h"
#include "kernel/boundary/weather/WeatherText.h"
#include "kernel/model/Constants.h"

namespace quorvel {

namespace {

enum Field { Date, Time, Sky1, Sky2, Sky3, Temperature, Humidity, Speed, Direction, Precipitation, FieldCount };

DateTime ReadTime(std::string_view dateText, std::string_view timeText) {
  const std::vector<std::string_view> date = SplitAt(dateText, '.'), time = SplitAt(timeText, ':');
  if (date.size() < 3 || time.size() < 3) throw std::runtime_error("it doesn't begin with dd.mm.yyyy and hh:mm:ss");
  RequireInteger(date[2], "the year");
  const DateTime day = RequireDay(RequireInteger(date[0], "the day"), RequireInteger(date[1], "the month"));
  const auto onClock = [](std::string_view text, const std::string& meaning, int limit) {
    const int value = RequireInteger(text, meaning);
    if (value < 0 || value >= limit) throw std::runtime_error(meaning + " must lie from 0 to " + IntText(limit - 1));
    return value;
  };
  return day + std::chrono::hours(onClock(time[0], "the hour", 24)) +
         std::chrono::minutes(onClock(time[1], "the minute", 60)) +
         std::chrono::seconds(onClock(time[2], "the second", 60));
}

float SpecificHumidity(double T, double relative) {
  if (IsMissing(T) || IsMissing(relative)) return Missing;
  T = std::clamp(T, 250.0, 400.0);
  const auto saturation = float(6.112 * std::exp(17.67 * (T - 273.16) / (T - 29.66)));  // hPa
  return float(double(saturation) / StandardPressure * 611.2 * relative / 100);
}

tPreImpulse ReadStep(std::string_view line, const CSVLayout& layout) {
  const std::vector<std::string_view> fields = SplitAt(line, layout.valueSep);
  if (fields.size() < FieldCount) throw std::runtime_error("it has fewer than ten fields");
  const auto number = [&](Field field) { return tMetDataSource::getFloatFromString(fields[field], layout.decSep); };

  tPreImpulse step{.fDateTime = ReadTime(fields[Date], fields[Time])};
  if (layout.RadOrClouds == SkyValues::Radiation)
    step.fdirRad = number(Sky1), step.fdifRad = number(Sky2), step.flwRad = number(Sky3);
  if (layout.RadOrClouds == SkyValues::Clouds)
    step.flClouds = number(Sky1), step.fmClouds = number(Sky2), step.fhClouds = number(Sky3);
  step.fPrecipitation = number(Precipitation);
  step.fPressure = StandardPressure;
  step.fTemp = number(Temperature);
  step.fQSpec = SpecificHumidity(step.fTemp, number(Humidity));
  step.fWindSpeed = number(Speed);
  step.fWindDir = number(Direction);
  return step;
}

}  // namespace

float tMetDataSource::getFloatFromString(std::string_view aString, char decSep) {
  std::string text(Trim(aString));
  if (text.empty()) return Missing;
  const bool foreignPoint = decSep != '.' && text.find('.') != text.npos;  // may separate thousands
  std::ranges::replace(text, decSep, '.');
  const std::optional<float> value = ReadStepNumber(text);
  if (!value || foreignPoint) throw std::runtime_error("\"" + FirstCharacters(aString, 20) + "\" is not a number");
  return *value;
}

tLoadCSVRes tMetDataSource::loadFromCSV(const std::string& aFilename, const CSVLayout& layout) {
  const std::vector<std::string> lines = ReadWeatherLines(aFilename);
  if (lines.size() < 2 || std::ranges::count(lines[1], layout.valueSep) != FieldCount - 1) return {};

  fDataSource = fMeasured;
  fRadSurface = layout.aRadSurface;
  fMeasurementHeightTempQ = layout.measureHeightTempQspec;
  fMeasurementHeightWind = layout.measureHeightWind;
  fRadOrCloudsOrNothing = layout.RadOrClouds;
  fZ0 = layout.z0;

  std::vector<tPreImpulse> steps;
  ForEachDataLine(lines, layout.header ? 1 : 0,
                  [&](std::string_view line) { steps.push_back(ReadStep(line, layout)); });
  SortByTime(steps);
  if (const int position = FirstBreak(steps); position >= 0) return {.errorInLine = position};
  fTimesteps.insert(fTimesteps.end(), steps.begin(), steps.end());
  return {.success = true};
}

}  // namespace quorvel
