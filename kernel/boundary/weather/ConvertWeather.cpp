#include "kernel/boundary/weather/ConvertWeather.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "kernel/boundary/forcing/ForcingFile.h"
#include "kernel/boundary/weather/MetDataSource.h"
#include "kernel/boundary/weather/WeatherText.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"

namespace quorvel {

namespace {

constexpr int Failed = 1, WrongArguments = 2;
constexpr std::size_t HoursOfAYear = 365 * 24;

constexpr const char* Help = R"(Usage: ConvertWeather [OPTIONS] INPUT OUTPUT

Turns a weather file into a forcing file for Quorvel4. The extension of INPUT tells its kind:
  .epw  EnergyPlus weather year
  .try  test reference year, in the layout of 1986
  .mdx  meteorological data source
  .csv  measurements, a line for every half hour with ten fields: dd.mm.yyyy, hh:mm:ss, three values
        of the sky, temperature (K), relative humidity (%), wind speed (m/s), wind direction (degrees),
        precipitation (mm)

Options for .csv, with their defaults:
  --sky radiation        radiation: direct, diffuse, long-wave (W/m2); clouds: low, medium, high (oktas); none
  --surface horizontal   what the direct radiation falls on; lambert: a plane normal to the beam
  --separator ,          between the fields; a character, or tab
  --decimal .            in the numbers
  --header yes           the first line is a header; or no
  --air-height 2         of the measurement of temperature and humidity (m)
  --wind-height 10       of the measurement of the wind (m)
  --z0 0.1               roughness length of the site (m)
)";

// --- Arguments -------------------------------------------------------------------------------------------------------

struct Request {
  std::string input, output;
  CSVLayout layout;
  bool hasOptions = false;
};

int Choice(const std::string& option, const std::string& text, std::initializer_list<std::string_view> choices) {
  const auto found = std::ranges::find(choices, text);
  if (found == choices.end()) throw std::invalid_argument(option + " can't be \"" + text + "\"");
  return int(found - choices.begin());
}

char Character(const std::string& option, const std::string& text) {
  if (text == "tab") return '\t';
  if (text.size() != 1) throw std::invalid_argument(option + " takes one character");
  return text[0];
}

bool IsHeight(double metres) { return metres > 0 && metres < ColumnTop; }

float Height(const std::string& option, const std::string& text) {
  const float metres = ReadStepNumber(text).value_or(Missing);
  if (!IsHeight(metres)) throw std::invalid_argument(option + " takes metres above 0 and below 2500");
  return metres;
}

void SetOption(CSVLayout& layout, const std::string& option, const std::string& text) {
  if (option == "--sky")
    layout.RadOrClouds = SkyValues(Choice(option, text, {"radiation", "clouds", "none"}));
  else if (option == "--surface")
    layout.aRadSurface = tRadiationSurface(Choice(option, text, {"horizontal", "lambert"}));
  else if (option == "--separator")
    layout.valueSep = Character(option, text);
  else if (option == "--decimal")
    layout.decSep = Character(option, text);
  else if (option == "--header")
    layout.header = Choice(option, text, {"no", "yes"}) == 1;
  else if (option == "--air-height")
    layout.measureHeightTempQspec = Height(option, text);
  else if (option == "--wind-height")
    layout.measureHeightWind = Height(option, text);
  else if (option == "--z0")
    layout.z0 = Height(option, text);
  else
    throw std::invalid_argument("there is no option " + option);
}

Request ReadArguments(const std::vector<std::string>& arguments) {
  Request request;
  std::vector<std::string> files;
  for (std::size_t n = 0; n < arguments.size(); ++n) {
    if (arguments[n].starts_with("--")) {
      SetOption(request.layout, arguments[n], n + 1 < arguments.size() ? arguments[n + 1] : "");
      request.hasOptions = true;
      ++n;
    } else {
      files.push_back(AbsolutePath(arguments[n]));
    }
  }
  if (files.size() != 2) throw std::invalid_argument("it takes an input and an output file");
  request.input = files[0], request.output = files[1];

  const CSVLayout& layout = request.layout;
  if (request.hasOptions && !HasExtension(request.input, ".csv"))
    throw std::invalid_argument("the options are for .csv files only");
  if (layout.valueSep == layout.decSep) throw std::invalid_argument("--separator and --decimal must differ");
  if (layout.z0 >= std::min(layout.measureHeightTempQspec, layout.measureHeightWind))
    throw std::invalid_argument("--z0 must lie below the heights of the measurements");
  return request;
}

// --- The kinds of input ----------------------------------------------------------------------------------------------

// Each Load returns the number of records in the file.

std::size_t LoadEPW(tMetDataSource& source, const std::string& path) {
  source.loadFromEPW(path);
  const std::size_t records = source.fEPWLocation->fMetParamList.size();
  if (records > 0 && records != HoursOfAYear)
    throw std::runtime_error("it has " + std::to_string(records) + " records instead of the 8760 hours of a year");
  return records;
}

// A year of which a part is missing would get weather that never was.
void RequireWholeYear(const std::vector<tTRYFile::tMetParam>& records) {
  std::vector<DateTime> times;
  for (const auto& record : records) times.push_back(record.fDateTime);
  std::ranges::sort(times);
  times.push_back(MovedByYears(times.front(), 1));
  for (std::size_t n = 1; n < times.size(); ++n)
    if (times[n] - times[n - 1] > std::chrono::days(1) + std::chrono::hours(1))
      throw std::runtime_error("it lacks more than a day: there is nothing between " + DayAndTime(times[n - 1]) +
                               " and " + DayAndTime(times[n]));
}

std::size_t LoadTRY(tMetDataSource& source, const std::string& path) {
  const bool unbroken = source.loadFromTRY(path);
  const auto& records = source.fTRYLocation->fMetParamList;
  if (records.empty()) return 0;
  if (!unbroken) throw std::runtime_error("two of its records have the same time");
  RequireWholeYear(records);
  return records.size();
}

// A table in degrees Celsius would make a forcing that ends a run in a panic.
void RequireKelvin(const std::vector<tPreImpulse>& steps) {
  constexpr float coldest = 180, hottest = 400;
  for (const tPreImpulse& step : steps)
    if (!IsMissing(step.fTemp) && (step.fTemp < coldest || step.fTemp > hottest))
      throw std::runtime_error("its temperatures must be in K, but that of " + DayAndTime(step.fDateTime) + " is " +
                               FixedText(step.fTemp, 1));
}

std::size_t LoadCSV(tMetDataSource& source, const std::string& path, const CSVLayout& layout) {
  const tLoadCSVRes result = source.loadFromCSV(path, layout);
  if (result.errorInLine >= 0)
    throw std::runtime_error("in the order of time, record " + IntText(result.errorInLine + 1) +
                             " is not 30 minutes after the one before it");
  if (!result.success)
    throw std::runtime_error(std::string("its second line is no record of ten fields separated by \"") +
                             layout.valueSep + "\"");
  RequireKelvin(source.fTimesteps);
  return source.fTimesteps.size();
}

std::size_t LoadMDX(tMetDataSource& source, const std::string& path) {
  if (TDataXStorage().GetDataXFileMetadata(path).ContentInfo != tMetDataSource::MDXFiletype)
    throw std::runtime_error("it is no meteorological data source");
  source.loadFromMDX(path);
  if (source.fDataSource == fInvalid) throw std::runtime_error("it names no origin of its data (dataSrc)");
  if (!IsHeight(source.fMeasurementHeightTempQ) || !IsHeight(source.fMeasurementHeightWind))
    throw std::runtime_error("it lacks the heights of its measurements (measHeightTQ, measHeightWind)");
  return source.fTimesteps.size();
}

std::size_t Load(tMetDataSource& source, const Request& request) {
  if (!FileExists(request.input)) throw std::runtime_error("there is no such file");
  const std::string extension = ToUpper(ExtensionOf(request.input));
  if (extension == ".EPW") return LoadEPW(source, request.input);
  if (extension == ".TRY") return LoadTRY(source, request.input);
  if (extension == ".CSV") return LoadCSV(source, request.input, request.layout);
  if (extension == ".MDX") return LoadMDX(source, request.input);
  throw std::runtime_error("its extension is none of .epw, .try, .csv and .mdx");
}

void ReportGaps(const std::vector<tEPWLocation::tMetParam>& records, std::ostream& out) {
  const auto filled = std::ranges::count(records, true, &tEPWLocation::tMetParam::fContainsInterpolVal);
  const auto dark = std::ranges::count_if(
      records, [](const auto& record) { return !record.fGlobHorRad.valid() || !record.fDiffHorRad.valid(); });
  if (filled > 0) out << "Records that lacked values, which are interpolated: " << filled << "\n";
  if (dark > 0) out << "Records whose sunlight is missing and can't be interpolated: " << dark << "\n";
}

void Convert(const Request& request, std::ostream& out) {
  std::error_code noOutputYet;
  if (std::filesystem::equivalent(ExistingPath(request.input), ExistingPath(request.output), noOutputYet))
    throw std::runtime_error("the output would replace it");
  tMetDataSource source;
  const std::size_t records = Load(source, request);
  if (records == 0) throw std::runtime_error("it holds no records");

  tFOFile forcing;
  forcing.LoadFromMetDataSource(source);
  forcing.SaveToFile(request.output);
  out << "Wrote " << request.output << ": " << forcing.fTimesteps.size() << " steps from "
      << DayAndTime(forcing.getForcingStartDateTime()) << " to " << DayAndTime(forcing.getForcingEndDateTime())
      << ", made of " << records << " records\n";
  if (source.fEPWLocation) ReportGaps(source.fEPWLocation->fMetParamList, out);
}

}  // namespace

int ConvertWeather(const std::vector<std::string>& arguments, std::ostream& out, std::ostream& errors) {
  if (std::ranges::count(arguments, "--help") > 0) {
    out << Help;
    return 0;
  }
  Request request;
  try {
    request = ReadArguments(arguments);
    Convert(request, out);
    return 0;
  } catch (const std::invalid_argument& error) {
    errors << "ConvertWeather: " << error.what() << "; see --help\n";
    return WrongArguments;
  } catch (const std::exception& error) {
    errors << "ConvertWeather: can't convert " << request.input << ": " << error.what() << "\n";
    return Failed;
  }
}

}  // namespace quorvel
