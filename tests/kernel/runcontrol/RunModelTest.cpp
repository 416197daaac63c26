#include <gmock/gmock.h>

#include <filesystem>

#include "common/system/Host.h"
#include "kernel/model/RunInfo.h"
#include "kernel/runcontrol/RunModel.h"
#include "kernel/setup/description/ApplyDescription.h"
#include "kernel/setup/description/VOZOFile.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/DatabaseFile.h"

namespace quorvel {
namespace {

using testing::HasSubstr;
using testing::Not;

namespace fs = std::filesystem;

// A check run sets the example up, writes what it would simulate and leaves no trace in the history.
TEST(RunModel, CheckRun) {
  const TemporaryFolder root;
  const std::string program = ProgramFile();
  SetProgramFile(root / "win64/Quorvel4");
  fs::create_directories(root / "sys.basedata");
  fs::copy(ShippedDatabase(), root / "sys.basedata/database.qdb");
  testing::internal::CaptureStdout();

  tVOZOFile description;
  const fs::path data = fs::path(ShippedDatabase()).parent_path().parent_path();
  ASSERT_TRUE(description.LoadFromFile(data / "Workspace/Example/Courtyard.vozo", false));
  description.fOutDir = root / "results";
  ASSERT_TRUE(SetDatabaseFiles());
  ASSERT_TRUE(ApplyVOZOFile(description));
  CheckRun = true;
  EXPECT_EQ(RunModel(), RunEnd::Complete);
  CheckRun = false;

  EXPECT_THAT(testing::internal::GetCapturedStdout(), Not(HasSubstr("Registering simulation")));
  EXPECT_FALSE(fs::exists(root / "sys.basedata/his.story"));
  int dumps = 0;
  for (const auto& file : fs::recursive_directory_iterator(root / "results"))
    dumps += file.path().string().find("##CHECK##") != std::string::npos;
  EXPECT_GT(dumps, 0);
  SetProgramFile(program);
}

}  // namespace
}  // namespace quorvel
