// EPW and TRY files become a data source.

#include <chrono>
#include <utility>

#include "kernel/boundary/weather/HalfHours.h"
#include "kernel/boundary/weather/MetDataSource.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/numerics/MoistAir.h"

namespace quorvel {

namespace {

// Hour 24 of 31 December becomes the year's first moment.
DateTime InClockYear(DateTime t) { return MovedByYears(t, ClockYear - YearOf(t)); }

// By the kernel's own saturation, so that a run has the relative humidity of the file.
float SpecificHumidity(double T, double relative) { return float(CalcQSat(T) * relative / 100); }

float Longwave(const tEPWLocation::tMetParam& record) {
  if (record.fHorInfraredRadInt.valid()) return record.fHorInfraredRadInt.value;
  return record.fBulbTemp.valid() && record.fDewPoint.valid() && record.fQrel.valid() && record.fSkyCoverTotal.valid()
             ? record.getLWRad()
             : Missing;
}

tPreImpulse StepOf(const tEPWLocation::tMetParam& record) {
  tPreImpulse step{.fDateTime = InClockYear(record.fDateTime)};
  if (record.fGlobHorRad.valid() && record.fDiffHorRad.valid()) {
    step.fdirRad = record.getDirRadHor();
    step.fdifRad = record.fDiffHorRad.value;
  }
  step.flwRad = Longwave(record);
  step.fPrecipitation = record.getQuorPrecip();
  step.fPressure = record.fAtmPressure.valid() ? record.fAtmPressure.value : StandardPressure;
  if (record.fBulbTemp.valid()) {
    step.fTemp = float(record.fBulbTemp.value + ZeroCelsius);
    if (record.fQrel.valid()) step.fQSpec = SpecificHumidity(step.fTemp, record.fQrel.value);
  }
  if (record.fWindSpd.valid() && record.fWindDir.valid()) {
    step.fWindSpeed = record.fWindSpd.value;
    step.fWindDir = record.fWindDir.value;
  }
  return step;
}

tPreImpulse StepOf(const tTRYFile::tMetParam& record) {
  return {.fDateTime = InClockYear(record.fDateTime),
          .fdirRad = float(record.fDirRadHor),
          .fdifRad = float(record.fDifRadHor),
          .flwRad = float(record.fLWAtmosHor),
          .fPrecipitation = float(record.fPrecWater),
          .fPressure = float(record.fAtmPressure),
          .fTemp = float(record.fBulbTemp),
          .fQSpec = SpecificHumidity(record.fBulbTemp, record.fQrel),
          .fWindSpeed = float(record.fWindSpd),
          .fWindDir = float(record.fWindDir)};
}

// Empty unless the records give an unbroken year.
template <class Record>
std::vector<tPreImpulse> StepsOfYear(const std::vector<Record>& records, EarliestStep earliest) {
  std::vector<tPreImpulse> steps;
  for (const Record& record : records) steps.push_back(StepOf(record));
  steps = RefineToClosedYear(std::move(steps), earliest);
  if (std::ssize(steps) != HalfHoursOfAYear || FirstBreak(steps) >= 0) steps.clear();
  return steps;
}

// An EPW record holds the light of the hour before its time, which belongs to the middle of that hour.
void MoveSunlightEarlier(std::vector<tPreImpulse>& steps) {
  for (std::size_t n = 1; n < steps.size(); ++n) {
    std::swap(steps[n - 1].fdirRad, steps[n].fdirRad);
    std::swap(steps[n - 1].fdifRad, steps[n].fdifRad);
  }
}

bool AddYear(tMetDataSource& source, tDataSrc origin, const std::vector<tPreImpulse>& steps) {
  source.fDataSource = origin;
  source.fRadSurface = fHorizontal;
  source.fMeasurementHeightTempQ = source.fMeasurementHeightWind = 10;
  source.fZ0 = 0.1f;
  source.fTimesteps.insert(source.fTimesteps.end(), steps.begin(), steps.end());
  return !steps.empty();
}

}  // namespace

bool tMetDataSource::loadFromEPW(const std::string& aFileName) {
  fEPWLocation.emplace().LoadFromEPWFile(aFileName);
  fEPWLocation->fillInvalidVals();
  std::vector<tPreImpulse> steps = StepsOfYear(fEPWLocation->fMetParamList, EarliestStep::OpensTheYear);
  MoveSunlightEarlier(steps);
  return AddYear(*this, fEPW, steps);
}

bool tMetDataSource::loadFromTRY(const std::string& aFileName) {
  fTRYLocation.emplace().LoadFromTRYFile(aFileName);
  return AddYear(*this, fTRY, StepsOfYear(fTRYLocation->fMetParamList, EarliestStep::EndsTheYear));
}

}  // namespace quorvel
