#include "kernel/boundary/weather/TRYFile.h"

#include <cmath>
#include <stdexcept>
#include <string_view>

#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
#include "kernel/boundary/weather/RecordFormulas.h"
#include "kernel/boundary/weather/WeatherText.h"
#include "kernel/model/Constants.h"

namespace quorvel {

namespace {

using Record = tTRYFile::tMetParam;

constexpr std::size_t HeaderLines = 24, LineLength = 80, PositionFields = 12;

double NumberOrZero(std::string_view text) { return StrictReal(text).value_or(0); }

int IntegerOrZero(std::string_view text) { return StrictInt(text).value_or(0); }

// The last blank of a run separates two fields, and so does an asterisk.
void ReadPosition(std::string_view text, tTRYFile& file) {
  std::string line(Trim(text));
  for (std::size_t n = 0; n + 1 < line.size(); ++n)
    if (line[n] == ' ' && line[n + 1] != ' ') line[n] = '*';
  std::vector<std::string_view> fields = SplitAt(line, '*');
  fields.resize(PositionFields);
  file.fLocLat = NumberOrZero(Trim(fields[1]));
  file.fLocLong = NumberOrZero(Trim(fields[6]));
  file.fLocHeight = NumberOrZero(Trim(fields[11]));
}

Record ReadRecord(std::string_view line) {
  if (line.size() < LineLength) throw std::runtime_error("it lacks the 80 columns of a TRY file of 1986");
  const auto columns = [line](int first, int last) { return line.substr(first - 1, last - first + 1); };
  const auto number = [&columns](int first, int last) { return NumberOrZero(columns(first, last)); };

  const int day = RequireInteger(columns(2, 3), "the day in columns 2 and 3 of a TRY file of 1986");
  const int month = RequireInteger(columns(4, 5), "the month in columns 4 and 5 of a TRY file of 1986");
  return {.fDateTime = RequireDay(day, month) + std::chrono::hours(IntegerOrZero(columns(6, 7))),
          .fDataSource = "TRY",
          .fSkyCoverTotal = number(9, 12) * 8,
          .fWindDir = number(14, 16),
          .fWindSpd = number(18, 21),
          .fObsWeather = IntegerOrZero(columns(28, 29)),
          .fPrecWater = number(31, 34),
          .fAtmPressure = number(36, 41),
          .fBulbTemp = number(43, 47) + ZeroCelsius,
          .fQrel = number(49, 52) * 100,
          .fDirRadHor = number(54, 57),
          .fDifRadHor = number(59, 62),
          .fBrightnessLUX = number(64, 70),
          .fLWOutHor = number(72, 75),
          .fLWAtmosHor = number(77, 80)};
}

}  // namespace

double Record::getTPot() const { return PotentialTemperature(fBulbTemp, fAtmPressure); }

double Record::getQSpec() const {
  const double t = fBulbTemp - ZeroCelsius;
  const auto saturation = float(6.112 * std::exp(17.62 * t / (243.12 + t)));  // hPa
  return VapourDensity(float(fQrel * saturation), fBulbTemp);
}

void tTRYFile::LoadFromTRYFile(const std::string& aFileName) {
  const std::vector<std::string> lines = ReadWeatherLines(aFileName);
  if (lines.size() < 3) throw std::runtime_error("it is no TRY file, which begins with station and position");
  const std::vector<std::string_view> station = SplitAt(lines[1], ' ');
  fLocName = station.size() > 1 ? station[1] : "";
  ReadPosition(lines[2], *this);

  fMetParamList.clear();
  ForEachDataLine(lines, HeaderLines, [this](std::string_view line) { fMetParamList.push_back(ReadRecord(line)); });
}

}  // namespace quorvel
