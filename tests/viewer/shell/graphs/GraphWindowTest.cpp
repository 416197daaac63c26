#include "tests/viewer/shell/graphs/GraphFixture.h"
#include "tests/windows/support/Controls.h"
#include "viewer/shell/graphs/GraphWindow.h"

namespace quorvel {
namespace {

TEST_F(Graphs, WindowLeadsFromAFileToAChartAndIntoTheLibrary) {
  ScriptedUser user({series, "warmth", home.Write("short.txt", "#a b\n1 2\n")});
  TfrmVistrelview window;
  window.Show();
  EXPECT_EQ(Control<QComboBox>(window, "cb_scriptcategories").currentText(), "<No scripts found>");

  Click(window, "btopenfile1");
  EXPECT_EQ(Control<QLabel>(window, "filetype").text(), "File Type: Receptor Time Series");
  EXPECT_EQ(Control<QLabel>(window, "independentAxis1").text(), "X1 axis");
  auto& variables = Control<QListWidget>(window, "clb_varlist");
  variables.setCurrentRow(4);
  variables.item(4)->setCheckState(Qt::Checked);
  Control<QSpinBox>(window, "skipCount").setValue(1);
  Click(window, "bt_findinterval");
  Click(window, "bt_renameSeries");
  variables.setCurrentRow(5);
  EXPECT_EQ(Control<QSpinBox>(window, "pointInterval").value(), 0);
  EXPECT_EQ(Control<QTableView>(window, "datasheet").model()->index(0, 4).data(), "---");

  Click(window, "PreviewPlot");
  EXPECT_FALSE(Control<QLabel>(window, "picture").pixmap().isNull());
  Click(window, "AddCMDOnly");
  const QString script = "plot $DATAFILE every 2::1 using 1:5 title \"warmth\"\n";
  auto& myScript = Control<QPlainTextEdit>(window, "myScript");
  EXPECT_EQ(myScript.toPlainText(), script);

  Click(window, "bt_savescript");
  Control<QListWidget>(window, "lb_scriptnames").setCurrentRow(0);
  EXPECT_EQ(Control<QLabel>(window, "scriptDescription").text(), "<Description of script>");
  Click(window, "bt_addLib2Myscript");
  EXPECT_EQ(myScript.toPlainText(), script + script);

  Click(window, "btopenfile1");
  EXPECT_EQ(variables.count(), 2);
  EXPECT_EQ(Control<QComboBox>(window, "independentVariable1").currentText(), "a");
  EXPECT_TRUE(Control<QCheckBox>(window, "dateTimeAxis").isChecked());
}

TEST_F(Graphs, EscapeEndsAScriptThatNeverWould) {
  ScriptedUser user;
  TfrmVistrelview window;
  Control<QPlainTextEdit>(window, "myScript").setPlainText("plot x\nwhile (1) { print 1 }");
  QTimer keys;
  QObject::connect(&keys, &QTimer::timeout, [&] {
    QApplication::postEvent(&window, new QKeyEvent(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier));
  });
  keys.start(10);
  Click(window, "btPlotMyScript");
  EXPECT_THAT(user.Seen, testing::ElementsAre(testing::EndsWith("?!\n\nIt was stopped with Esc.")));
  EXPECT_TRUE(Control<QLabel>(window, "picture").pixmap().isNull());
  EXPECT_EQ(user.Status, "");
}

}  // namespace
}  // namespace quorvel
