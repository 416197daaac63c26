#include "kernel/boundary/nesting/data/NSTGuest.h"

#include <algorithm>
#include <chrono>

#include "common/text/Numbers.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"

namespace quorvel {

namespace {

using namespace std::chrono;

bool IsOnLeapDay(const tNestTimeStep& step) {
  const year_month_day date = floor<days>(step.fDateTime);
  return date.month() == February && date.day() == day(29);
}

}  // namespace

DateTime tNSTGuest::getNestingStartDateTime() const {
  return fNestTimeStepList.empty() ? DateTime{} : fNestTimeStepList.front().fDateTime;
}

DateTime tNSTGuest::getNestingEndDateTime() const {
  return fNestTimeStepList.empty() ? DateTime{} : fNestTimeStepList.back().fDateTime;
}

bool tNSTGuest::checkIfValidStartEndDate(DateTime simStart, DateTime simEnd) const {
  return simStart >= getNestingStartDateTime() && simEnd <= getNestingEndDateTime();
}

void tNSTGuest::MoveByYears(int years) {
  if (!fNestTimeStepList.empty() && !IsOnLeapDay(fNestTimeStepList.front()))
    if (const auto dropped = std::erase_if(fNestTimeStepList, IsOnLeapDay))
      PostNestingNotice("Steps skipped, as they lie on 29 February: " + IntText(std::ptrdiff_t(dropped)));
  for (tNestTimeStep& step : fNestTimeStepList) step.fDateTime = MovedByYears(step.fDateTime, years);
}

int tNSTGuest::LastMarkedStep() const {
  int n = int(fNestTimeStepList.size()) - 1;
  while (n >= 0 && !fNestTimeStepList[n].fIsCurrent) --n;
  return n;
}

bool tNSTGuest::updateActiveNesting(DateTime aDateTime) {
  std::vector<tNestTimeStep>& steps = fNestTimeStepList;
  if (steps.empty()) return false;
  const int before = std::max(LastMarkedStep(), 0);
  const DateTime t = std::clamp(aDateTime, getNestingStartDateTime(), getNestingEndDateTime());
  for (std::size_t n = 0; n + 1 < steps.size(); ++n)
    steps[n].fIsCurrent = steps[n].fDateTime <= t && t <= steps[n + 1].fDateTime;
  steps.back().fIsCurrent = steps.size() == 1;  // otherwise it only ends an interval
  return LastMarkedStep() != before;
}

const tNestTimeStep* tNSTGuest::getCurrentBaseNestTimeStep(DateTime aDateTime) {
  updateActiveNesting(aDateTime);
  return fNestTimeStepList.empty() ? nullptr : &fNestTimeStepList[LastMarkedStep()];
}

const tNestTimeStep* tNSTGuest::getNextNestTimeStep() const {
  return fNestTimeStepList.empty() ? nullptr : &fNestTimeStepList[(LastMarkedStep() + 1) % fNestTimeStepList.size()];
}

void tNSTGuest::TakeDataOrigin(int number) {
  if (number >= fQuorvel && number <= fCosmo) fDataOrigin = tDataOrigin(number);
}

void tNSTGuest::Sort() {
  std::ranges::stable_sort(fNestTimeStepList, {}, &tNestTimeStep::fDateTime);
  for (tNestTimeStep& step : fNestTimeStepList)
    for (const tInflowBorder border : AllBorders)
      std::ranges::stable_sort(step.Profiles(border), {},
                               RunsAlongI(border) ? &tInflowProfile::fGridPositionI : &tInflowProfile::fGridPositionJ);
}

void tNSTGuest::DropRepeatedSteps() {
  const auto repeated = std::ranges::unique(fNestTimeStepList, {}, &tNestTimeStep::fDateTime);
  if (repeated.empty()) return;
  PostNestingNotice("Steps skipped, as an earlier one has their date and time: " + IntText(std::ssize(repeated)));
  fNestTimeStepList.erase(repeated.begin(), repeated.end());
}

tNSTGuest& GetNSTGuest() {
  static tNSTGuest data;
  return data;
}

void PostNestingError(const std::string& text) { PostLogLine("** [NESTING]: " + text + " **", fStError); }
void PostNestingNotice(const std::string& text) { PostLogLine("** [NESTING]: " + text + " **", fStWarning); }

}  // namespace quorvel
