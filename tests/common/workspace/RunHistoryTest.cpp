#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "common/system/Files.h"
#include "common/system/Host.h"
#include "common/workspace/Installation.h"
#include "common/workspace/RunHistory.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::MatchesRegex;
using testing::StartsWith;

const std::string Moment = "[0-9][0-9]\\.[0-9][0-9]\\.[0-9]+,[0-9][0-9]:[0-9][0-9]:[0-9][0-9]";

class RunHistory : public testing::Test {
 protected:
  RunHistory() { SetProgramFile(folder / "win64/Quorvel4"); }
  ~RunHistory() override { SetProgramFile(""); }

  std::vector<std::string> Lines() { return *ReadTextLines(folder / "sys.basedata/his.story"); }

  TemporaryFolder folder;
};

TEST_F(RunHistory, StartedAndFinished) {
  HistoryLogStart("a", "Quorvel", "Sim", "[Internal Defaults]", "/out");  // no folder for it: no history, no error
  EXPECT_EQ(HistoryLogFinish("a"), -1);
  CreateFolder(folder / "sys.basedata");
  HistoryLogStart("a", "Quorvel", "Park, north  = 2", "[Internal Defaults]", "/out,put");
  HistoryLogStart("ab", "Quorvel", "Sim", "[Internal Defaults]", "/out");
  EXPECT_EQ(HistoryLogFinish("a"), 1);
  EXPECT_EQ(HistoryLogFinish("b"), 0);
  EXPECT_THAT(
      Lines(),
      ElementsAre(StartsWith("Quorvel ProjectControl V0.9.11 June 2012 Simulation Log"),
                  MatchesRegex("a,Quorvel,Park, north  = 2,\\[Internal Defaults\\],/out,put,finished," + Moment + "," +
                               Moment + ",Build NN"),
                  MatchesRegex("ab,Quorvel,Sim,\\[Internal Defaults\\],/out,started," + Moment + ",-1,-1,Build NN")));
}

TEST_F(RunHistory, KernelsThatFinishTogetherLoseNothing) {
  CreateFolder(folder / "sys.basedata");
  std::vector<std::thread> kernels;
  for (int n = 0; n < 8; ++n)
    kernels.emplace_back([n] {
      const std::string id = "run" + std::to_string(n);
      HistoryLogStart(id, "Quorvel", "Sim", "c", "/out");
      EXPECT_EQ(HistoryLogFinish(id), 1);
    });
  for (std::thread& kernel : kernels) kernel.join();
  EXPECT_EQ(Lines().size(), 9u);
  for (const std::string& line : Lines()) EXPECT_EQ(line.find("started"), std::string::npos) << line;
}

TEST_F(RunHistory, RunsThatStartTogetherHaveIdentifiersOfTheirOwn) {
  CreateFolder(folder / "sys.basedata");
  const std::string first = MakeRunID();
  EXPECT_NE(MakeRunID(), first);
}

TEST_F(RunHistory, Texts) {
  EXPECT_THAT(MakeRunID(), MatchesRegex("[^:/]+_[0-9.]+_[0-9][0-9]\\.[0-9][0-9]\\.[0-9][0-9]"));
  EXPECT_EQ(GetVersionText(), "4.4.6");
  EXPECT_THAT(ProductBanner, StartsWith("QUORVEL® V4.4.6 Summer21"));
}

}  // namespace
}  // namespace quorvel
