#include <Qsci/qsciscintilla.h>
#include <gmock/gmock.h>

#include "tests/viewer/base/RecordingMainWindow.h"
#include "tests/viewer/document/support/FreshMap.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/shell/scripts/MapScriptWindow.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

// The script window over an empty map of 12 x 2 cells.
class MapScripts : public testing::Test, protected WorksWindow {
 protected:
  MapScripts() { NewMap(12, 2); }
  ~MapScripts() override { GlobalMap.reset(); }

  static void NewMap(int columns, int rows) {
    FreshMap(columns, rows, 2);
    GlobalMap->Maplayout.Maintitle.caption = "Yard";
    GlobalMap->Datalayer.Legend.nameDataUnit = "K";
    MapChanged = false;
  }

  const QObject& Window() const override { return window; }

  // What the statements write.
  std::string Run(const std::string& statements) {
    Click("btClear");
    Control<QsciScintilla>(window, "editor").setText(("var i, j: integer; begin " + statements + " end;").c_str());
    Click("btRun");
    return Control<QPlainTextEdit>(window, "output").toPlainText().toStdString();
  }

  ScriptedUser user;
  RecordingMainWindow mainWindow;
  TfrmQuicklookup help;
  TfrmMapScript window{help};
};

TEST_F(MapScripts, ReadAndChangeEveryLayerAndTheMask) {
  TVistrelMap& map = *GlobalMap;
  const std::pair<std::string, Field2<float>*> layers[] = {
      {"Data2D", &map.Datalayer.Data},     {"Special2D", &map.Speciallayer.Data}, {"VectorX", &map.Vectorlayer.Data},
      {"VectorY", &map.Vectorlayer.Data2}, {"Contour2D", &map.Contourlayer.Data}, {"Symbol2D", &map.Symbollayer.Data},
      {"TEMP2D", &map.Templayer}};
  map.Templayer.Resize(12, 2);  // has a size of its own
  for (const auto& [name, cells] : layers) {
    MapChanged = false;
    (*cells)(0, 1) = 1.25f;
    Run("MapData('" + name + "', map_xgrids - 1, map_ygrids() - 1) := 2 * mapdata('" + name + "', 0, 1)");
    EXPECT_EQ((*cells)(11, 1), 2.5f) << name;
    EXPECT_TRUE(MapChanged);
    (*cells)(0, 1) = 0;
  }
  EXPECT_EQ(Run("writeln(0); ClrScr; SetMask(3, 1); SetMask(4, 1); UnsetMask(4, 1); Redraw;"
                "writeln(hasmask(3, 1), hasmask(4, 1)); ClearMask; writeln(hasmask(3, 1))"),
            "TrueFalse\nFalse");
  EXPECT_EQ(mainWindow.Count("Redrawmap"), 1);
  EXPECT_THAT(user.Seen, testing::IsEmpty());
}

TEST_F(MapScripts, WhatDoesNotExistDoesNoHarm) {
  const std::string outside = "set value by mapData call: grid coordinate out of map bounds\n";
  EXPECT_EQ(Run("mapdata('data2d', 12, 0) := 1; writeln('<', mapdata('data2d', 0, -1), mapdata('other', 0, 0), '>');"
                "mapdata('other', 0, 0) := 1; setmask($100000000, 0); hasmask(0, 2); Frobnicate(1); writeln('on')"),
            outside + outside + "<>\nhasmask call: coordinate out of map bounds\n?? Unknown command: Frobnicate\non");
  EXPECT_FALSE(MapChanged);

  EXPECT_EQ(Run("writeln(1E20, ' ', -1.5e-7);\nsetmask(1)"), "1E20 -1.5E-7");
  EXPECT_THAT(user.Seen, ElementsAre("Script stopped in line 2: setmask takes 2 arguments, not 1"));
  EXPECT_EQ(mainWindow.Mode, wmIdle);
}

TEST_F(MapScripts, Reports) {
  Run("mapdata('data2d', 1, 0) := 4; mapdata('data2d', 9, 0) := -1; mapdata('data2d', 2, 1) := -999;"
      "mapdata('data2d', 3, 1) := 100; mapdata('special2d', 3, 1) := 2; mapdata('vectory', 9, 0) := 0.5;"
      "mapdata('data2d', 4, 1) := 8");
  EXPECT_EQ(Run("AnalyseMap"), R"(---- Map Analyse ----
Map: Yard
Map size:12 x 2
Datalayer: _____________________________
Min value            : -1K
Max value            : 8K
Statistics (without cells where SPECIALLAYER=1 or 2)
Average value (all)   : 0.5 K
Average value (non-zero Data cells)   : 3.66666666666667 K
Nr of cells total    : 22
Cells where DATA>0   : 2
Cells where DATA=0   : 19
Cells where DATA<0   : 1
----------------------------------------
Cells excluded above : 2
END_____________________________________
data summed up        : 111)");
  EXPECT_THAT(Run("AnalyseMask(False)"), HasSubstr("Average value        : no mask found\nNr of cells total    : 0"));
  EXPECT_THAT(Run("ListSpecials"), EndsWith("-\n    << No Mask on speciallayer found in this map ! >> "));

  EXPECT_THAT(Run("SetMask(1, 0); SetMask(9, 0); AnalyseMask(False)"),
              HasSubstr("Average value (Only Mask, Specials 1 and 2 excluded)   : 1.5 K"));
  EXPECT_THAT(Run("AnalyseMask(True)"), HasSubstr("(Mask Area Excluded, Specials 1 and 2 excluded)   : 0.4 K"));
  EXPECT_EQ(Run("writeln('gone'); ListSpecials"),
            "Grid \tData \tVecU \tVecV \tIsolayer\n" + std::string(43, '-') +
                "\n\t10,1\t-1.00\t0.00\t0.50\t0.00\n\t2,1\t4.00\t0.00\t0.00\t0.00");
}

TEST_F(MapScripts, ReportsOfHiddenLayersAreRefused) {
  GlobalMap->is3DMode = true;
  for (const char* report : {"AnalyseMap", "AnalyseMask(False)", "ListSpecials"}) {
    EXPECT_EQ(Run(report), "") << report;
    EXPECT_THAT(user.Seen.back(), HasSubstr("the map is a scene"));
  }
}

TEST_F(MapScripts, TheAverageOfALargeMapIsThatOfItsCells) {
  NewMap(600, 600);
  GlobalMap->Datalayer.Data.Fill(293.15f);
  EXPECT_THAT(Run("AnalyseMap"), HasSubstr("Average value (all)   : 293.14999"));
}

TEST_F(MapScripts, AskForValues) {
  for (const auto& [typed, value] : {std::pair{"1e3", "1000"}, {"abc", "2.5"}, {"7x", "2.5"}}) {
    const auto answer = [text = typed] {
      EXPECT_EQ(Control<QLineEdit>("value").text(), "2.5000");
      Type(Control<QLineEdit>("value"), text);
    };
    InNextDialog(answer, QDialogButtonBox::Ok);
    EXPECT_EQ(Run("writeln(QueryValue('Factor', 'Enter factor', 2.5))"), value);
  }
}

TEST_F(MapScripts, ClosingThePromptGoesOnAndEscapeInItStopsTheScript) {
  QTimer::singleShot(0, [] {
    QTimer::singleShot(0, [] {
      QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
      QApplication::sendEvent(&Control<QLineEdit>("value"), &escape);
    });
    QApplication::activeModalWidget()->close();
  });
  EXPECT_EQ(Run("writeln(QueryValue('', '', 1)); writeln(QueryValue('', '', 2)); writeln(3)"), "1");
  EXPECT_THAT(user.Seen, ElementsAre(EndsWith("Esc was pressed")));
}

TEST_F(MapScripts, EscapeStopsAScriptAndNothingElseGetsThrough) {
  window.Show();
  QApplication::postEvent(&window, new QCloseEvent);
  QApplication::postEvent(&window, new QKeyEvent(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier));
  EXPECT_EQ(Run("writeln('before'); while true do i := 1"), "before");
  EXPECT_THAT(user.Seen, ElementsAre(EndsWith("Esc was pressed")));
  EXPECT_TRUE(window.isVisible());
}

TEST_F(MapScripts, AScriptThatWritesOnAndOnIsStopped) {
  Run("while true do writeln('" + std::string(60000, 'x') + "')");
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("line 1: the output is full")));
  EXPECT_EQ(Run("writeln('again')"), "again");
}

TEST_F(MapScripts, TheFirstScriptRunsWithASnippet) {
  Click("btInsertCode");
  Click("btRun");
  Click("bt_copyall");
  EXPECT_THAT(QApplication::clipboard()->text().toStdString(), testing::StartsWith("---- Map Analyse ----"));
  Control<QTabWidget>(help, "pages").setCurrentIndex(0);
  Click("btHelp");
  EXPECT_TRUE(Control<QPlainTextEdit>(help, "scriptCommands").isVisible());
}

}  // namespace
}  // namespace quorvel
