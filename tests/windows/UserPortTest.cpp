#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

TEST(UserPort, SettingsThatMayNotBeWrittenAreNoNews) {
  for (const auto& [error, told] : {std::pair(EACCES, false), {EROFS, false}, {EPERM, false}, {ENOSPC, true}}) {
    const ScriptedUser user;
    KeepSettings([&] { throw std::system_error(error, std::generic_category(), "lastrun.infx"); });
    EXPECT_EQ(!user.Seen.empty(), told) << error;
  }
}

}  // namespace
}  // namespace quorvel
