#include "viewer/results/filemap/Datafilemap.h"

#include <algorithm>
#include <cstdio>

#include "common/system/DateTime.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

constexpr int SlotsPerHour = 6;
constexpr int SlotsPerDay = 24 * SlotsPerHour;

TtimeSlice SliceAt(int day, int slot) { return {day, slot / SlotsPerHour, slot % SlotsPerHour}; }

// The last minutes of a day give SlotsPerDay.
int NearestSlot(int hour, int minute) { return hour * SlotsPerHour + static_cast<int>(RoundToWhole(minute / 10.0)); }

bool HasTime(const TQDXFile& header) { return ReadDateTime(header.simdate, header.simtime).has_value(); }

}  // namespace

void Tdatafilemap::InterpretQDXFileSeries(const TQDXFileSeries& series) {
  FileMatrixInfo.clear();
  lastSelection = StartSelection = Endselection = {};
  nrDays = -1;
  const std::vector<TQDXFile>& files = series.QDXFiles;
  const auto first = std::ranges::find_if(files, HasTime);
  if (!series.Valid || first == files.end()) return;

  const int firstDay = DateToDayNumber(first->simdate);
  nrDays = std::clamp(DateToDayNumber(files.back().simdate) - firstDay + 1, 1, MaxDays);
  FileMatrixInfo.resize(nrDays);
  for (int day = 0; day < nrDays; ++day)
    FileMatrixInfo[day].date = DateText(*ReadDateTime(first->simdate) + std::chrono::days(day));

  const int step = series.GetMinTimeResolution();
  resolution = step % 60 == 0 ? step : step % 60;
  FileTypedisplayed = first->fileContent;
  for (auto header = first; header != files.end(); ++header)
    if (HasTime(*header))
      Place(*header, DateToDayNumber(header->simdate) - firstDay, static_cast<int>(header - files.begin()));
}

void Tdatafilemap::Place(const TQDXFile& header, int day, int indexInSeries) {
  if (day < 0 || day >= nrDays) return;
  const auto sinceMidnight = *ReadDateTime(header.simdate, header.simtime) - *ReadDateTime(header.simdate);
  const int minutes = static_cast<int>(std::chrono::floor<std::chrono::minutes>(sinceMidnight).count());
  const int slot = NearestSlot(minutes / 60, minutes % 60);

  TtimeSlice slice = SliceAt(day + slot / SlotsPerDay, slot % SlotsPerDay);
  if (slice.day == nrDays) {
    slice = SliceAt(day, SlotsPerDay - 1);
    if (Slot(slice).state & HoldsFile) return;
  }
  EditSlot(slice) = {header.InfoFilename, indexInSeries, HoldsFile};
}

void Tdatafilemap::ShowSeries(const TQDXFileSeries& series, const std::string& loadedFile) {
  InterpretQDXFileSeries(series);
  SetHighlightbyFilename(loadedFile);
  SetSelectionbyFilename(loadedFile);
}

bool Tdatafilemap::Contains(TtimeSlice slice) const {
  return slice.Exists() && slice.day < nrDays && slice.hour < 24 && slice.minuteIndex < SlotsPerHour;
}

const Tdatafile& Tdatafilemap::Slot(TtimeSlice slice) const {
  static const Tdatafile none;
  return Contains(slice) ? FileMatrixInfo[slice.day].singleFiles[slice.hour * SlotsPerHour + slice.minuteIndex] : none;
}

Tdatafile& Tdatafilemap::EditSlot(TtimeSlice slice) {
  return FileMatrixInfo[slice.day].singleFiles[slice.hour * SlotsPerHour + slice.minuteIndex];
}

std::vector<TtimeSlice> Tdatafilemap::AllSlices() const {
  std::vector<TtimeSlice> slices;
  for (int day = 0; day < nrDays; ++day)
    for (int slot = 0; slot < SlotsPerDay; ++slot) slices.push_back(SliceAt(day, slot));
  return slices;
}

std::vector<TtimeSlice> Tdatafilemap::ShownSlices(int day) const {
  std::vector<TtimeSlice> slices;
  for (int hour = 0; hour < 24; hour += std::max(1, resolution / 60))
    for (int minute = 0; minute < 60; minute += std::max(10, resolution))
      slices.push_back(SliceAt(day, NearestSlot(hour, minute)));
  for (int slot = 0; slot < SlotsPerDay; ++slot) {
    const TtimeSlice slice = SliceAt(day, slot);
    if (Slot(slice).state & HoldsFile && std::ranges::find(slices, slice) == slices.end()) slices.push_back(slice);
  }
  return slices;
}

TtimeSlice Tdatafilemap::FirstWith(int bits) const {
  for (const TtimeSlice slice : AllSlices())
    if (Slot(slice).state & bits) return slice;
  return {};
}

TtimeSlice Tdatafilemap::SliceOfFile(const std::string& filename) const {
  for (const TtimeSlice slice : AllSlices())
    if (Slot(slice).state & HoldsFile && EqualsIgnoringCase(Slot(slice).Infofilename, filename)) return slice;
  return {};
}

void Tdatafilemap::SetState(TtimeSlice slice, int bits) {
  if (Contains(slice)) EditSlot(slice).state |= bits;
}

void Tdatafilemap::UnSetState(TtimeSlice slice, int bits) {
  if (Contains(slice)) EditSlot(slice).state &= ~bits;
}

void Tdatafilemap::SwitchState(TtimeSlice slice, int bits) {
  const int present = Slot(slice).state & bits;
  if (present == 0) SetState(slice, bits);
  if (present == bits) UnSetState(slice, bits);
}

void Tdatafilemap::ClearState(int bits) {
  for (TdayFileInfo& day : FileMatrixInfo)
    for (Tdatafile& slot : day.singleFiles) slot.state &= ~bits;
}

std::string Tdatafilemap::TimeSlice2Text(TtimeSlice slice) const {
  if (!Contains(slice)) return "";
  char time[32];
  std::snprintf(time, sizeof time, "%02d:%02d - ", slice.hour, slice.minuteIndex * 10);
  return time + FileMatrixInfo[slice.day].date;
}

void Tdatafilemap::ClearSelections() {
  ClearState(Selected);
  lastSelection = {};
}

void Tdatafilemap::ClearHighlight() {
  ClearState(Highlighted);
  lastSelection = {};
}

void Tdatafilemap::Cleartimeframes() {
  ClearState(SeriesStart | SeriesEnd);
  StartSelection = Endselection = {};
}

int Tdatafilemap::CountSelections() const {
  const auto selected = [&](TtimeSlice slice) { return (Slot(slice).state & Selected) != 0; };
  return static_cast<int>(std::ranges::count_if(AllSlices(), selected));
}

void Tdatafilemap::SetHighlightbyFilename(const std::string& filename) {
  ClearState(Highlighted);
  SetState(SliceOfFile(filename), Highlighted);
}

void Tdatafilemap::SetSelectionbyFilename(const std::string& filename) {
  if (!allowMultipleSelections) ClearSelections();
  if (const TtimeSlice slice = SliceOfFile(filename); slice.Exists()) {
    SetState(slice, Selected);
    lastSelection = slice;
  }
  if (!AllowSelectionAndTimeSeries) Cleartimeframes();
}

bool Tdatafilemap::FileNameIsSelected(const TQDXFile& header) const {
  return Slot(SliceOfFile(header.InfoFilename)).state & Selected;
}

bool Tdatafilemap::CanChoose(TtimeSlice slice) const {
  return Contains(slice) && (Slot(slice).state & HoldsFile || AllowSelectionNonExistingFiles);
}

void Tdatafilemap::Select(TtimeSlice slice, bool shift) {
  if (!AllowSelectionAndTimeSeries) Cleartimeframes();
  if (!CanChoose(slice)) return;
  if (!shift || !allowMultipleSelections) ClearSelections();
  lastSelection = slice;
  SwitchState(slice, Selected);
}

void Tdatafilemap::MoveMarker(TtimeSlice& marker, int bit, TtimeSlice to) {
  ClearSelections();
  UnSetState(marker, bit);
  marker = to;
  SetState(marker, bit);
}

void Tdatafilemap::SetSeriesStart(TtimeSlice slice) { MoveMarker(StartSelection, SeriesStart, slice); }

void Tdatafilemap::SetSeriesEnd(TtimeSlice slice) { MoveMarker(Endselection, SeriesEnd, slice); }

void Tdatafilemap::SetMaxSelectionRange() {
  std::vector<TtimeSlice> files = AllSlices();
  std::erase_if(files, [&](TtimeSlice slice) { return !(Slot(slice).state & HoldsFile); });
  if (files.empty()) return;
  SetSeriesStart(files.front());
  SetSeriesEnd(files.back());
}

int Tdatafilemap::GetIndexfromTimeslice(TtimeSlice slice) {
  return slice.Exists() ? slice.day * 1440 + slice.hour * 60 + slice.minuteIndex * 10 : -1;
}

bool Tdatafilemap::InTimeFrame(TtimeSlice slice) const {
  const int index = GetIndexfromTimeslice(slice);
  return hasTimeFrame() && index >= GetIndexStartSelection() && index <= GetIndexEndSelection();
}

}  // namespace quorvel
