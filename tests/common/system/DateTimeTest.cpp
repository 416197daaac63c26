#include <gtest/gtest.h>

#include "common/system/DateTime.h"

namespace quorvel {
namespace {

TEST(DateTime, Texts) {
  const DateTime t = MakeDateTime(2024, 2, 29, 7, 5, 9) + std::chrono::milliseconds(999);
  EXPECT_EQ(DateText(t), "29.02.2024");
  EXPECT_EQ(TimeText(t), "07:05:09");
  EXPECT_EQ(DateTimeText(t), "29.02.2024 07:05:09");
  EXPECT_EQ(DateTimeText(MakeDateTime(2024, 2, 29)), "29.02.2024");
}

TEST(DateTime, ReadsValidTimesOnly) {
  EXPECT_EQ(ReadDateTime("29.02.2024", "07.05.09"), MakeDateTime(2024, 2, 29, 7, 5, 9));
  EXPECT_EQ(ReadDateTime("29.02.2024"), MakeDateTime(2024, 2, 29));
  for (const char* date : {"29.02.2023", "1.1.2024", "00.01.2024", "UNKNOWN_DATE", ""})
    EXPECT_FALSE(ReadDateTime(date));
  EXPECT_FALSE(ReadDateTime("01.01.2024", "24:00:00"));
}

}  // namespace
}  // namespace quorvel
