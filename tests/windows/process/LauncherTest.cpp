#include <gmock/gmock.h>

#include <QTest>

#include "tests/common/TemporaryFolder.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/Environment.h"
#include "windows/process/Launcher.h"
#include "windows/process/TerminalWindow.h"

namespace quorvel {
namespace {

TEST(Launcher, PassesArgumentsUntouchedAndStartsInTheProgramsFolder) {
  const TemporaryFolder folder;
  const std::string program = WriteScript(folder, "with blank", "printf '%s|' \"$@\" >seen; exit 3");
  const ProcessResult result = LaunchProcess(program, {"a b", "$(touch x);", ""}, "", Launch::Wait);
  EXPECT_TRUE(result.started);
  EXPECT_EQ(result.exitCode, 3);
  EXPECT_EQ(folder.Read("seen"), "a b|$(touch x);||");
}

TEST(Launcher, TellsWhyAProgramDidNotStart) {
  const TemporaryFolder folder;
  const ScopedVariable noTerminal("PATH", folder.Path());
  const std::string program = WriteScript(folder, "program", "");
  for (const ProcessResult& result :
       {LaunchProcess(folder / "missing"), LaunchProcess(folder.Write("text", ""), {}, "", Launch::Wait),
        LaunchProcess(program, {}, folder / "missing"), LaunchProcess(program, {}, "", Launch::Console)}) {
    EXPECT_FALSE(result.started);
    EXPECT_THAT(result.failure, testing::HasSubstr("could not be started"));
  }
}

TEST(Launcher, ConsoleProgramsGoThroughTheDesktopsTerminal) {
  const TemporaryFolder folder;
  const ScopedVariable path("PATH", folder.Path());
  WriteScript(folder, "x-terminal-emulator", "echo \"$@\" >seen");
  const std::string program = WriteScript(folder, "program", "");
  EXPECT_TRUE(LaunchProcess(program, {"a"}, "", Launch::Console).Succeeded());
  EXPECT_TRUE(QTest::qWaitFor([&] { return folder.Read("seen") == "-e " + program + " a\n"; }, 30000));
}

TEST(Launcher, WaitingCallerCanAbort) {
  const ProcessResult result = LaunchProcess("sleep", {"600"}, "", Launch::Wait, [](bool& abort) { abort = true; });
  EXPECT_TRUE(result.started);
  EXPECT_EQ(result.exitCode, -1);
}

TEST(Launcher, DeletesOnlyMatchingFiles) {
  const TemporaryFolder folder;
  std::filesystem::create_directories(folder / "a[1]/folder.bmp");
  for (const char* name : {"a[1]/1.bmp", "a[1]/2.BMP", "a[1]/3.bmpx"}) folder.Write(name, "");
  EXPECT_TRUE(DeleteFilesSilently(folder / "a[1]/*.bmp"));
  EXPECT_FALSE(DeleteFilesSilently(folder / "a[1]/*.bmp"));
  EXPECT_EQ(QDir((folder / "a[1]").c_str()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
            QStringList({"3.bmpx", "folder.bmp"}));
}

TEST(Terminal, ShowsOutputAndStaysOpenAfterAFailure) {
  const struct {
    std::vector<std::string> arguments;
    const char* program;
    const char* lines;
    bool staysOpen;
  } cases[] = {{{}, "true", "true\n", false},
               {{"-c", "printf a; printf µ >&2"}, "sh", "sh -c \"printf a; printf µ >&2\"\naµ\n", false},
               {{}, "false", "false\n\"false\" ended with exit code 1.\n", true},
               {{}, "/missing", "/missing\n\"/missing\" could not be started: There is no such program.\n", true}};
  TfrmTerminal terminal;
  for (const auto& run : cases) {
    EXPECT_EQ(terminal.ExecTerminal(run.program, run.arguments, "", true).Succeeded(), !run.staysOpen);
    EXPECT_EQ(Control<QPlainTextEdit>(terminal, "Memo").toPlainText().toStdString(),
              "Running terminal...\n" + std::string(run.lines) + "Finished.\n" + std::string(34, '*') + "\n");
    EXPECT_EQ(Control<QPushButton>(terminal, "btclose").isVisible(), run.staysOpen);
  }
}

}  // namespace
}  // namespace quorvel
