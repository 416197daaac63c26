#include <gtest/gtest.h>

#include <climits>
#include <limits>

#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"

namespace quorvel {
namespace {

TEST(Numbers, ReadsWhatIsThere) {
  const struct {
    const char* text;
    int whole;
    double real;
    bool complete;  // as a real number
  } cases[] = {
      {"12abc", 12, 12, false},
      {"-999.00000", -999, -999, true},
      {"", 0, 0, false},
      {"abc", 0, 0, false},
      {"  +7", 7, 7, true},
      {"\t 7", 7, 7, true},
      {"$1F", 31, 0, false},
      {"-0x10", -16, 0, false},
      {"1.5e2", 1, 150, true},
      {".5", 0, 0.5, true},
      {"1,5", 1, 1, false},
      {"2e", 2, 2, false},
      {"- 3", 0, 0, false},
      {"nan", 0, 0, false},
      {"inf", 0, 0, false},
      {"1e-999", 1, 0, true},
      {"99999999999", INT_MAX, 99999999999, true},
      {"-99999999999999999999999", INT_MIN, -1e23, true},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.text);
    bool complete = true;
    EXPECT_EQ(ReadInt(c.text), c.whole);
    EXPECT_EQ(ReadReal(c.text, &complete), c.real);
    EXPECT_EQ(complete, c.complete);
  }
  EXPECT_EQ(ReadReal("1e999"), std::numeric_limits<double>::max());
  EXPECT_EQ(ReadFloat("-1e99"), std::numeric_limits<float>::lowest());
}

TEST(Numbers, WritesWidthAndDecimals) {
  EXPECT_EQ(FixedText(1.5, 4, 10), "    1.5000");
  EXPECT_EQ(FixedText(-1000, 4, 8), "-1000.0000");
  EXPECT_EQ(FixedText(0.1f, 5), "0.10000");
  EXPECT_EQ(FixedText(2.6, 0), "3");
  EXPECT_EQ(FixedText(1e300, 1).size(), 303u);
  EXPECT_EQ(IntText(-7, 4), "  -7");
}

TEST(Numbers, HalvesGoToTheEvenNeighbour) {
  EXPECT_EQ(RoundToWhole(0.5), 0);
  EXPECT_EQ(RoundToWhole(1.5), 2);
  EXPECT_EQ(RoundToWhole(-2.5), -2);
  EXPECT_EQ(RoundToDigit(0.1234565, -6), 0.123456);
  EXPECT_EQ(RoundToDigit(0.3000001, -6), 0.3);
  EXPECT_EQ(RoundToDigit(250, 2), 200);
}

TEST(Numbers, StrictReadingTakesNothingButANumber) {
  EXPECT_EQ(StrictInt(" -12"), -12);
  EXPECT_EQ(StrictReal("0"), 0.0);
  EXPECT_FALSE(StrictInt("2.5"));
  for (const char* text : {"", "2,5", "12abc", "3 "}) EXPECT_FALSE(StrictReal(text)) << text;
}

}  // namespace
}  // namespace quorvel
