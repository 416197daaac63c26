#include <chrono>
#include <functional>
#include <span>
#include <stdexcept>

#include "common/system/Files.h"
#include "kernel/boundary/nesting/files/NetCDFNestingFile.h"
#include "kernel/model/Clock.h"

namespace quorvel {

namespace {

using namespace std::chrono;

// The first step gives the sizes; no other may have fewer profiles.
tNetCDFNestingFile LayoutOf(const std::vector<tNestTimeStep>& steps) {
  if (steps.empty() || steps[0].fInflowFront.empty() || steps[0].fInflowLeft.empty() ||
      steps[0].fInflowFront[0].getHeightLevelCount() == 0)
    throw std::runtime_error("There are no border profiles");
  const tNetCDFNestingFile layout{steps.size(), std::size_t(steps[0].fInflowFront[0].getHeightLevelCount()),
                                  steps[0].fInflowLeft.size(), steps[0].fInflowFront.size()};
  for (const tNestTimeStep& step : steps)
    for (const tInflowBorder border : AllBorders)
      if (step.Profiles(border).size() < layout.ProfileCount(border))
        throw std::runtime_error("The step of " + DateTimeText(step.fDateTime) + " lacks border profiles");
  return layout;
}

// A run writes its first results one second after its start.
DateTime StartOfTimeAxis(DateTime first) {
  return floor<seconds>(first) - floor<minutes>(first) == seconds(1) ? first - seconds(1) : first;
}

std::string TimeUnits(DateTime start) { return "Minutes since " + YearFirst(DateText(start)) + " " + TimeText(start); }

template <class List, class Value>
std::vector<float> Gathered(const List& list, const Value& valueOf) {
  std::vector<float> values;
  for (const auto& item : list) values.push_back(float(std::invoke(valueOf, item)));
  return values;
}

class Writer {
 public:
  Writer(const tNSTGuest& data, const std::string& path)
      : data_(data),
        steps_(data.fNestTimeStepList),
        layout_(LayoutOf(steps_)),
        start_(StartOfTimeAxis(steps_[0].fDateTime)),
        file_(path, NetCDFFile::Create) {}

  void Write() {
    time_ = file_.DefineDimension("Time", layout_.fDimTime);
    k_ = file_.DefineDimension("GridsK", layout_.fDimK);
    j_ = file_.DefineDimension("GridsJ", layout_.fDimJ);
    i_ = file_.DefineDimension("GridsI", layout_.fDimI);
    setGlobalAttributes();
    defineDimVars();
    defineAllVarsInFile();
    file_.EndDefinitions();
    WriteAxes();
    for (const tInflowBorder border : AllBorders) WriteBorder(border);  // left and right keep the corners
    file_.Close();
  }

 private:
  void setGlobalAttributes() {
    file_.PutInt(NetCDFFile::Global, "NestingFileVersion", 1);
    file_.PutInt(NetCDFFile::Global, "DataOrigin", data_.fDataOrigin);
    file_.PutFloat(NetCDFFile::Global, "SizeDX", data_.fdX);
    file_.PutFloat(NetCDFFile::Global, "SizeDY", data_.fdY);
  }

  void defineDimVars() {
    DefineGridAxes(file_, i_, j_, k_);
    const int time = DefineAxis(file_, {"Time", "Time", "", TimeUnits(start_), "T"}, time_);
    for (std::size_t n = 0; n < data_.GivenSkyValues().size(); ++n)
      file_.PutFloats(time, SkyAttributes(data_.fDataOrigin)[n], Gathered(steps_, data_.GivenSkyValues()[n]));
    DefineGridMapping(file_, {.zone = 0});  // nesting data have no place on the map
    file_.PutFloat(file_.VariableID(GridMappingName), "semi_minor_axis", 6356752);  // in whole metres here
  }

  void defineAllVarsInFile() {
    terrain_.Define(file_, {time_, j_, i_}, {1, layout_.fDimJ, layout_.fDimI});
    for (tProfileVariable& entry : variables_)
      entry.variable.Define(file_, {time_, k_, j_, i_}, {1, layout_.fDimK, layout_.fDimJ, layout_.fDimI});
  }

  void WriteAxes() {
    const tNestTimeStep& first = steps_[0];
    std::vector<float> heights(layout_.fDimK);
    for (int k = 0; k < std::ssize(heights); ++k) heights[k] = first.fInflowFront[0].getHeight(k);
    const auto sinceStart = [this](const tNestTimeStep& step) { return (step.fDateTime - start_) / 1.0min; };
    file_.Write(file_.VariableID("GridsI"), Gathered(first.fInflowFront, &tInflowProfile::fHostPositionX));
    file_.Write(file_.VariableID("GridsJ"), Gathered(first.fInflowLeft, &tInflowProfile::fHostPositionY));
    file_.Write(file_.VariableID("GridsK"), heights);
    file_.Write(file_.VariableID("Time"), Gathered(steps_, sinceStart));
  }

  void WriteBorder(tInflowBorder border) {
    const auto profilesOf = [&](const tNestTimeStep& step) {
      return std::span(step.Profiles(border)).first(layout_.ProfileCount(border));
    };
    std::vector<float> values;
    for (const tNestTimeStep& step : steps_)
      for (const tInflowProfile& profile : profilesOf(step)) values.push_back(profile.fZTopo);
    file_.Write(terrain_.fID, layout_.BlockOf(border, layout_.TerrainShape()), values);

    for (const auto& [row, variable] : variables_) {
      values.clear();
      for (const tNestTimeStep& step : steps_)
        for (int k = 0; k < int(layout_.fDimK); ++k)
          for (const tInflowProfile& profile : profilesOf(step)) values.push_back(profile.ValueOrMissing(row, k));
      file_.Write(variable.fID, layout_.BlockOf(border, layout_.ProfileShape()), values);
    }
  }

  const tNSTGuest& data_;
  const std::vector<tNestTimeStep>& steps_;
  const tNetCDFNestingFile layout_;
  const DateTime start_;
  NetCDFFile file_;
  int time_ = 0, k_ = 0, j_ = 0, i_ = 0;  // the dimensions
  tVariable terrain_ = TerrainVariable();
  std::vector<tProfileVariable> variables_ = ProfileVariables();
};

}  // namespace

void tNSTGuest::SaveToNetCDFFile(const std::string& aFileName) {
  Sort();
  try {
    OutputFolder output(aFileName);
    Writer(*this, output.File()).Write();
    output.Finish();
  } catch (const std::exception& error) {
    throw std::runtime_error("The nesting file " + aFileName + " can't be written: " + error.what());
  }
}

}  // namespace quorvel
