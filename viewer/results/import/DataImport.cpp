#include "viewer/results/import/DataImport.h"

#include <algorithm>
#include <span>
#include <stdexcept>

#include "common/system/Files.h"
#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
#include "viewer/document/ExtractConnection.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/files/RecordFile.h"

namespace quorvel {

namespace {

struct CellValue {
  int i, j;
  float value;
};
using CellValues = std::vector<CellValue>;
using Lines = std::vector<std::string>;

const std::string ImportNote = "Import from ";

const TMapLayout& Layout() { return GlobalMap->Maplayout; }
std::size_t CellCount() { return std::size_t(Layout().x_grids) * Layout().y_grids; }

[[noreturn]] void Refuse(const std::string& filename, const std::string& reason) {
  throw std::runtime_error("Error in data file " + filename + ": " + reason);
}

[[noreturn]] void RefuseAsShort(const std::string& filename) {
  Refuse(filename, "It holds fewer values than the map has cells (" + IntText(Layout().x_grids) + " x " +
                       IntText(Layout().y_grids) + ").");
}

[[noreturn]] void RefuseLine(const std::string& filename, std::size_t line, std::string_view text,
                             const std::string& reason) {
  constexpr std::size_t MaxCharacters = 50;
  Refuse(filename, "Line " + IntText(line) + ": \"" + FirstCharacters(text, MaxCharacters) + "\" " + reason);
}

bool IsNumber(std::string_view text) { return StrictReal(Trim(text)).has_value(); }

template <class Value>
CellValues RowByRow(const std::vector<Value>& values) {
  CellValues cells;
  const int columns = Layout().x_grids;
  for (int n = 0; const Value value : values) {
    cells.push_back({n % columns, n / columns, static_cast<float>(value)});
    ++n;
  }
  return cells;
}

template <class Value>
CellValues ReadBinary(const std::string& filename) {
  std::vector<Value> values(CellCount());
  if (!RecordFile(filename).Read(0, std::span(values))) RefuseAsShort(filename);
  return RowByRow(values);
}

std::size_t FieldWidth(const Lines& lines) {
  std::size_t characters = 0;
  for (const std::string& line : lines) characters += line.size();
  const std::size_t width = characters / CellCount();
  return width * CellCount() == characters && width >= 2 && width <= 5 ? width : 2;
}

struct Field {
  std::string_view text;
  std::size_t line;  // counted from 1
};

std::vector<Field> WholeLines(const Lines& lines) {
  std::vector<Field> fields;
  for (const std::string& line : lines) fields.push_back({line, fields.size() + 1});
  return fields;
}

// A row of the map may take several lines; each row begins on a new one. Words may follow it, but no numbers: these
// tell of wider fields.
std::vector<Field> FixedWidthFields(const Lines& lines, const std::string& filename) {
  const std::size_t width = FieldWidth(lines);
  std::vector<Field> fields;
  for (std::size_t n = 0; n < lines.size() && fields.size() < CellCount(); ++n)
    for (std::string_view rest = lines[n]; rest.size() >= width;) {
      fields.push_back({rest.substr(0, width), n + 1});
      rest.remove_prefix(width);
      if (fields.size() % Layout().x_grids != 0) continue;
      rest = Trim(rest);
      if (rest.substr(0, rest.find(' ')).find_first_of("0123456789") != rest.npos)
        RefuseLine(filename, n + 1, rest, "follows the " + IntText(Layout().x_grids) + " fields of a row.");
      break;
    }
  return fields;
}

CellValues ReadFields(const std::vector<Field>& fields, const std::string& filename) {
  std::vector<float> values;
  for (const auto& [text, line] : std::span(fields).first(std::min(fields.size(), CellCount()))) {
    if (!IsNumber(text)) RefuseLine(filename, line, text, "is no number.");
    values.push_back(ReadFloat(text));
  }
  if (values.size() < CellCount()) RefuseAsShort(filename);
  return RowByRow(values);
}

// The rows from the origin on.
GridLines RowLinesFromOrigin() {
  const TMapLayout& layout = Layout();
  std::vector<float> spacing(layout.yspacing.begin(), layout.yspacing.begin() + layout.y_grids);
  if (!layout.OriginAtTop) std::ranges::reverse(spacing);
  return {spacing, layout.y_grids};
}

// The cell that holds a position, counted from the origin; -1 outside. A position on a border, or next to it for its
// few decimals, belongs to the cell nearer the origin.
int CellAtMetres(double position, const GridLines& lines) {
  const double slack = lines[1] / 100;
  return lines.CellAt(static_cast<float>(position < slack ? position : position - slack));
}

// Records outside the map are skipped, and so are empty lines and what stands before the first record.
CellValues ReadTable(const Lines& lines, bool realCoordinates, const std::string& filename) {
  const TMapLayout& layout = Layout();
  const GridLines columns = layout.ColumnLines(), rows = RowLinesFromOrigin();
  const auto index = [&](std::string_view text, const TMapAxisStyle& axis, const GridLines& lines) {
    return realCoordinates ? CellAtMetres(ReadReal(text) - axis.Origin, lines) : RoundToWhole(ReadReal(text));
  };
  CellValues cells;
  bool begun = false;
  for (std::size_t n = 0; n < lines.size(); ++n) {
    const auto fields = SplitDataLine(lines[n]);
    begun |= fields.size() >= 3 && IsNumber(fields[0]) && IsNumber(fields[1]);
    if (!begun || fields.empty()) continue;
    if (fields.size() < 3 || !std::ranges::all_of(std::span(fields).first(3), IsNumber))
      RefuseLine(filename, n + 1, lines[n], "is no x, y and value.");
    const double i = index(fields[0], layout.XAxisStyle, columns);
    const double row = index(fields[1], layout.YAxisStyle, rows), j = layout.FlipRow(row);
    if (i >= 0 && i <= layout.x_grids && row >= 0 && j >= 0 && j <= layout.y_grids)
      cells.push_back({static_cast<int>(i), static_cast<int>(j), ReadFloat(fields[2])});
  }
  if (cells.empty()) Refuse(filename, "It holds no line of x, y and value that lies in the map.");
  return cells;
}

CellValues ReadDataFile(const std::string& filename, const ImportRequest& request) {
  if (!FileExists(filename)) Refuse(filename, "The file does not exist.");
  if (request.format == BinaryInteger) return ReadBinary<std::int32_t>(filename);
  if (request.format == BinaryFloat) return ReadBinary<float>(filename);
  auto lines = ReadTextLines(filename);
  if (!lines) Refuse(filename, "The file cannot be read.");
  while (!lines->empty() && Trim(lines->back()).empty()) lines->pop_back();
  if (request.format == TextTable) return ReadTable(*lines, request.realCoordinates, filename);
  if (request.format == TextFixedWidth) return ReadFields(FixedWidthFields(*lines, filename), filename);
  return ReadFields(WholeLines(*lines), filename);
}

void StoreImportedValue(CellValue cell, const ImportRequest& request, Field2<float>& grid) {
  const float noData = GlobalMap->Datalayer.Legend.NoDataID;
  float& target = grid(cell.i, cell.j);
  const float old = target;
  if (request.filter && cell.value < request.threshold) {
    if (request.filteredToSpecial) GlobalMap->Speciallayer.Data(cell.i, cell.j) = cell.value;
    cell.value = noData;
  }
  if (request.merge == MergeIfZero && old != 0)
    target = old;
  else if (request.merge == MergeDifference)
    target = old == noData || cell.value == noData ? noData : old - cell.value;
  else
    target = cell.value;
}

TBaseMaplayer& LayerOf(ImportDestination destination) {
  if (destination == ToData) return GlobalMap->Datalayer;
  if (destination == ToSpecial) return GlobalMap->Speciallayer;
  return GlobalMap->Vectorlayer;
}

// The names that a run has given to the layer's legend told of its variable. What the user has typed may already be
// meant for the import, and so may the mark of missing values.
void BeginImport(ImportDestination destination) {
  const int code = destination == ToData ? lcData : destination == ToSpecial ? lcSpecial : lcVectorX;
  TBaseLayerLegend& legend = *GlobalMap->LegendOf(code);
  const float noData = legend.NoDataID;
  if (!legend.Variable.empty() && legend.Variable == Trim(legend.Title + legend.nameDataUnit)) legend.ForgetVariable();
  legend.NoDataID = noData;
  legend.Variable = ImportNote;
  ExtractConnection.LayerTimes[code] = ImportNote;
  if (code == lcSpecial) ExtractConnection.SpecialsAreClasses = false;
}

}  // namespace

std::vector<std::string_view> SplitDataLine(std::string_view line) {
  std::vector<std::string_view> fields;
  for (line = Trim(line); !line.empty(); line = Trim(line.substr(fields.back().size())))
    fields.push_back(line.substr(0, line.find_first_of(" \t")));
  return fields;
}

void ReadDataFile2Layer(const ImportRequest& request) {
  const bool twoFiles = request.destination == ToVectorXY;
  if (twoFiles && request.fileB.empty()) throw std::runtime_error("The y components of the vectors need a File B.");
  const CellValues fromA = ReadDataFile(request.fileA, request);
  const CellValues fromB = twoFiles ? ReadDataFile(request.fileB, request) : CellValues();

  TBaseMaplayer& layer = LayerOf(request.destination);
  Field2<float>& yComponents = GlobalMap->Vectorlayer.Data2;
  if (request.merge == MergeNewLayer) {
    layer.ClearLayer();
    BeginImport(request.destination);
  }
  for (const CellValue& cell : fromA)
    StoreImportedValue(cell, request, request.destination == ToVectorY ? yComponents : layer.Data);
  for (const CellValue& cell : fromB) StoreImportedValue(cell, request, yComponents);
  layer.FindMinMax();
  GlobalMap->Maplayout.bodytext1.caption = ImportNote + request.fileA + (twoFiles ? " / " + request.fileB : "");
}

void DropImportNote() {
  std::string& footnote = GlobalMap->Maplayout.bodytext1.caption;
  if (footnote.starts_with(ImportNote)) footnote = TMapLayout().bodytext1.caption;
}

}  // namespace quorvel
