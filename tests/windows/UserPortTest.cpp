#include "tests/common/TemporaryFolder.h"
#include "tests/windows/support/ScriptedUser.h"
#include "windows/SavePrompt.h"

namespace quorvel {
namespace {

TEST(UserPort, SettingsThatMayNotBeWrittenAreNoNews) {
  for (const auto& [error, told] : {std::pair(EACCES, false), {EROFS, false}, {EPERM, false}, {ENOSPC, true}}) {
    const ScriptedUser user;
    KeepSettings([&] { throw std::system_error(error, std::generic_category(), "lastrun.infx"); });
    EXPECT_EQ(!user.Seen.empty(), told) << error;
  }
}

TEST(UserPort, WhereToSaveIsSettledBeforeAFileIsReplaced) {
  const TemporaryFolder folder;
  folder.Write("office.qdb", "");
  folder.Write("Backup 27.12.qdb", "");
  const struct {
    const char *typed, *file;
    bool asked;
  } cases[] = {{"mine.qdb", "mine.qdb", false},
               {"office.qdb", "office.qdb", false},  // as the file dialog has done
               {"Office.qdb", "office.qdb", true},
               {"OFFICE", "office.qdb", true},
               {"Backup 27.12", "Backup 27.12.qdb", true},
               {"Backup 27.12.2026", "Backup 27.12.2026.qdb", false},
               {"other.QDB", "other.QDB", false}};
  for (const auto& [typed, file, asked] : cases) {
    for (const bool agrees : {true, false}) {
      std::vector<std::string> answers{folder / typed};
      if (asked) answers.push_back(agrees ? "Yes" : "No");
      const ScriptedUser user(answers);
      const auto chosen = ChooseFileToSave({.purpose = FilePrompt::Save, .title = "Save", .extension = "qdb"});
      EXPECT_EQ(chosen, agrees || !asked ? std::optional(folder / file) : std::nullopt) << typed;
      EXPECT_EQ(user.Seen.back(), asked ? "File " + folder / file + " exists. Overwrite ?" : "Save");
    }
  }
}

}  // namespace
}  // namespace quorvel
