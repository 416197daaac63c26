#include "viewer/results/explorer/Exploration.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/export/SheetPrompt.h"
#include "viewer/results/extraction/CopyToMap.h"
#include "viewer/results/files/QuorvelDatafile.h"
#include "windows/tables/Export.h"

namespace quorvel {

namespace {

constexpr const char* OtherCells =
    "The cells of this map no longer match those of its Simulation Files. Extract it anew.";

// Empty when the two fit together.
std::string Mismatch(const TQDXFile& a, const TQDXFile& b) {
  if (a.fileContent != b.fileContent) return "The content of File Set A and B is different!";
  if (a.GridsI != b.GridsI || a.GridsJ != b.GridsJ || a.GridsK != b.GridsK)
    return "The spatial dimensions of File Set A and B are different!";
  return a.numberVars != b.numberVars ? "The number of variables stored in File Set A and B are different!" : "";
}

// The readable files of a header's series. The header is among them, also when it forms none or is a special output.
// What an earlier run on another grid has left isn't: its cells are other places.
TQDXFileSeries SeriesWith(const TQDXFile& header) {
  TQDXFileSeries series;
  series.ReadSeriesOf(header);
  std::vector<TQDXFile>& files = series.QDXFiles;
  std::erase_if(files,
                [&](const TQDXFile& file) { return file.numberVars == 0 || CellSizesOf(file) != CellSizesOf(header); });
  if (series.GetQDXIndexinSeries(header) < 0)
    files.insert(std::ranges::upper_bound(files, header.CalendarSeconds(), {}, &TQDXFile::CalendarSeconds), header);
  series.Valid = true;
  return series;
}

int LevelOverTerrain(const TQDXFile& header, GridElement place, int cutLevel) {
  TQuorvelDatafile file;
  file.associatedQDXFile = header;
  file.GetDEMDelta();
  return file.LevelOverTerrain(place.i, place.j, cutLevel);
}

// The cells that a map has lost at the start of an axis by being cut to a window: its origin has moved by their sizes.
int CellsCutOff(const std::vector<float>& sizes, int cellsInMap, float origin) {
  if (cellsInMap == std::ssize(sizes)) return 0;
  double border = 0;
  for (int lost = 0; lost + cellsInMap <= std::ssize(sizes); border += sizes[lost++])
    if (std::abs(border - origin) < sizes[lost] / 100) return lost;
  throw std::runtime_error(OtherCells);
}

// Column and row, from the bottom, in the whole cut of the file. A reopened map tells only by its origin where it has
// been cut.
GridElement PlaceInCut(const TQDXFile& header, int extractType, GridElement picked) {
  const TMapLayout& layout = GlobalMap->Maplayout;
  const tCutCells &map = ExtractConnection.Cells, whole = CellsOfCut(header, extractType);
  if (map.columns > 0) {
    const bool fits = map.columns == whole.columns && map.rows == whole.rows &&
                      map.left + layout.x_grids <= whole.columns && map.top + layout.y_grids <= whole.rows;
    if (!fits) throw std::runtime_error(OtherCells);
    return {map.left + picked.i, whole.rows - 1 - map.top - layout.FlipRow(picked.j)};
  }

  const bool vertical = extractType == etCutXZ || extractType == etCutYZ;
  const std::vector<float>& columns = extractType == etCutYZ ? header.sizedy : header.sizedx;
  std::vector<float> rows = vertical ? header.sizedz : header.sizedy;
  if (layout.OriginAtTop != (vertical && header.zZeroAtTop)) std::ranges::reverse(rows);  // now from the origin

  const int row = picked.j + CellsCutOff(rows, layout.y_grids, layout.YAxisStyle.Origin);
  return {picked.i + CellsCutOff(columns, layout.x_grids, layout.XAxisStyle.Origin),
          layout.OriginAtTop ? static_cast<int>(rows.size()) - 1 - row : row};
}

// The level in the file counts as in the extraction.
GridElement CellInFile(const TQDXFile& header, const TExtractOptions& extracted, GridElement picked) {
  const GridElement place = PlaceInCut(header, extracted.ExtractType, picked);
  const int layer = header.zZeroAtTop ? header.GridsK - 1 - place.j : place.j;
  if (extracted.ExtractType == etCutXZ) return {place.i, extracted.CutLevel, layer};
  if (extracted.ExtractType == etCutYZ) return {extracted.CutLevel, place.i, layer};
  const bool onTerrain = extracted.ExtractType == etCutXY && extracted.FollowTerrain;
  return {place.i, place.j, onTerrain ? LevelOverTerrain(header, place, extracted.CutLevel) : extracted.CutLevel};
}

// Whether the map's data or wind at the picked cell is among the values that the file holds for its place, in any unit
// of temperature. The user may have typed another origin into a reopened map.
bool ShowsValuesOf(const TQuorvelDataSheet& sheet, int record, GridElement picked) {
  bool empty = true;
  for (const int code : {lcData, lcVectorX, lcVectorY, lcHelper1, lcHelper2}) {
    const double shown = (*GlobalMap->Grid2D(code))(picked.i, GlobalMap->Maplayout.FlipRow(picked.j));
    if (shown == 0 || !GlobalMap->IsFilled(code)) continue;
    empty = false;
    for (const tVariableSeries& variable : sheet.VariableSeries) {
      const double value = variable.DataRecord[record].Value, celsius = value - 273.15;
      for (const double possible : {value, celsius, value * 1.8 + 32, celsius * 1.8 + 32})
        if (std::abs(possible - shown) <= 1e-5 * std::abs(shown)) return true;
    }
  }
  return empty;
}

// Only the set that the map came from is explored; the other is looked at for the user's sake.
std::optional<TQDXFile> OpenExplorerFileSets(const tExtractConnection& link) {
  const bool fromB = link.UsedExtractOptions.SourceIsFileB;
  const std::string& filename = fromB ? link.FilenameB : link.FilenameA;
  TQDXFile header, other;
  if (!ReadResultHeader(header, filename) || header.numberVars == 0) {
    User().Tell(Severity::Error, "Could not open QDX/QDT file " + filename + " !");
    return std::nullopt;
  }
  (fromB ? DataDir2 : DataDir1) = FolderOf(filename);

  if (fromB || !ReadResultHeader(other, link.FilenameB)) return header;
  if (const std::string mismatch = Mismatch(header, other); mismatch.empty())
    DataDir2 = FolderOf(link.FilenameB);
  else
    User().Tell(Severity::Warning, mismatch + "\nThe Map Explorer will continue the work only with File Set A");
  return header;
}

}  // namespace

Exploration::Exploration() {
  fileMap.AllowSelectTimeSeries = true;
  palette.ReadPalettefromXFile(PalettesDir + "/Default.COLX");
}

TColor Exploration::ColourOf(int variable) const {
  constexpr int Lightest = 180;  // as a grey: a lighter line is lost on the chart's white
  const int entry = variable % std::max(palette.nrColors, 1);
  const int tooLight = RedOf(palette.Selectcolor(entry, 0, true)) - Lightest;
  return palette.Selectcolor(entry, -std::max(tooLight, 0));
}

bool Exploration::LinkIsAlive() {
  CheckExtractConnection(ExtractConnection);
  if (!ExtractConnection.isAlive)
    User().Tell(Severity::Error,
                "VISTREL could not establish a valid Live! connection to the Simulation Files used in this map.\n"
                "To use this tool, you need to extract a new map using the DataNavigator or re-connect to the "
                "Simulation Files...");
  return ExtractConnection.isAlive;
}

bool Exploration::Open(GridElement picked) {
  const auto header = OpenExplorerFileSets(ExtractConnection);
  if (!header) return false;
  const tCellSizes& known = ExtractConnection.CellSizes;
  if (!known[0].empty() && known != CellSizesOf(*header)) throw std::runtime_error(OtherCells);
  const bool is3D = GlobalMap->is3DMode;
  const GridElement place = is3D ? picked : CellInFile(*header, ExtractConnection.UsedExtractOptions, picked);
  const TQDXFileSeries series = SeriesWith(*header);
  TQuorvelDataSheet values;
  values.GetDatafromQDXfileSeries(series, place.i, place.j, place.k, place.kind);
  if (!is3D && ExtractConnection.Cells.columns == 0 &&
      !ShowsValuesOf(values, series.GetQDXIndexinSeries(*header), picked))
    throw std::runtime_error(OtherCells);

  element_ = place;
  extracted_ = ExtractConnection.UsedExtractOptions;
  header_ = *header;
  series_ = series;
  dataSheet = values;
  dataSheet.Name += "_" + Coordinates("_") + (FileType() == 3 ? "_" + WallText().substr(0, 1) : "");
  plotOptions.assign(dataSheet.nrVariables(), {});
  const int shown = series_.GetQDXIndexinSeries(header_);
  inTable_ = {shown, shown};
  inChart_ = {};
  fileMap.ShowSeries(series_, header_.InfoFilename);
  return true;
}

// 1 two-dimensional, 2 three-dimensional, 3 facades. Old headers may not say.
int Exploration::FileType() const {
  return header_.filetype >= 1 && header_.filetype <= 3 ? header_.filetype : header_.GridsK > 1 ? 2 : 1;
}

std::string Exploration::ElementHeading() const {
  return FileType() == 3 ? "Exploring facade element:" : "Exploring map element:";
}

std::string Exploration::Coordinates(const std::string& separator) const {
  return IntText(element_.i) + separator + IntText(element_.j) +
         (FileType() == 1 ? "" : separator + IntText(element_.k));
}

std::string Exploration::WallText() const {
  return element_.kind == 1 ? "y-Wall" : element_.kind == 2 ? "z-Wall" : "x-Wall";
}

std::string Exploration::ElementType() const {
  if (FileType() == 1) return "2D Data set";
  if (FileType() == 3) return "Facade type: " + WallText();
  const std::string cut = CutText(extracted_);
  return cut.empty() ? "" : " " + cut;
}

void Exploration::FollowFileMap() {
  const int selected = fileMap.GetBacklinkbyTimeID(fileMap.lastSelection);
  if (fileMap.hasTimeFrame())
    inTable_ = inChart_ = {fileMap.GetBacklinkbyTimeID(fileMap.StartSelection),
                           fileMap.GetBacklinkbyTimeID(fileMap.Endselection)};
  else if (selected >= 0)
    inTable_ = {selected, selected};
}

Sheet Exploration::FillDataGrid() const {
  Sheet sheet{dataSheet.Name, {{"Time /Variable", "Date", "Time"}}};
  for (int r = inTable_.first; r <= inTable_.last; ++r) {
    const TDataRecord& record = dataSheet.VariableSeries.front().DataRecord[r];
    sheet.rows.push_back({record.Time + " " + record.Date, record.Date, record.Time});
  }
  for (const tVariableSeries& variable : dataSheet.VariableSeries) {
    if (!showAll && !variable.Show) continue;
    sheet.rows.front().emplace_back(variable.CaptionVar);
    for (int r = inTable_.first; r <= inTable_.last; ++r)
      sheet.rows[1 + r - inTable_.first].emplace_back(variable.DataRecord[r].Value);
  }
  return sheet;
}

ChartContent Exploration::FillChart() const {
  ChartContent chart{.legend = ChartContent::LegendRight, .legendTitle = "Legend"};
  for (int v = 0; v < dataSheet.nrVariables(); ++v) {
    const tVariableSeries& variable = dataSheet.VariableSeries[v];
    if (!variable.Show) continue;
    ChartSeries line{
        .title = variable.CaptionVar, .colour = ColourOf(v), .rightAxis = plotOptions[v].rightXAxis, .marks = true};
    for (int r = inChart_.first; r <= inChart_.last; ++r) {
      const TDataRecord& record = variable.DataRecord[r];
      const double minutes = RoundToWhole((record.timestamp - variable.DataRecord[inChart_.first].timestamp) / 60.0);
      if (record.Value != MissingValue) line.points.push_back({minutes, record.Value, record.Time});
    }
    (line.rightAxis ? chart.right : chart.left).title = variable.UnitVars;
    chart.series.push_back(std::move(line));
  }
  return chart;
}

void Exploration::Export() const {
  const auto path = ChooseSheetFile("Excel DataSheet(s) (.XLS) (*.XLS);;CSV (Comma Seperated Values, *.CSV) (*.CSV)",
                                    "XLS", SafeFileName(dataSheet.Name));
  if (!path) return;
  Sheet sheet = FillDataGrid();
  for (std::vector<Cell>& row : sheet.rows) row.erase(row.begin());  // the next two columns say the same
  if (HasExtension(*path, ".CSV"))
    ExportSheet(sheet, *path);
  else
    ExportWorkbook(std::span(&sheet, 1), *path);
}

}  // namespace quorvel
