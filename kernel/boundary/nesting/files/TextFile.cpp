// Nesting data as a keyed data file: an element for each step, and one for each profile with the time of its step.
#include <algorithm>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "kernel/boundary/forcing/StepTags.h"
#include "kernel/boundary/nesting/data/NSTGuest.h"
#include "kernel/model/Constants.h"
#include "kernel/model/input/InputCheck.h"

namespace quorvel {

namespace {

constexpr const char* ProfileElements[] = {"inflowFront", "inflowRear", "inflowLeft", "inflowRight"};  // by border

template <class Record>
struct RealTag {
  const char* name;
  float Record::*value;
};
constexpr RealTag<tNestTimeStep> StepTags[] = {{"dirRad", &tNestTimeStep::fdirRad},
                                               {"difRad", &tNestTimeStep::fdifRad},
                                               {"lwRad", &tNestTimeStep::flwRad},
                                               {"windInflow", &tNestTimeStep::fWindInflow}};
constexpr RealTag<tInflowProfile> ProfileTags[] = {{"hostPosX", &tInflowProfile::fHostPositionX},
                                                   {"hostPosY", &tInflowProfile::fHostPositionY},
                                                   {"zTopo", &tInflowProfile::fZTopo}};

// --- Reading ---------------------------------------------------------------------------------------------------------

DateTime ReadTime(const TDataXStorage& file, int n) {
  const std::string date = file.GetTagValueAsString(n, "date", "01.01.2000");
  const std::string time = file.GetTagValueAsString(n, "time", "12:00:00");
  if (const auto valid = ReadDateTime(date, time)) return *valid;
  throw std::runtime_error("\"" + date + "\" at \"" + time + "\" is no valid date and time");
}

tNestTimeStep ReadStep(const TDataXStorage& file, int n) {
  tNestTimeStep step;
  step.fDateTime = ReadTime(file, n);
  for (const auto& [name, value] : StepTags) step.*value = file.GetTagValueAsFloat(n, name, Missing);
  return step;
}

tInflowProfile ReadProfile(const TDataXStorage& file, int n) {
  tInflowProfile profile(1, 1);
  profile.fGridPositionI = file.GetTagValueAsInt(n, "gridPosI", Missing);
  profile.fGridPositionJ = file.GetTagValueAsInt(n, "gridPosJ", Missing);
  for (const auto& [name, value] : ProfileTags) profile.*value = file.GetTagValueAsFloat(n, name, Missing);
  file.GetTagValueAsFloatMatrix(n, "profileData", Missing, profile.fProfileData);
  return profile;
}

// A profile goes to the first step of its time; without one it is left out.
void ReadBorder(TDataXStorage& file, tInflowBorder border, std::vector<tNestTimeStep>& steps) {
  const int count = file.Collectelements(ProfileElements[border]);
  for (int n = 0; n < count; ++n) {
    const auto step = std::ranges::find(steps, ReadTime(file, n), &tNestTimeStep::fDateTime);
    if (step != steps.end()) step->Profiles(border).push_back(ReadProfile(file, n));
  }
}

// --- Writing ---------------------------------------------------------------------------------------------------------

void BeginElement(TDataXStorage& file, const char* name, DateTime time) {
  file.InitNewElement(name);
  WriteStepTime(file, time);
}

void WriteStep(TDataXStorage& file, const tNestTimeStep& step) {
  BeginElement(file, "nestTimeStep", step.fDateTime);
  for (const auto& [name, value] : StepTags) file.AddTagAsFloat(name, step.*value);
  file.FinalizeElement();
}

void WriteBorder(TDataXStorage& file, const tNestTimeStep& step, tInflowBorder border) {
  for (const tInflowProfile& profile : step.Profiles(border)) {
    BeginElement(file, ProfileElements[border], step.fDateTime);
    file.AddTagAsInt("gridPosI", profile.fGridPositionI);
    file.AddTagAsInt("gridPosJ", profile.fGridPositionJ);
    for (const auto& [name, value] : ProfileTags) file.AddTagAsFloat(name, profile.*value);
    const TArray2DFloat& data = profile.fProfileData;
    file.AddTagAsFloatMatrix("profileData", data.SizeI(), data.SizeJ(), 5, data);
    file.FinalizeElement();
  }
}

}  // namespace

bool tNSTGuest::LoadFromFile(const std::string& aFileName) try {
  TDataXStorage file;
  if (file.InitXFileReader(aFileName) < 0) throw std::runtime_error("It is missing or can't be opened");
  if (file.IsCutOff()) throw std::runtime_error("It breaks off, or it is no keyed data file");
  InputCheck(file, aFileName).CheckEnd();

  file.Collectelements("Header");
  fFiletype = file.GetTagValueAsString(0, "filetype", CurrentFiletype);
  fVersion = file.GetTagValueAsInt(0, "version", 1);
  fEncryptionLevel = file.GetTagValueAsInt(0, "encryptionlevel", 0);

  // A damaged number would be read as something else, and drive the run.
  file.SetDoubtReceiver([](const std::string& doubt) { throw std::runtime_error(doubt); });
  file.Collectelements("parameterinfo");
  TakeDataOrigin(file.GetTagValueAsInt(0, "dataOrigin", fQuorvel));
  fdX = file.GetTagValueAsFloat(0, "dx", 1), fdY = file.GetTagValueAsFloat(0, "dy", 1);
  fGridsII = file.GetTagValueAsInt(0, "grids_II", 1), fGridsJJ = file.GetTagValueAsInt(0, "grids_JJ", 1);

  const int count = file.Collectelements("nestTimeStep");
  for (int n = 0; n < count; ++n) fNestTimeStepList.push_back(ReadStep(file, n));
  for (const tInflowBorder border : AllBorders) ReadBorder(file, border, fNestTimeStepList);
  Sort();
  DropRepeatedSteps();
  return true;
} catch (const std::exception& error) {
  PostNestingError("The file can't be read: " + std::string(error.what()));
  return false;
}

void tNSTGuest::SaveToFile(const std::string& aFileName) {
  Sort();
  TDataXStorage file;
  file.SetDataXFileMetadata(
      {.ContentInfo = CurrentFiletype, .Version = 1, .Remark = "Nesting File", .EncryptionLevel = 6});
  file.InitXFileWriter(aFileName);

  file.InitNewElement("parameterinfo");
  file.AddTagAsInt("dataOrigin", fDataOrigin);
  file.AddTagAsFloat("dx", fdX), file.AddTagAsFloat("dy", fdY);
  file.AddTagAsInt("grids_II", fGridsII), file.AddTagAsInt("grids_JJ", fGridsJJ);
  file.FinalizeElement();

  for (const tNestTimeStep& step : fNestTimeStepList) WriteStep(file, step);
  for (const tNestTimeStep& step : fNestTimeStepList)
    for (const tInflowBorder border : AllBorders) WriteBorder(file, step, border);
  file.FinalizeXDataFile();
}

}  // namespace quorvel
