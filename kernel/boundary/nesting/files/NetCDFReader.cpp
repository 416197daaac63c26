#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "kernel/boundary/nesting/files/NetCDFNestingFile.h"
#include "kernel/model/Memory.h"

namespace quorvel {

namespace {

constexpr float FarthestTime = 1e9;  // minutes

// The library doesn't say what it was asked for when it fails.
template <class Read>
auto Named(const std::string& name, const Read& read) try {
  return read(name);
} catch (const NetCDFError& error) {
  throw std::runtime_error(name + ": " + error.what());
}

// Of a text like "Minutes since 2018-07-22 06:00:00".
DateTime StartOfTimeAxis(const std::string& units) {
  constexpr std::string_view minutes[] = {"MINUTES", "MINUTE", "MINS", "MIN"};
  if (std::ranges::count(minutes, ToUpper(units.substr(0, units.find(' ')))) == 0)
    throw std::runtime_error("Time: \"" + units + "\" doesn't count minutes");
  int year, month, day, hour, minute, second;
  if (std::sscanf(units.c_str(), "%*s %*s %4d-%2d-%2d %2d:%2d:%2d", &year, &month, &day, &hour, &minute, &second) ==
      6) {
    char date[40], time[40];
    std::snprintf(date, sizeof date, "%02d.%02d.%04d", day, month, year);
    std::snprintf(time, sizeof time, "%02d:%02d:%02d", hour, minute, second);
    if (const auto start = ReadDateTime(date, time)) return *start;
  }
  throw std::runtime_error("Time: \"" + units + "\" names no date and time");
}

class Reader {
 public:
  explicit Reader(const std::string& path)
      : file_(ExistingPath(path), NetCDFFile::ReadOnly),
        layout_{Length("Time"), Length("GridsK"), Length("GridsJ"), Length("GridsI")} {
    CheckSizes();
  }

  const tNetCDFNestingFile& Layout() const { return layout_; }

  int Int(const char* name) const {
    return Named(name, [&](const auto& name) { return file_.GetInt(NetCDFFile::Global, name); });
  }
  float Float(const char* name) const {
    return Named(name, [&](const auto& name) { return file_.GetFloat(NetCDFFile::Global, name); });
  }

  std::vector<tNestTimeStep> ReadSteps(const tNSTGuest& header) const {
    std::vector<tNestTimeStep> steps = ReadTimes();
    for (std::size_t n = 0; n < header.GivenSkyValues().size(); ++n)
      ReadSkyValue(SkyAttributes(header.fDataOrigin)[n], header.GivenSkyValues()[n], steps);
    const std::vector<float> heights = ReadAxis("GridsK", layout_.fDimK);
    for (const tInflowBorder border : AllBorders) {
      AddProfiles(border, heights, steps);
      for (const tProfileVariable& variable : ProfileVariables()) ReadRow(border, variable, steps);
    }
    return steps;
  }

 private:
  std::size_t Length(const char* dimension) const {
    return Named(dimension, [&](const auto& name) { return file_.DimensionLength(name); });
  }

  // A small file can claim any size.
  void CheckSizes() const {
    if (layout_.fDimK == 0 || layout_.fDimJ == 0 || layout_.fDimI == 0) throw std::runtime_error("Its grid is empty");
    const double profiles = 2 * (double(layout_.fDimI) + double(layout_.fDimJ)) * double(layout_.fDimTime + 1);
    const double bytes = sizeof(tInflowProfile) + double(layout_.fDimK) * sizeof(float[tInflowProfile::RowCount]);
    if (profiles * bytes > AvailableMemory())
      throw std::runtime_error("Its profiles need more memory than this computer has");
  }

  int VariableOfShape(const std::string& name, const std::vector<std::size_t>& shape) const {
    const int variable = file_.VariableID(name);
    if (file_.Shape(variable) != shape) throw NetCDFError("It has other dimensions than a nesting file");
    return variable;
  }

  std::vector<float> ReadAxis(const char* axis, std::size_t length) const {
    return Named(axis, [&](const auto& name) { return file_.Read(VariableOfShape(name, {length})); });
  }

  std::vector<float> ReadBorder(const tVariable& variable, tInflowBorder border,
                                const std::vector<std::size_t>& shape) const {
    return Named(variable.fName, [&](const auto& name) {
      return file_.Read(VariableOfShape(name, shape), layout_.BlockOf(border, shape));
    });
  }

  std::vector<tNestTimeStep> ReadTimes() const {
    const std::vector<float> times = ReadAxis("Time", layout_.fDimTime);
    const DateTime start = StartOfTimeAxis(
        Named("units", [&](const auto& name) { return file_.GetText(file_.VariableID("Time"), name); }));
    std::vector<tNestTimeStep> steps;
    for (const float time : times) {
      if (!(std::abs(time) < FarthestTime)) throw std::runtime_error("Time: A step has no valid time");
      steps.emplace_back().fDateTime = start + std::chrono::minutes(std::llrint(time));
    }
    return steps;
  }

  void ReadSkyValue(const char* attribute, float tNestTimeStep::*value, std::vector<tNestTimeStep>& steps) const {
    const std::vector<float> values =
        Named(attribute, [&](const auto& name) { return file_.GetFloats(file_.VariableID("Time"), name); });
    if (values.size() != steps.size())
      throw std::runtime_error(std::string(attribute) + ": Not one value for each step");
    for (std::size_t t = 0; t < steps.size(); ++t) steps[t].*value = values[t];
  }

  // With their places and heights. The far borders lie at the number of columns, not at the last index.
  void AddProfiles(tInflowBorder border, const std::vector<float>& heights, std::vector<tNestTimeStep>& steps) const {
    tInflowProfile profile(tInflowProfile::RowCount, int(heights.size()));
    for (int k = 0; k < std::ssize(heights); ++k) profile.setHeightValue(k, heights[k]);
    profile.fGridPositionI = border == fRight ? int(layout_.fDimI) : 0;
    profile.fGridPositionJ = border == fRear ? int(layout_.fDimJ) : 0;
    int& along = RunsAlongI(border) ? profile.fGridPositionI : profile.fGridPositionJ;

    const std::vector<float> terrain = ReadBorder(TerrainVariable(), border, layout_.TerrainShape());
    auto height = terrain.begin();
    for (tNestTimeStep& step : steps)
      for (along = 0; along < int(layout_.ProfileCount(border)); ++along) {
        profile.fZTopo = *height++;
        step.Profiles(border).push_back(profile);
      }
  }

  void ReadRow(tInflowBorder border, const tProfileVariable& variable, std::vector<tNestTimeStep>& steps) const {
    const std::vector<float> values = ReadBorder(variable.variable, border, layout_.ProfileShape());
    auto value = values.begin();
    for (tNestTimeStep& step : steps)
      for (int k = 0; k < int(layout_.fDimK); ++k)
        for (tInflowProfile& profile : step.Profiles(border)) profile.fProfileData(variable.row, k) = *value++;
  }

  const NetCDFFile file_;
  const tNetCDFNestingFile layout_;
};

}  // namespace

// A failed load adds no step.
bool tNSTGuest::LoadFromNetCDFFile(const std::string& aFileName) try {
  const Reader file(aFileName);
  fVersion = file.Int("NestingFileVersion");
  TakeDataOrigin(file.Int("DataOrigin"));
  fdX = file.Float("SizeDX"), fdY = file.Float("SizeDY");
  fGridsII = int(file.Layout().fDimI), fGridsJJ = int(file.Layout().fDimJ);
  for (tNestTimeStep& step : file.ReadSteps(*this)) fNestTimeStepList.push_back(std::move(step));
  Sort();
  DropRepeatedSteps();
  return true;
} catch (const std::exception& error) {
  PostNestingError("The file can't be read: " + std::string(error.what()));
  return false;
}

}  // namespace quorvel
