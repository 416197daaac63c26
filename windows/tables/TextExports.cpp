#include <QString>

#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "windows/tables/Export.h"

namespace quorvel {
namespace {

// What stands around the rows and cells of a table in one format.
struct Markup {
  std::string rowStart = {}, cellStart = {}, cellEnd = {}, between = {}, rowEnd = "\n";
  std::string (*escaped)(const std::string& text);
};

std::string TableText(const Sheet& sheet, const Markup& markup) {
  std::string text;
  const int columns = sheet.ColumnCount();
  for (int row = 0; row < sheet.RowCount(); ++row) {
    text += markup.rowStart;
    for (int column = 0; column < columns; ++column) {
      if (column > 0) text += markup.between;
      text += markup.cellStart + markup.escaped(sheet.At(row, column).Text()) + markup.cellEnd;
    }
    text += markup.rowEnd;
  }
  return text;
}

template <char Separator>
std::string QuotedIfNeeded(const std::string& text) {
  constexpr char special[] = {Separator, '"', '\n', '\r', 0};
  return text.find_first_of(special) == std::string::npos ? text : '"' + ReplaceAll(text, "\"", "\"\"") + '"';
}

std::string HtmlEscaped(const std::string& text) { return QString::fromStdString(text).toHtmlEscaped().toStdString(); }

std::string RichTextEscaped(const std::string& text) {
  std::string escaped;
  for (const QChar character : QString::fromStdString(text)) {
    const char16_t code = character.unicode();
    if (code == '\\' || code == '{' || code == '}') escaped += '\\';
    if (code == '\n')
      escaped += "\\line ";
    else if (code < 0x80)
      escaped += static_cast<char>(code);
    else
      escaped += "\\u" + std::to_string(static_cast<std::int16_t>(code)) + "\\'3f";
  }
  return escaped;
}

std::string HtmlPage(const Sheet& sheet) {
  const Markup markup{"<tr>", "<td>", "</td>", "", "</tr>\n", HtmlEscaped};
  return "<!DOCTYPE html>\n<html>\n<head>\n<meta http-equiv=\"Content-Type\" content=\"text/html; "
         "charset=utf-8\">\n<title>" +
         HtmlEscaped(sheet.name) + "</title>\n</head>\n<body>\n<table border=\"1\">\n" + TableText(sheet, markup) +
         "</table>\n</body>\n</html>\n";
}

std::string RichTextDocument(const Sheet& sheet) {
  constexpr int TextWidth = 15398, NarrowestColumn = 700;  // twips; an A4 page across, less its margins
  const int columns = sheet.ColumnCount();
  const int columnWidth = std::max(NarrowestColumn, TextWidth / std::max(1, columns));
  std::string rowStart = "\\trowd\\trgaph60";
  for (int column = 1; column <= columns; ++column) rowStart += "\\cellx" + std::to_string(column * columnWidth);
  const Markup markup{rowStart, "\\pard\\intbl ", "\\cell", "", "\\row\n", RichTextEscaped};
  return "{\\rtf1\\ansi\\ansicpg1252\\deff0{\\fonttbl{\\f0 Arial;}}\\landscape\\paperw16838\\paperh11906"
         "\\margl720\\margr720\\fs16\n" +
         TableText(sheet, markup) + "\\pard\\par}\n";
}

}  // namespace

bool ExportSheet(const Sheet& sheet, const std::string& path) {
  const std::string extension = ToUpper(ExtensionOf(path));
  if (extension == ".XLS")
    ExportWorkbook({&sheet, 1}, path);
  else if (extension == ".CSV")
    WriteTextFile(path, TableText(sheet, {.between = ",", .escaped = QuotedIfNeeded<','>}));
  else if (extension == ".TXT")
    WriteTextFile(path, TableText(sheet, {.between = "\t", .escaped = QuotedIfNeeded<'\t'>}));
  else if (extension == ".DOC")
    WriteTextFile(path, RichTextDocument(sheet));
  else if (extension == ".HTML")
    WriteFileBytes(path, HtmlPage(sheet));
  else
    return false;
  return true;
}

}  // namespace quorvel
