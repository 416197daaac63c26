#include <gmock/gmock.h>

#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/setup/ModelState.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

// The address sanitizer would end the program where more memory is asked for than there is.
extern "C" const char* __asan_default_options() { return "allocator_may_return_null=1"; }

namespace quorvel {
namespace {

// The area is loaded twice in a run; what was written in between stays.
TEST(ModelState, SecondSizingKeepsContents) {
  EmptyWorld(6, 5, 4, 2.0);
  PotTemp(3, 2, 1) = 301;
  PollutantBoundaryProfile[2][4] = 17;
  NXAlloc += 10, NZAlloc += 3, NZ1DAlloc += 3;
  ASSERT_TRUE(AllocateModelArrays());
  EXPECT_EQ(PotTemp(3, 2, 1), 301);
  EXPECT_EQ(PotTemp(NXAlloc, 2, 1), 0);
  EXPECT_EQ(PollutantBoundaryProfile[2][4], 17);
}

TEST(ModelState, StartValues) {
  EmptyWorld(6, 5, 4, 2.0);
  PotTemp.Fill(0), SpecHumField.Fill(0), UFace.Fill(3), FaceOpenX.Fill(0);
  ResetModelArrays();
  EXPECT_EQ(PotTemp(3, 2, 1), 293);
  EXPECT_EQ(SpecHumField(3, 2, 1), 10);
  EXPECT_EQ(UFace(3, 2, 1), 0);
  EXPECT_EQ(FaceOpenX(3, 2, 1), 1);
}

TEST(ModelState, TooLargeAreaIsRefusedWithItsSize) {
  EmptyWorld(6, 5, 4, 2.0);
  const int nx = NXAlloc, ny = NYAlloc, nz = NZAlloc;
  NXAlloc = 1, NYAlloc = NZAlloc = 40000;
  EXPECT_THAT(LogOf([] { EXPECT_FALSE(AllocateModelArrays()); }),
              testing::ContainsRegex("!! The area of .* GB of memory"));
  NXAlloc = nx, NYAlloc = ny, NZAlloc = nz;
  EXPECT_TRUE(AllocateModelArrays());
}

}  // namespace
}  // namespace quorvel
