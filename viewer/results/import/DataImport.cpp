#include "viewer/results/import/DataImport.h"

#include <stdexcept>

#include "common/system/Files.h"
#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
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

const TMapLayout& Layout() { return GlobalMap->Maplayout; }
std::size_t CellCount() { return std::size_t(Layout().x_grids) * Layout().y_grids; }

[[noreturn]] void Refuse(const std::string& filename, const std::string& reason) {
  throw std::runtime_error("Error in data file " + filename + ": " + reason);
}

[[noreturn]] void RefuseAsShort(const std::string& filename) {
  Refuse(filename, "It holds fewer values than the map has cells (" + IntText(Layout().x_grids) + " x " +
                       IntText(Layout().y_grids) + ").");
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

// A row of the map may take several lines; each row begins on a new one.
std::vector<std::string_view> FixedWidthFields(const Lines& lines) {
  const std::size_t width = FieldWidth(lines);
  std::vector<std::string_view> fields;
  for (std::string_view rest : lines)
    while (rest.size() >= width) {
      fields.push_back(rest.substr(0, width));
      rest.remove_prefix(width);
      if (fields.size() % Layout().x_grids == 0) break;
    }
  return fields;
}

CellValues ReadFields(std::vector<std::string_view> fields, const std::string& filename) {
  if (fields.size() < CellCount()) RefuseAsShort(filename);
  fields.resize(CellCount());
  if (std::ranges::none_of(fields, IsNumber)) Refuse(filename, "It holds no numbers in the chosen format.");
  std::vector<float> values;
  for (const std::string_view field : fields) values.push_back(ReadFloat(field));
  return RowByRow(values);
}

// Lines that are no record, such as a heading, and records outside the map are skipped.
CellValues ReadTable(const Lines& lines, bool realCoordinates, const std::string& filename) {
  const TMapLayout& layout = Layout();
  const auto index = [&](std::string_view text, const TMapAxisStyle& axis, float delta) {
    return realCoordinates ? RoundToWhole((ReadReal(text) - axis.Origin) / delta) - 1 : RoundToWhole(ReadReal(text));
  };
  CellValues cells;
  for (const std::string& line : lines) {
    const auto fields = SplitDataLine(line);
    if (fields.size() < 3 || !IsNumber(fields[0]) || !IsNumber(fields[1])) continue;
    const double i = index(fields[0], layout.XAxisStyle, layout.delta_x);
    const double row = index(fields[1], layout.YAxisStyle, layout.delta_y);
    const double j = layout.FlipRow(row);
    if (i >= 0 && i <= layout.x_grids && j >= 0 && j <= layout.y_grids)
      cells.push_back({static_cast<int>(i), static_cast<int>(j), ReadFloat(fields[2])});
  }
  if (cells.empty()) Refuse(filename, "It holds no line of x, y and value that lies in the map.");
  return cells;
}

CellValues ReadDataFile(const std::string& filename, const ImportRequest& request) {
  if (!FileExists(filename)) Refuse(filename, "The file does not exist.");
  if (request.format == BinaryInteger) return ReadBinary<std::int32_t>(filename);
  if (request.format == BinaryFloat) return ReadBinary<float>(filename);
  const auto lines = ReadTextLines(filename);
  if (!lines) Refuse(filename, "The file cannot be read.");
  if (request.format == TextTable) return ReadTable(*lines, request.realCoordinates, filename);
  if (request.format == TextFixedWidth) return ReadFields(FixedWidthFields(*lines), filename);
  return ReadFields({lines->begin(), lines->end()}, filename);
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
  if (request.merge == MergeNewLayer) layer.ClearLayer();
  for (const CellValue& cell : fromA)
    StoreImportedValue(cell, request, request.destination == ToVectorY ? yComponents : layer.Data);
  for (const CellValue& cell : fromB) StoreImportedValue(cell, request, yComponents);
  layer.FindMinMax();
  GlobalMap->Maplayout.bodytext1.caption = "Import from " + request.fileA + (twoFiles ? " / " + request.fileB : "");
}

}  // namespace quorvel
