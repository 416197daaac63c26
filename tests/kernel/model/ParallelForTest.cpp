#include <gmock/gmock.h>

#include <vector>

#include "kernel/model/CpuSettings.h"
#include "kernel/model/ParallelFor.h"

namespace quorvel {
namespace {

class ParallelLoop : public testing::TestWithParam<int> {
 protected:
  ParallelLoop() { CPUSettings.UseMultiCore = GetParam() > 1, CPUSettings.NrCoresActive = GetParam(); }
  ~ParallelLoop() override { CPUSettings = {}; }
};

// Thousands of short loops of every length, one right behind another, with a loop inside each iteration.
TEST_P(ParallelLoop, EveryIterationRunsOnceBeforeTheLoopReturns) {
  for (int round = 0; round < 3000; ++round) {
    const int first = round % 3 - 1, last = first + round % 40 - 1;
    std::vector<int> even(50), uneven(50);
    ParallelFor(first, last, [&](int n) { ParallelFor(1, 3, [&](int) { ++even[n + 1]; }); });
    ParallelForUneven(first, last, [&](int n) { uneven[n + 1] += 3; });
    std::vector<int> expected(50);
    for (int n = first; n <= last; ++n) expected[n + 1] = 3;
    ASSERT_EQ(even, expected);
    ASSERT_EQ(uneven, expected);
  }
}

INSTANTIATE_TEST_SUITE_P(Threads, ParallelLoop, testing::Values(1, 2, 7));

}  // namespace
}  // namespace quorvel
