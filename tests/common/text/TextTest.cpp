#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "common/text/Encoding.h"
#include "common/text/Lists.h"
#include "common/text/Strings.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Encoding, ReadsFilesOfEveryOrigin) {
  const struct {
    std::string bytes, text;
  } cases[] = {
      {"a\r\nb\rc\nd", "a\nb\nc\nd"},
      {"\r\r\n", "\n\n"},
      {"K\xF6ln 5 \x80 \x81", "Köln 5 € \u0081"},  // Windows-1252
      {"K\xC3\xB6ln", "Köln"},                     // UTF-8 without a mark
      {"\xEF\xBB\xBF\xC3\xB6\xFF", "öÿ"},          // a damaged byte in UTF-8
      {std::string("\xFF\xFE\xF6\0\x3D\xD8\x00\xDE\r\0\n\0", 12), "ö😀\n"},
      {std::string("\xFE\xFF\0\xF6\xD8\x3D\0", 7), "ö\uFFFD"},  // half a pair, half a character
      {"\xED\xA0\x80", "í\u00A0€"},                             // no valid UTF-8
  };
  for (const auto& c : cases) EXPECT_EQ(DecodeText(c.bytes).text, c.text);
}

TEST(Encoding, WritesWindows1252AndLosesNothing) {
  EXPECT_EQ(EncodeText("Köln €\n"), "K\xF6ln \x80\r\n");
  EXPECT_EQ(EncodeText("Łódź\n"), "\xEF\xBB\xBFŁódź\r\n");
  for (const TextEncoding encoding :
       {TextEncoding::Windows1252, TextEncoding::Utf8, TextEncoding::Utf16LittleEndian, TextEncoding::Utf16BigEndian})
    for (const std::string text : {"plain\n", "Köln\n", "Łódź 😀\n", "Ã¶ reads like UTF-8 in Windows-1252\n"})
      EXPECT_EQ(DecodeText(EncodeText(text, encoding)).text, text);
}

TEST(Lists, CommaLists) {
  EXPECT_THAT(SplitCommaList(""), IsEmpty());
  EXPECT_THAT(SplitCommaList("a, b ,"), ElementsAre("a", " b ", ""));
  EXPECT_THAT(SplitCommaList("\"a,\"\"b\"\"\",c"), ElementsAre("a,\"b\"", "c"));
  EXPECT_THAT(SplitCommaList("a,\"b\" c,d\"e"), ElementsAre("a", "b c", "d\"e"));
  EXPECT_THAT(SplitCommaList("\"open,"), ElementsAre("open,"));
  EXPECT_EQ(SplitCommaList(std::string(6000, ',')).size(), MaxListItems);
  for (const std::string item : {"", "a b", "a,b", "\"", "a\"\"b", "plain"})
    EXPECT_THAT(SplitCommaList("x," + QuotedItem(item)), ElementsAre("x", item));
}

TEST(Lists, FieldsAndKeys) {
  EXPECT_THAT(SplitFields("  a,b=c"), ElementsAre("a", "b", "c"));
  EXPECT_THAT(SplitFields("a,,b  c,  d\te"), ElementsAre("a", "", "b c", " d", "e"));
  EXPECT_THAT(SplitFields("a,b,c", 2), ElementsAre("a", "b"));
  EXPECT_EQ(KeyValueText("Threads=\"ALL\"  "), "ALL");
  EXPECT_EQ(KeyValueText("Threads = 4=5"), " 4=5");
  EXPECT_EQ(KeyValueText("Threads"), "");
  EXPECT_EQ(KeyValueInt("n = 12"), 12);
  EXPECT_EQ(KeyValueInt("n = ALL"), 0);
}

TEST(Strings, LetterCase) {
  EXPECT_TRUE(EqualsIgnoringCase("Quorvel4", "QUORVEL4"));
  EXPECT_FALSE(EqualsIgnoringCase("a", "ab"));
  EXPECT_TRUE(StartsWithIgnoringCase("inpx file", "INPX"));
  EXPECT_TRUE(ContainsIgnoringCase("x_at_y", "_AT_"));
  EXPECT_EQ(ColonToDot("23:59:59"), "23.59.59");
}

TEST(Lists, WordsEndAtSeparatorsOutsideQuotes) {
  EXPECT_THAT(SplitWords(R"(  -vf "a b"c  "" x|y)", " "), ElementsAre("-vf", "a bc", "", "x|y"));
  EXPECT_THAT(SplitWords(R"(a||"b|c" d)", "| "), ElementsAre("a", "b|c", "d"));
}

}  // namespace
}  // namespace quorvel
