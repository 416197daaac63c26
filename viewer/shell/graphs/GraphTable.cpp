#include "viewer/shell/graphs/GraphTable.h"

#include <algorithm>
#include <span>
#include <stdexcept>

#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"

namespace quorvel {
namespace {

constexpr std::size_t MaxCellCharacters = 20;

// The fields of a normalised line, as far as the table has room for them.
std::vector<std::string> Fields(GraphTable& table, std::string_view line) {
  std::vector<std::string> fields;
  while (!line.empty() && fields.size() < MaxGraphVariables) {
    fields.emplace_back(line.substr(0, line.find(' ')));
    line.remove_prefix(std::min(line.size(), fields.back().size() + 1));
  }
  table.truncated |= !line.empty();
  return fields;
}

void StoreDataRow(GraphTable& table, std::string_view line) {
  std::vector<std::string> cells = Fields(table, line);
  for (std::size_t n = 0; n < cells.size(); ++n)
    cells[n] = FirstCharacters(n == 0 ? cells[n] : " " + cells[n], MaxCellCharacters);
  table.rows.push_back(std::move(cells));
}

// A name may have a blank before its unit, as "rH.average (%)" of a cooling device: the words outnumber the cells then.
void SplitColumnNames(GraphTable& table, std::string line) {
  table.names = Fields(table, line);
  if (table.rows.empty() || table.names.size() <= table.rows[0].size()) return;
  for (const char* unit : {"(", "[", "*"}) line = ReplaceAll(line, std::string(" ") + unit, unit);
  table.names = Fields(table, line);
}

std::string WithoutMarker(const std::string& line) { return line.substr(FirstCharacters(line, 1).size()); }

// Reads the line of the names and those below it.
void ReadColumns(GraphTable& table, std::span<const std::string> lines) {
  if (lines.empty()) return;
  for (const std::string& line : lines.subspan(1)) {
    if (line.starts_with('%')) continue;
    if (table.rows.size() < MaxGraphRows)
      StoreDataRow(table, NormalizeBlanks(line));
    else
      table.truncated = true;
  }
  SplitColumnNames(table, NormalizeBlanks(WithoutMarker(lines[0])));
}

}  // namespace

std::string GraphTable::Cell(std::size_t row, std::size_t column) const {
  return row - 1 < rows.size() && column - 1 < rows[row - 1].size() ? rows[row - 1][column - 1] : "";
}

std::string NormalizeBlanks(std::string_view line) {
  std::string result;
  for (const char c : Trim(line)) {
    const bool blank = c == ' ' || c == '\t';
    if (!blank || !result.ends_with(' ')) result += blank ? ' ' : c;
  }
  return result;
}

GraphTable ReadInflowProfileFile(const std::string& path) {
  GraphTable table;
  table.title = "Inflow File";
  table.fixedColumns = 1;
  ReadColumns(table, LinesOfFile(path));
  return table;
}

GraphTable Read1DDataFile(const std::string& path) {
  const std::vector<std::string> lines = LinesOfFile(path);
  GraphTable table;
  table.fixedColumns = 4;
  if (lines.empty()) return table;
  table.title = WithoutMarker(lines[0]);
  ReadColumns(table, std::span(lines).subspan(1));
  return table;
}

GraphFileType GraphFileTypeOf(const std::string& path) {
  const std::string extension = ToUpper(ExtensionOf(path));
  using enum GraphFileType;
  return extension == ".1DT"   ? TimeSeries
         : extension == ".1DR" ? Snapshot
         : extension == ".1D"  ? InflowProfile
                               : General;
}

std::vector<std::string> LinesOfFile(const std::string& path) {
  auto lines = ReadTextLines(path);
  return lines ? std::move(*lines) : throw std::runtime_error("Cannot read the file " + path);
}

}  // namespace quorvel
