#include <gmock/gmock.h>

#include <QTest>

#include "kernel/window/python/PythonDialogs.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/Environment.h"

namespace quorvel {
namespace {

TEST(Python, OffersEachWorkingDistributionOfTheSearchPathOnce) {
  const TemporaryFolder folder;
  WriteScript(folder, "a/python3", "echo 3 11 2 0 1");
  WriteScript(folder, "broken/python3", "exit 1");
  WriteScript(folder, "b/python3", "echo 3 9 0 1 0");
  const ScopedVariable path("PATH", folder / "a:" + folder / "broken:" + folder / "b:" + folder / "a/");
  const auto found = FindPythonDistributions();
  ASSERT_EQ(found.size(), 2u);
  EXPECT_EQ(found[0].Version, "3.11.2");
  EXPECT_TRUE(found[0].IsVirtualEnvironment);

  const auto choose = [&] {
    auto& list = Control<QComboBox>("Distributions");
    EXPECT_EQ(list.currentIndex(), 0);
    list.setCurrentIndex(1);
    EXPECT_EQ(list.currentText().toStdString(), "Version 3.9 (Anaconda)  at " + folder / "b/");
  };
  InNextDialog(choose, QDialogButtonBox::Ok);
  EXPECT_EQ(TDlgSelectPython::SelectDistribution(found), 1);
}

TEST(Python, PipGetsTheTypedWordsAndNoShellDoes) {
  const TemporaryFolder folder;
  const ScopedVariable home("HOME", folder.Path());
  WriteScript(folder, "python3", "printf '[%s]' \"$@\"; echo");
  const auto run = [] {
    Type(Control<QLineEdit>("Command"), "install \"a b\" c>=1;");
    QTest::keyClick(&Control<QLineEdit>("Command"), Qt::Key_Return);
    const std::string rule = std::string(62, '-') + "\n";
    EXPECT_THAT(Control<QPlainTextEdit>("Output").toPlainText().toStdString(),
                testing::EndsWith("> (pip) install \"a b\" c>=1;\n\n[-m][pip][install][a b][c>=1;]\n\n" + rule +
                                  "Ready.\n" + rule));
  };
  InNextDialog(run, QDialogButtonBox::Cancel);
  TdlgRunPip::Execute_PIPShell({"3.11", "3.11.2", folder / ""});
}

}  // namespace
}  // namespace quorvel
