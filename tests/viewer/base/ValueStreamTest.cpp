#include <gtest/gtest.h>

#include <QByteArray>
#include <cmath>
#include <sstream>

#include "tests/viewer/base/Bytes.h"
#include "viewer/base/ValueStream.h"

namespace quorvel {
namespace {

template <class Value, class Read>
void ExpectBothWays(void (TWriter::*write)(Value), Read (TReader::*read)(), std::type_identity_t<Value> value,
                    const std::string& bytes) {
  std::string written;
  TWriter writer([&](std::string_view piece) { written += piece; });
  (writer.*write)(value);
  writer.Flush();
  EXPECT_EQ(written, bytes) << value;
  std::istringstream source(bytes);
  TReader reader(source);
  EXPECT_EQ((reader.*read)(), value);
  EXPECT_EQ(reader.Remaining(), 0);
}

template <class Read>
Read ReadFrom(const char* hex, Read (TReader::*read)()) {
  std::istringstream source(Bytes(hex));
  return (TReader(source).*read)();
}

TEST(ValueStream, IntegersTakeTheFewestBytes) {
  const std::pair<int, const char*> cases[] = {{100, "02 64"},    {-128, "02 80"},         {128, "03 8000"},
                                               {-999, "03 19FC"}, {100000, "04 A0860100"}, {-32769, "04 FF7FFFFF"}};
  for (const auto& [value, hex] : cases)
    ExpectBothWays(&TWriter::WriteInteger, &TReader::ReadInteger, value, Bytes(hex));
}

TEST(ValueStream, FloatsHaveEightyBits) {
  const std::pair<double, const char*> cases[] = {
      {0, "05 0000000000000000 0000"},        {1, "05 0000000000000080 FF3F"},
      {-999, "05 000000000000C0F9 08C0"},     {0.1, "05 00D0CCCCCCCCCCCC FB3F"},
      {INFINITY, "05 0000000000000080 FF7F"}, {std::ldexp(1.0, -1074), "05 0000000000000080 CD3B"}};
  for (const auto& [value, hex] : cases) ExpectBothWays(&TWriter::WriteFloat, &TReader::ReadFloat, value, Bytes(hex));
  EXPECT_EQ(ReadFrom("05 CDCCCCCCCCCCCCCC FB3F", &TReader::ReadFloat), 0.1) << "more bits than a double has";
  EXPECT_TRUE(std::isnan(ReadFrom("05 00000000000000C0 FF7F", &TReader::ReadFloat)));
  EXPECT_EQ(ReadFrom("15 000000000000F83F", &TReader::ReadFloat), 1.5);
  EXPECT_EQ(ReadFrom("03 E803", &TReader::ReadFloat), 1000);
}

TEST(ValueStream, TextsTakeTheShorterForm) {
  const std::pair<std::string, std::string> cases[] = {
      {"Map", Bytes("06 03 4D6170")},
      {"", Bytes("12 00000000")},
      {"5 °C", Bytes("14 05000000 3520C2B043")},
      {"°", Bytes("12 01000000 B000")},
      {std::string(70'000, 'x'), Bytes("0C 70110100") + std::string(70'000, 'x')}};
  for (const auto& [text, bytes] : cases) ExpectBothWays(&TWriter::WriteString, &TReader::ReadString, text, bytes);
  EXPECT_EQ(ReadFrom("06 02 B080", &TReader::ReadString), "°€");
}

TEST(ValueStream, OtherKindsAndShortFilesAreErrors) {
  for (const char* hex : {"", "09", "03 01", "05 0000000000000080 FF3F"})
    EXPECT_THROW(ReadFrom(hex, &TReader::ReadInteger), StreamReadError) << hex;
  for (const char* hex : {"02 01", "06 02 41", "0C FFFFFFFF 41", "12 FFFFFF7F 4100"})
    EXPECT_THROW(ReadFrom(hex, &TReader::ReadString), StreamReadError) << hex;
  EXPECT_THROW(ReadFrom("02 01", &TReader::ReadBoolean), StreamReadError);
}

}  // namespace
}  // namespace quorvel
