// The two spreadsheet files, both in the binary interchange file format: a row of records, each a number, a length and
// its data, all little-endian.

#include <QRegularExpression>
#include <QStringList>
#include <bit>
#include <cstdint>
#include <stdexcept>

#include "common/system/Files.h"
#include "common/system/LittleEndian.h"
#include "windows/tables/CompoundFile.h"
#include "windows/tables/Export.h"

namespace quorvel {
namespace {

constexpr int MaxRows = 65536, MaxColumns = 256, MaxTextLength = 255, MaxNameLength = 31;

enum RecordNumber : std::uint16_t {
  EndOfPart = 0x000A,
  Font = 0x0031,
  WorkbookWindow = 0x003D,
  CodePage = 0x0042,
  DefaultColumnWidth = 0x0055,
  SheetEntry = 0x0085,
  CellFormat = 0x00E0,
  Dimensions = 0x0200,
  NumberCell = 0x0203,
  TextCell = 0x0204,
  SheetWindow = 0x023E,
  NumberFormat = 0x041E,
  StartOfPart = 0x0809,
};
enum PartKind { Globals = 0x0005, Worksheet = 0x0010 };

// The cell formats of a workbook, by position: 15 styles that every workbook has, then ours.
constexpr int PlainFormat = 15, HeadFormat = 16, FirstFixedFormat = 17, MaxDecimals = 15;
constexpr int FirstOwnNumberFormat = 164, BoldFont = 1;

std::string Record(RecordNumber number, const std::string& data = {}) {
  return Words({number, static_cast<int>(data.size())}) + data;
}

// The first characters, without half of one that takes two places.
QString Cut(const QString& text, int length) {
  return text.left(text.size() > length && text[length].isLowSurrogate() ? length - 1 : length);
}

std::string WideText(const QString& text, int bytesOfLength) {
  std::string bytes = LittleEndian(bytesOfLength, {text.size()}) + '\1';
  for (const QChar character : text) bytes += Words({character.unicode()});
  return bytes;
}

void CheckSize(const Sheet& sheet) {
  if (sheet.RowCount() <= MaxRows && sheet.ColumnCount() <= MaxColumns) return;
  throw std::runtime_error("The table has " + std::to_string(sheet.RowCount()) + " rows and " +
                           std::to_string(sheet.ColumnCount()) +
                           " columns, but a sheet of an .XLS file holds at most 65536 rows and 256 columns. "
                           "Please export it as CSV.");
}

QStringList SheetNames(std::span<const Sheet> sheets) {
  static const QRegularExpression forbidden(R"([\\/?*\[\]:\x00-\x1F]|^'|'$)");
  QStringList names;
  for (const Sheet& sheet : sheets) {
    const QString wanted = sheet.name.empty() ? "Sheet" : sheet.name.c_str();
    const auto fitted = [&](const QString& end) {
      return Cut(wanted, MaxNameLength - end.size()).replace(forbidden, "_") + end;
    };
    QString name = fitted("");
    for (int n = 2; names.contains(name, Qt::CaseInsensitive); ++n) name = fitted(QString(" (%1)").arg(n));
    names << name;
  }
  return names;
}

std::string StartRecord(PartKind kind) {
  return Record(StartOfPart, Words({0x0600, kind, 0x0DBB, 0x07CC, 0, 0, 6, 0}));
}

std::string FormatRecords() {
  const auto cellFormat = [](int font, int numberFormat, bool isStyle) {
    return Record(CellFormat,
                  Words({font, numberFormat, isStyle ? 0xFFF5 : 1, 0x20, isStyle ? 0 : 0x0C00, 0, 0, 0, 0, 0x20C0}));
  };
  std::string records;
  for (int font = 0; font < 4; ++font)
    records += Record(Font, Words({200, 0, 0x7FFF, font == BoldFont ? 700 : 400, 0, 0, 0}) + WideText("Arial", 1));
  for (int decimals = 0; decimals <= MaxDecimals; ++decimals) {
    const QString pattern = decimals == 0 ? "0" : "0." + QString(decimals, '0');
    records += Record(NumberFormat, Words({FirstOwnNumberFormat + decimals}) + WideText(pattern, 2));
  }
  for (int style = 0; style < PlainFormat; ++style) records += cellFormat(0, 0, true);
  records += cellFormat(0, 0, false) + cellFormat(BoldFont, 0, false);
  for (int decimals = 0; decimals <= MaxDecimals; ++decimals)
    records += cellFormat(0, FirstOwnNumberFormat + decimals, false);
  return records;
}

std::string CellRecord(const Cell& cell, int row, int column) {
  if (const auto number = cell.Number()) {
    const int format = cell.Decimals() < 0 ? PlainFormat : FirstFixedFormat + std::min(cell.Decimals(), MaxDecimals);
    return Record(NumberCell, Words({row, column, format}) + LittleEndian(8, {std::bit_cast<std::int64_t>(*number)}));
  }
  const QString text = Cut(QString::fromStdString(cell.Text()), MaxTextLength);
  if (text.isEmpty()) return {};
  return Record(TextCell, Words({row, column, row == 0 ? HeadFormat : PlainFormat}) + WideText(text, 2));
}

std::string SheetPart(const Sheet& sheet, bool inFront) {
  CheckSize(sheet);
  std::string part = StartRecord(Worksheet) + Record(DefaultColumnWidth, Words({14}));
  part += Record(Dimensions, Longs({0, sheet.RowCount()}) + Words({0, sheet.ColumnCount(), 0}));
  for (int row = 0; row < sheet.RowCount(); ++row)
    for (int column = 0; const Cell& cell : sheet.rows[row]) part += CellRecord(cell, row, column++);
  return part + Record(SheetWindow, Words({inFront ? 0x06B6 : 0x00B6, 0, 0, 64, 0, 0, 0, 0, 0})) + Record(EndOfPart);
}

// It stands first and tells where the part of each sheet begins.
std::string GlobalsPart(const QStringList& names, const std::vector<std::string>& sheetParts, std::size_t ownSize) {
  std::string part = StartRecord(Globals) + Record(CodePage, Words({1200})) +
                     Record(WorkbookWindow, Words({0, 0, 0x4000, 0x2000, 0x38, 0, 0, 1, 600})) + FormatRecords();
  std::int64_t offset = ownSize;
  for (int index = 0; index < names.size(); offset += sheetParts[index++].size())
    part += Record(SheetEntry, Longs({offset}) + Words({0}) + WideText(names[index], 1));
  return part + Record(EndOfPart);
}

void WriteBIFFLabel(FileReplacement& file, int column, int row, const std::string& text) {
  const std::string bytes = InCodePage(text).substr(0, MaxTextLength);
  file.Write(Record(TextCell, Words({row, column, 0, static_cast<int>(bytes.size())}) + bytes));
}

}  // namespace

void ExportWorkbook(std::span<const Sheet> sheets, const std::string& path) {
  std::vector<std::string> parts;
  for (const Sheet& sheet : sheets) parts.push_back(SheetPart(sheet, parts.empty()));
  const QStringList names = SheetNames(sheets);
  std::string stream = GlobalsPart(names, parts, GlobalsPart(names, parts, 0).size());
  for (const std::string& part : parts) stream += part;
  WriteFileBytes(path, CompoundFile("Workbook", stream));
}

bool SaveGridAsExcel(const Sheet& grid, const std::string& path) {
  CheckSize(grid);
  FileReplacement file(path);
  file.Write(Record(StartOfPart, Words({0, Worksheet, 0, 0})));
  for (int column = 0, columns = grid.ColumnCount(); column < columns; ++column)
    for (int row = 0; row < grid.RowCount(); ++row) WriteBIFFLabel(file, column, row, grid.At(row, column).Text());
  file.Write(Record(EndOfPart));
  file.Finish();
  return true;
}

}  // namespace quorvel
