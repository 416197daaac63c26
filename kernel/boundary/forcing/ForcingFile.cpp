#include "kernel/boundary/forcing/ForcingFile.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <map>
#include <tuple>
#include <utility>

#include "common/keyedfile/DataXStorage.h"
#include "common/text/Numbers.h"
#include "kernel/boundary/forcing/StepTags.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/input/InputCheck.h"

namespace quorvel {

namespace {

constexpr int CurrentVersion = 3;   // before it, profiles held speed and direction of the wind instead of u and v
constexpr double WeakWindZ0 = 0.1;  // roughness length below a wind that is raised to LeastWind, m

// --- Reading ---------------------------------------------------------------------------------------------------------

void ReadPollutants(const TDataXStorage& file, int n, tImpulse& step) {
  std::vector<float> values = file.GetTagValueAsFloatCollection(n, "backgroundpollutants");
  values.resize(step.fBckPollutantAr.size() - 1, Missing);
  std::copy(values.begin(), values.end(), step.fBckPollutantAr.begin() + 1);
}

void WindFromSpeedAndDirection(tImpulse& step) {
  for (int level = 0; level < step.getHeightLevelCount(); ++level) {
    float &u = step.fProfileData(tImpulse::WindU, level), &v = step.fProfileData(tImpulse::WindV, level);
    if (!step.HasWind(level))
      u = v = Missing;
    else if (std::abs(step.getHeight(level)) < CompareEpsilon)
      u = v = 0;
    else
      step.setUVVectorsFromWindSpdAndDir(level, u, v);
  }
}

void ReadProfile(const TDataXStorage& file, int n, int version, tImpulse& step) {
  file.GetTagValueAsFloatMatrix(n, "profileData", Missing, step.fProfileData);
  if (step.fProfileData.SizeI() < tImpulse::ProfileRows || step.getHeightLevelCount() < 3) return step.ClearProfile();
  if (version < CurrentVersion) WindFromSpeedAndDirection(step);
  if (step.HasWind(1) && step.HasWind(2) && step.getWindSpeedValue(1) < LeastWind)
    step.setUVVectorsFromWindSpdAndDirTotal(LeastWind, step.getWindDirValue(1), step.getHeight(1), WeakWindZ0);
}

tImpulse ReadStep(const TDataXStorage& file, int n, int version) {
  tImpulse step;
  step.fDateTime = ReadStepTime(file, n).value_or(DateTime{});
  ReadOrigin(file, n, step.fDataSource, step.fRadSurface);
  for (const auto& [tag, value] : SkyTags) step.*value = ReadStepValue(file, n, tag);
  ReadPollutants(file, n, step);
  ReadProfile(file, n, version, step);
  return step;
}

void PostSkipped(std::ptrdiff_t steps, const std::string& reason) {
  if (steps > 0) PostLogLine("** [FORCING]: Steps skipped, as " + reason + ": " + IntText(steps) + " **");
}

void DropUndated(std::vector<tImpulse>& steps) {
  const auto dropped = std::erase_if(steps, [](const tImpulse& step) { return step.fDateTime == DateTime{}; });
  PostSkipped(std::ptrdiff_t(dropped), "they lie on 29 February or have no valid date and time");
}

// Of several steps with the same time the one from the best source stays, the last of equals.
void DropRepeated(std::vector<tImpulse>& steps) {
  const auto firstKept = std::unique(steps.rbegin(), steps.rend(), [](const tImpulse& a, const tImpulse& b) {
                           return a.fDateTime == b.fDateTime;
                         }).base();
  PostSkipped(firstKept - steps.begin(), "another one has their date and time");
  steps.erase(steps.begin(), firstKept);
}

// --- Writing ---------------------------------------------------------------------------------------------------------

void WriteStep(TDataXStorage& file, const tImpulse& step) {
  file.InitNewElement("impulse");
  WriteStepTime(file, step.fDateTime);
  WriteOrigin(file, step.fDataSource, step.fRadSurface);
  for (const auto& [tag, value] : SkyTags) file.AddTagAsFloat(tag, step.*value);
  file.AddTagAsFloatCollection("backgroundpollutants", {step.fBckPollutantAr.begin() + 1, step.fBckPollutantAr.end()});
  file.AddTagAsFloatMatrix("profileData", tImpulse::ProfileRows, step.getHeightLevelCount(), 5, step.fProfileData);
  file.FinalizeElement();
}

}  // namespace

bool tFOFile::LoadFromFile(const std::string& path) {
  TDataXStorage file;
  if (file.InitXFileReader(path) > 0) InputCheck(file, path).CheckEnd();
  file.Collectelements("Header");
  fFiletype = file.GetTagValueAsString(0, "filetype", fFiletype);
  fEncryptionLevel = file.GetTagValueAsInt(0, "encryptionlevel", 0);
  const int version = file.GetTagValueAsInt(0, "version", 1);
  const int checkSum = file.GetTagValueAsInt(0, "checksum", -1);

  const int count = file.Collectelements("impulse");
  for (int n = 0; n < count; ++n) fTimesteps.push_back(ReadStep(file, n, version));
  const bool valid = checkSum == Missing || checkSum == CalcCheckSum();
  DropUndated(fTimesteps);
  sortYear();
  DropRepeated(fTimesteps);
  return valid;
}

void tFOFile::SaveToFile(const std::string& path) const {
  TDataXStorage file;
  file.SetDataXFileMetadata({.ContentInfo = fFiletype,
                             .Version = CurrentVersion,
                             .Remark = IntText(CalcCheckSum()),
                             .EncryptionLevel = fEncryptionLevel,
                             .CheckSum = Missing});
  file.InitXFileWriter(path);
  for (const tImpulse& step : fTimesteps) WriteStep(file, step);
  file.FinalizeXDataFile();
}

// One digit over the values of all steps, rounded to whole numbers.
int tFOFile::CalcCheckSum() const {
  long long sum = 0;
  const auto add = [&sum](double value) {
    if (!std::isfinite(value)) return;
    const auto lastDigit = static_cast<int>(std::fmod(RoundToWhole(std::abs(value)), 10));
    sum += lastDigit * (lastDigit % 2 == 1 ? 3 : 7);
  };
  for (const tImpulse& step : fTimesteps) {
    for (const auto& [tag, value] : SkyTags) add(step.*value);
    for (int level = 0; level < step.getHeightLevelCount(); ++level) {
      add(step.getHeight(level));
      add(step.fProfileData(tImpulse::PotentialT, level));
      add(step.fProfileData(tImpulse::SpecHumidity, level));
      add(step.getWindDirValue(level));
      add(step.getWindSpeedValue(level));
    }
  }
  return static_cast<int>(sum % 10);
}

void tFOFile::sortYear() {
  std::stable_sort(fTimesteps.begin(), fTimesteps.end(), [](const tImpulse& a, const tImpulse& b) {
    return std::tie(a.fDateTime, a.fDataSource) < std::tie(b.fDateTime, b.fDataSource);
  });
}

void tFOFile::MergeSteps(std::vector<tImpulse> steps) {
  fFiletype = CurrentFiletype;
  fEncryptionLevel = 0;
  const auto bestSources = [](const std::vector<tImpulse>& list) {
    std::map<DateTime, tDataSrc> best;
    for (const tImpulse& step : list) best[step.fDateTime] = std::max(best[step.fDateTime], step.fDataSource);
    return best;
  };
  const auto ofNew = bestSources(steps), ofOld = bestSources(fTimesteps);
  std::erase_if(fTimesteps, [&](const tImpulse& step) {
    return ofNew.contains(step.fDateTime) && ofNew.at(step.fDateTime) >= step.fDataSource;
  });
  for (tImpulse& step : steps)
    if (!ofOld.contains(step.fDateTime) || ofOld.at(step.fDateTime) <= step.fDataSource)
      fTimesteps.push_back(std::move(step));
  sortYear();
}

tStartEndIdx tFOFile::checkIfValidData(DateTime start, DateTime end) {
  const auto indexOf = [this](DateTime t) {
    const auto step = std::find_if(fTimesteps.begin(), fTimesteps.end(),
                                   [t](const tImpulse& candidate) { return candidate.fDateTime == t; });
    return step == fTimesteps.end() ? -1 : static_cast<int>(step - fTimesteps.begin());
  };
  const auto hasData = [this](int n) { return n >= 0 && fTimesteps[n].fDataSource != fInvalid; };

  tStartEndIdx found{.startIdx = indexOf(start), .endIdx = indexOf(end)};
  if (found.endIdx > 0 && !hasData(found.endIdx) && hasData(found.endIdx - 1)) {
    fTimesteps[found.endIdx] = fTimesteps[found.endIdx - 1];
    fTimesteps[found.endIdx].fDateTime = end;
  }
  found.allValid = hasData(found.startIdx) && hasData(found.endIdx) && found.endIdx > found.startIdx;
  return found;
}

DateTime tFOFile::getForcingStartDateTime() const {
  return fTimesteps.empty() ? DateTime{} : fTimesteps.front().fDateTime;
}

DateTime tFOFile::getForcingEndDateTime() const {
  return fTimesteps.empty() ? DateTime{} : fTimesteps.back().fDateTime;
}

int tFOFile::getTimeStepLength(int step) const {
  const auto length = fTimesteps.at(step + 1).fDateTime - fTimesteps.at(step).fDateTime;
  return static_cast<int>(std::chrono::duration_cast<std::chrono::minutes>(std::chrono::abs(length)).count());
}

bool tFOFile::LimitWindSpeed2500(double z_0, double maxWind) {
  bool changed = false;
  for (tImpulse& step : fTimesteps) {
    const int top = step.getHeightLevelCount() - 1;
    if (!step.HasWind(top) || step.getWindSpeedValue(top) <= maxWind) continue;
    changed = true;
    for (int level = 0; level <= top; ++level) {
      if (!step.HasWind(level)) continue;
      const double speed = maxWind * LogLawRatio(step.getHeight(level), step.getHeight(top), z_0);
      step.setUVVectorsFromWindSpdAndDir(level, speed, step.getWindDirValue(level));
    }
  }
  return changed;
}

void tFOFile::reCalcUV_Model(double rotation) {
  for (tImpulse& step : fTimesteps)
    for (int level = 0; level < step.getHeightLevelCount(); ++level)
      step.setUVVectorsFromWindSpdAndDir(level, level == 0 ? 0 : step.getWindSpeedValue(level),
                                         step.getWindDirValue(level) - rotation);
}

void tFOFile::add2ndYear() {
  const std::size_t count = fTimesteps.size();
  for (std::size_t n = 0; n < count; ++n) {
    tImpulse step = fTimesteps[n];
    step.fDateTime = MovedByYears(step.fDateTime, 1);
    fTimesteps.push_back(std::move(step));
  }
  sortYear();
}

void tFOFile::FillYearNoData() {
  tImpulse step;
  step.ClearProfile();
  step.fDateTime = MakeDateTime(ClockYear, 1, 1);
  for (int n = 0; n < HalfHoursOfAYear; ++n, step.fDateTime += HalfHour) fTimesteps.push_back(step);
}

void tFOFile::ClearFOFile() {
  fFiletype.clear();
  fEncryptionLevel = -1;
  fTimesteps.clear();
}

}  // namespace quorvel
