#include <gmock/gmock.h>

#include <cstring>

#include "tests/common/TemporaryFolder.h"
#include "windows/tables/Export.h"

namespace quorvel {
namespace {

using namespace std::string_literals;
using testing::HasSubstr;

const Sheet Example{"Air/<soil>", {{"X,Y", "T (°C)", "µ \"{a}\""}, {"0,1", 27.12345f, Cell(0.5, 2)}, {3}}};

std::string Wide(const std::string& ascii) {
  std::string bytes;
  for (const char character : ascii) bytes += {character, '\0'};
  return bytes;
}

TEST(TableExport, TextFormatsEscapeWhatTheyMust) {
  const std::pair<const char*, const char*> cases[] = {
      {"a.csv",
       "\"X,Y\",T (\xB0"
       "C),\"\xB5 \"\"{a}\"\"\"\r\n\"0,1\",27.123,0.50\r\n3,,\r\n"},
      {"a.TXT", "\r\n0,1\t27.123\t0.50\r\n3\t\t\r\n"},
      {"a.html", "<title>Air/&lt;soil&gt;</title>"},
      {"a.html", "<tr><td>X,Y</td><td>T (°C)</td><td>µ &quot;{a}&quot;</td></tr>"},
      {"a.Doc", "\\pard\\intbl \\u181\\'3f \"\\{a\\}\"\\cell\\row"}};
  const TemporaryFolder folder;
  for (const auto& [name, content] : cases) {
    EXPECT_TRUE(ExportSheet(Example, folder / name));
    EXPECT_THAT(folder.Read(name), HasSubstr(content));
  }
  EXPECT_FALSE(ExportSheet(Example, folder / "a.pdf"));
  EXPECT_FALSE(std::filesystem::exists(folder / "a.pdf"));
}

TEST(TableExport, WorkbookKeepsDigitsAndNamesItsSheetsApart) {
  const TemporaryFolder folder;
  const std::vector<Sheet> sheets{Example, {std::string(40, 'x'), {{"a"}}}, {std::string(40, 'X'), {{"b"}}}};
  ExportWorkbook(sheets, folder / "a.xls");
  const std::string bytes = folder.Read("a.xls");
  const double value = 27.12345;
  EXPECT_TRUE(bytes.starts_with("\xD0\xCF\x11\xE0"));
  for (const std::string& part :
       {Wide("Air_<soil>"), "\x1F\1" + Wide(std::string(31, 'x')), Wide("XXXXXXXXXXXXXXXXXXXXXXXXXXX (2)"),
        std::string(reinterpret_cast<const char*>(&value), sizeof value)})
    EXPECT_NE(bytes.find(part), std::string::npos);
}

TEST(TableExport, TooLongSheetIsRefusedAndLeavesTheOldFile) {
  const TemporaryFolder folder;
  Sheet sheet{"long", std::vector<std::vector<Cell>>(65536, {1})};
  ExportSheet(sheet, folder / "a.xls");
  const std::string before = folder.Read("a.xls");
  sheet.rows.push_back({2});
  EXPECT_THAT([&] { ExportSheet(sheet, folder / "a.xls"); },
              testing::ThrowsMessage<std::runtime_error>(HasSubstr("CSV")));
  EXPECT_TRUE(folder.Read("a.xls") == before);
}

TEST(TableExport, SmallSpreadsheetHasEveryCellColumnByColumn) {
  const TemporaryFolder folder;
  Sheet grid{"", std::vector(3, std::vector<Cell>(5))};
  EXPECT_TRUE(SaveGridAsExcel(grid, folder / "a.xls"));
  EXPECT_EQ(folder.Read("a.xls").size(), 196u);

  grid.rows[1][2] = "°Ω";
  SaveGridAsExcel(grid, folder / "a.xls");
  const std::string bytes = folder.Read("a.xls");
  EXPECT_EQ(bytes.substr(0, 12), "\x09\x08\x08\0\0\0\x10\0\0\0\0\0"s);
  EXPECT_EQ(bytes.substr(12 + 7 * 12, 14), "\x04\x02\x0A\0\1\0\2\0\0\0\2\0\xB0?"s);
  EXPECT_TRUE(bytes.ends_with("\x0A\0\0\0"s));
  EXPECT_THROW(SaveGridAsExcel(grid, folder / "missing/a.xls"), std::system_error);
}

}  // namespace
}  // namespace quorvel
