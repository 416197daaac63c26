#include <gmock/gmock.h>

#include <iostream>

#include "common/system/DateTime.h"
#include "kernel/model/Clock.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "tests/kernel/LogOf.h"

namespace quorvel {
namespace {

using testing::HasSubstr;
using testing::MatchesRegex;

TEST(Log, SeparatorAndPrefixes) {
  EXPECT_EQ(LogOf([] { PostLogLine("*"); }), std::string(89, '_') + "\n");
  EXPECT_EQ(LogOf([] { PostLogLine(""); }), "\n");
  EXPECT_EQ(LogOf([] { PostLogMessage("text", "T"); }), "text\n");  // only the small letter asks for the time
  EXPECT_THAT(LogOf([] { PostLogMessage("*", "t"); }), MatchesRegex("\\[[0-9][0-9]:[0-9][0-9]:[0-9][0-9]\\] \\*\n"));
  RunStartTime = UtcNow() - std::chrono::seconds(2 * 3600 + 5 * 60 + 7);
  EXPECT_EQ(LogOf([] { PostLogMessage("text", "dt"); }), "[2h 5min 7s ] text\n");
}

TEST(Log, OnlyLinesThatCannotBeWrittenAreLost) {
  std::cout.setstate(std::ios::badbit);  // as a full disk leaves it
  EXPECT_EQ(LogOf([] { PostLogLine("later"); }), "later\n");
}

// The real year of the texts counts on over New Year, while the clock began in its own.
TEST(Clock, Texts) {
  ModelYear = 2021;
  ModelDateTime = MakeDateTime(2018, 3, 5, 6, 7, 8);
  EXPECT_EQ(ModelDateStr(), "05.03.2021");
  EXPECT_EQ(ModelDateStr2018(), "05.03.2018");
  EXPECT_EQ(ModelTimeStr(), "06.07.08");
  ModelDateTime = AddSeconds(MakeDateTime(2018, 12, 31, 23, 59, 59), 2.0004);
  EXPECT_EQ(ModelDateISOStr(), "2022-01-01");
  EXPECT_EQ(ModelClockStr(), "00:00:01");
}

TEST(CpuSettings, NeverMoreCoresThanThereAre) {
  tQuorParallel_CPU cpu;
  cpu.NrCoresInstalled = cpu.NrCoresAvailable = 8;
  cpu.SetActiveCores(64);
  EXPECT_EQ(cpu.NrCoresActive, 8);
  EXPECT_EQ(cpu.nrCoresRequested, 8);
  cpu.SetActiveCores(0);  // half of one core
  EXPECT_FALSE(cpu.UseMultiCore);
  EXPECT_THAT(LogOf([&] { cpu.ShowSettings(); }), HasSubstr("  Nr CPU cores used     : 0\n"));
}

}  // namespace
}  // namespace quorvel
