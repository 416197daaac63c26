#pragma once

#include <array>
#include <string>
#include <vector>

#include "viewer/results/files/QDXFileSeries.h"

namespace quorvel {

// A slot of ten minutes. With a negative field it is none.
struct TtimeSlice {
  int day = -1, hour = -1, minuteIndex = -1;

  bool Exists() const { return day >= 0 && hour >= 0 && minuteIndex >= 0; }
  bool operator==(const TtimeSlice&) const = default;
};

enum SlotState { HoldsFile = 1, Selected = 2, SeriesStart = 4, SeriesEnd = 8, Highlighted = 16 };

struct Tdatafile {
  std::string Infofilename;
  int BacklinkSourceIndex = -1;  // in the series
  int state = 0;                 // bits of SlotState
};

struct TdayFileInfo {
  std::string date;
  std::array<Tdatafile, 24 * 6> singleFiles;
};

// The files of a series on a calendar of days and slots, and what the user has chosen among them.
class Tdatafilemap {
 public:
  static constexpr int MaxDays = 31;

  int resolution = 1;  // minutes from one box to the next
  int nrDays = 0;      // -1 when the series can't be shown
  std::vector<TdayFileInfo> FileMatrixInfo;
  bool allowMultipleSelections = false;
  bool AllowSelectTimeSeries = false;
  bool AllowSelectionNonExistingFiles = false;
  bool AllowSelectionAndTimeSeries = false;  // else each clears the other
  TtimeSlice lastSelection, StartSelection, Endselection;
  tSimFileContent FileTypedisplayed = fcUnknown;

  // Lays a series out, with nothing chosen. Files without a date and those behind the last day are left out.
  void InterpretQDXFileSeries(const TQDXFileSeries& series);
  // The same, with one of its files highlighted and selected.
  void ShowSeries(const TQDXFileSeries& series, const std::string& loadedFile);

  const Tdatafile& Slot(TtimeSlice slice) const;  // an empty one for what isn't on the map
  void SetState(TtimeSlice slice, int bits);
  void UnSetState(TtimeSlice slice, int bits);
  void SwitchState(TtimeSlice slice, int bits);
  std::string TimeSlice2Text(TtimeSlice slice) const;

  void ClearSelections();
  void ClearHighlight();
  void Cleartimeframes();
  int CountSelections() const;
  void SetHighlightbyFilename(const std::string& filename);
  void SetSelectionbyFilename(const std::string& filename);

  bool CanChoose(TtimeSlice slice) const;
  void Select(TtimeSlice slice, bool shift);  // as a click does
  void SetSeriesStart(TtimeSlice slice);
  void SetSeriesEnd(TtimeSlice slice);
  void SetMaxSelectionRange();

  std::string GetFilenameofHighlight() const { return GetFilenamebyTimeID(FirstWith(Highlighted)); }
  std::string GetFilenameofSelection() const { return GetFilenamebyTimeID(FirstWith(Selected)); }
  std::string GetFilenameStartSelection() const { return GetFilenamebyTimeID(StartSelection); }
  std::string GetFilenameEndSelection() const { return GetFilenamebyTimeID(Endselection); }
  std::string GetFilenamebyTimeID(TtimeSlice slice) const { return Slot(slice).Infofilename; }
  int GetBacklinkbyTimeID(TtimeSlice slice) const { return Slot(slice).BacklinkSourceIndex; }
  bool FileNameIsSelected(const TQDXFile& header) const;

  static int GetIndexfromTimeslice(TtimeSlice slice);  // minutes from the first midnight, or -1
  int GetIndexStartSelection() const { return GetIndexfromTimeslice(StartSelection); }
  int GetIndexEndSelection() const { return GetIndexfromTimeslice(Endselection); }
  bool hasTimeFrame() const { return StartSelection.Exists() && Endselection.Exists(); }
  bool InTimeFrame(TtimeSlice slice) const;

  // The slots of a day that get a box, in the order of drawing: the raster of the resolution, then the files beside it.
  std::vector<TtimeSlice> ShownSlices(int day) const;

 private:
  bool Contains(TtimeSlice slice) const;
  Tdatafile& EditSlot(TtimeSlice slice);
  std::vector<TtimeSlice> AllSlices() const;
  TtimeSlice FirstWith(int bits) const;
  TtimeSlice SliceOfFile(const std::string& filename) const;
  void ClearState(int bits);
  void Place(const TQDXFile& header, int day, int indexInSeries);
  void MoveMarker(TtimeSlice& marker, int bit, TtimeSlice to);
};

}  // namespace quorvel
