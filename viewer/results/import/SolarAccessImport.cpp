#include "viewer/results/import/SolarAccessImport.h"

#include <optional>

#include "common/system/Files.h"
#include "common/text/Numbers.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/ExtractConnection.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/files/QuorvelDatafile.h"
#include "viewer/results/files/RecordFile.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

constexpr int Days = 365, SlotsPerHour = 6, SlotsPerDay = 24 * SlotsPerHour;
constexpr float HighestCode = -900;  // what lies below is no value
constexpr float NoData = -995;

struct SolarAccessFile {
  SolarAccessHeader header;
  int columns, rows;
  std::vector<float> values;
};

std::nullopt_t Warn(const std::string& filename, const std::string& reason) {
  User().Tell(Severity::Warning, "Error in data file " + filename + ": " + reason);
  return std::nullopt;
}

bool MayConvert(const std::string& kind) {
  const std::string question =
      "VISTREL will convert the Quorvel " + kind + " file into a new map.\nDo you wish to proceed?";
  return Confirmed(question);
}

std::optional<SolarAccessFile> ReadWholeFile(const std::string& name, int type) {
  const SolarAccessHeader header = ReadSolarAccessHeader(name);
  if (header.type != type) return Warn(name, "Wrong file type");
  const bool point = type == SolarAccessHeader::Point;
  SolarAccessFile file{header, point ? Days : header.columns, point ? SlotsPerDay : header.rows, {}};

  const std::string dataName = WithExtension(name, ".SD");
  RecordFile data(dataName);
  const std::int64_t count = std::int64_t(file.columns) * file.rows;
  if (file.columns < 1 || file.rows < 1 || !data.Holds(count)) return Warn(dataName, "Wrong file size");
  file.values.resize(count);
  if (!data.Read(0, std::span(file.values))) return Warn(dataName, "Wrong file size");
  return file;
}

// The cells are other places than those of the map before, or days and hours.
void BeginMap(const SolarAccessFile& file, float spacing) {
  GlobalMap->InitMap();
  MapGridsX = file.columns;
  MapGridsY = file.rows;
  GlobalMap->SetDefault2DMap(MapGridsX, MapGridsY, spacing, spacing);
  MapChanged = true;
}

void Store(int i, int j, float value) {
  const bool isCode = value < HighestCode;
  GlobalMap->Datalayer.Data(i, j) = isCode ? NoData : value;
  GlobalMap->Speciallayer.Data(i, j) = isCode ? value : 0;
}

void SetDataLegend(const SolarAccessHeader& header) {
  TDatalayerLegend& legend = GlobalMap->Datalayer.Legend;
  legend.BeginVariable(header.keyTitle, header.unit);
  ExtractConnection.LayerTimes[lcData] = header.date + " " + header.time;
  legend.NoDataID = NoData;
  legend.autoscale = false;
  legend.firstvalueLegend = header.minimum;
  legend.Stepsize = (header.maximum - header.minimum) / 10;
  legend.Title = header.keyTitle;
  legend.nameDataUnit = header.unit;
}

void SetSpecialLegend(const char* definitions, bool showEighthItem) {
  TSpeciallayerLegend& legend = GlobalMap->Speciallayer.legend;
  legend.ReadSLDFile(SpecialsDir + "/" + definitions, false);
  legend.SpecialDefinitions[7].Visible = showEighthItem;
  legend.SpecialDefinitions[8].Visible = legend.SpecialDefinitions[9].Visible = true;
  GlobalMap->Speciallayer.Visible = legend.Visible = true;
  legend.Title.clear();
}

void SetTitles(const SolarAccessHeader& header, const char* across, const char* upwards) {
  TMapLayout& layout = GlobalMap->Maplayout;
  layout.Maintitle.caption = header.title;
  layout.subtitle.caption = header.date + "  " + header.time;
  layout.XAxisStyle.name = across;
  layout.YAxisStyle.name = upwards;
}

void LabelDaysAndHours(TMapLayout& layout) {
  layout.AxisLabelstyle = TMapLayout::UserLabels;
  layout.NorthArrow.Show = false;
  layout.XAxisStyle.labelFreq = 30;
  layout.YAxisStyle.labelFreq = SlotsPerHour;
  layout.YAxisStyle.tickfreq = 2;
  std::ranges::fill(layout.xlabels, "");
  std::ranges::fill(layout.ylabels, "");
  for (int day = 0; day < Days; ++day) layout.xlabels[day] = IntText(day);
  for (int hour = 0; hour <= 24; ++hour) layout.ylabels[SlotsPerDay - SlotsPerHour * hour] = FixedText(hour, 2, 5);
}

}  // namespace

SolarAccessHeader ReadSolarAccessHeader(const std::string& name) {
  std::vector<std::string> lines = ReadTextLines(name).value_or(std::vector<std::string>());
  lines.resize(22);
  const auto line = [&](int number) { return lines[number - 1]; };
  return {.type = ReadInt(line(2)),
          .columns = ReadInt(line(4)),
          .rows = ReadInt(line(5)),
          .resolution = ReadFloat(line(7)),
          .minimum = ReadFloat(line(9)),
          .maximum = ReadFloat(line(10)),
          .title = line(12),
          .keyTitle = line(14),
          .unit = line(16),
          .date = line(18),
          .time = line(20),
          .rotation = ReadFloat(line(22))};
}

bool ConvertSolarAccess2DFile(const std::string& name, bool setTitles, bool ask) {
  if (ask && !MayConvert("SolarAccess (2D data)")) return false;
  const BusyStatus busy("Importing data...");
  const auto file = ReadWholeFile(name, SolarAccessHeader::Area);
  if (!file) return false;

  BeginMap(*file, file->header.resolution > 0 ? file->header.resolution : 1);
  for (int j = 0; j < file->rows; ++j)
    for (int i = 0; i < file->columns; ++i) Store(i, j, file->values[i + std::size_t(j) * file->columns]);
  SetDataLegend(file->header);
  if (setTitles) {
    SetTitles(file->header, "X (m)", "Y (m)");
    GlobalMap->Maplayout.NorthArrow.mapRotation = file->header.rotation;
  }
  SetSpecialLegend("SolarAccessXY.sldx", true);
  return true;
}

bool ConvertSolarAccessPointFile(const std::string& name, bool setTitles, bool ask) {
  if (ask && !MayConvert("SolarAcess (Point data)")) return false;
  const BusyStatus busy("Importing data...");
  const auto file = ReadWholeFile(name, SolarAccessHeader::Point);
  if (!file) return false;

  BeginMap(*file, 1);
  for (int day = 0; day < Days; ++day)
    for (int slot = 0; slot < SlotsPerDay; ++slot)
      Store(day, SlotsPerDay - 1 - slot, file->values[day * SlotsPerDay + slot]);
  TMapLayout& layout = GlobalMap->Maplayout;
  layout.YAxisStyle.Scale = 2;
  layout.XAxisStyle.Origin = 1;
  SetDataLegend(file->header);
  if (setTitles) {
    SetTitles(file->header, "Day", "Hour");
    LabelDaysAndHours(layout);
  }
  SetSpecialLegend("SolarAccessPoint.sldx", false);
  return true;
}

void DropSolarAccessStyle() {
  if (GlobalMap->Datalayer.Legend.NoDataID != NoData) return;
  GlobalMap->Datalayer.Legend.NoDataID = MissingValue;
  GlobalMap->Speciallayer.legend.DeleteSLDInfo();
  GlobalMap->Speciallayer.legend.Visible = false;
  TMapLayout& layout = GlobalMap->Maplayout;
  if (layout.AxisLabelstyle != TMapLayout::UserLabels) return;
  const TMapLayout fresh;
  layout.AxisLabelstyle = fresh.AxisLabelstyle;
  layout.XAxisStyle = fresh.XAxisStyle;
  layout.YAxisStyle = fresh.YAxisStyle;
  layout.NorthArrow.Show = fresh.NorthArrow.Show;
}

bool ImportSolarAccessFile(const std::string& name) {
  if (!MapShown) MainWindow().NeueKarte1Click();
  const int type = ReadSolarAccessHeader(name).type;
  if (type != SolarAccessHeader::Area && type != SolarAccessHeader::Point) {
    Warn(name, "Wrong file type");
    return false;
  }
  const auto convert = type == SolarAccessHeader::Area ? ConvertSolarAccess2DFile : ConvertSolarAccessPointFile;
  if (!convert(name, true, true)) return false;
  GlobalMap->Datalayer.Legend.autoscale = true;
  GlobalMap->Datalayer.FindMinMax();
  GlobalMap->Maplayout.PlotArea = GlobalMap->Maplayout.WholeGrid();
  MainWindow().Redrawmap();
  return true;
}

}  // namespace quorvel
