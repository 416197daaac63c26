#include <filesystem>

#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "tests/common/FullDisk.h"
#include "tests/viewer/shell/graphs/GraphFixture.h"
#include "tests/windows/support/ProjectFolders.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

TEST_F(Graphs, ColumnsOfTheTableAreThoseOfTheFile) {
  const GraphTable receptor = Read1DDataFile(series);
  EXPECT_EQ(receptor.title, " Receptor: Yard");
  EXPECT_THAT(receptor.names, ElementsAre("Date", "Time", "min", "z(m)", "T(°C)", "q_r"));
  EXPECT_THAT(receptor.rows.at(9), ElementsAre("01.07.2025", " 11.50.00", " 50", " 3", " 28", " 9"));

  const GraphTable other = ReadInflowProfileFile(home.Write("a.txt", "#a b\n%no\n %yes\n\n1234567890123456789012345"));
  EXPECT_THAT(other.rows, ElementsAre(ElementsAre("%yes"), IsEmpty(), ElementsAre("12345678901234567890")));

  // Units behind a blank, as in the files of a cooling device; only there they are no columns of their own.
  const std::string names = "# date rH (%) Heat.sum [J] D *10e6\n";
  EXPECT_THAT(ReadInflowProfileFile(home.Write("b.DAT", names + "1 2 3 4")).names,
              ElementsAre("date", "rH(%)", "Heat.sum[J]", "D*10e6"));
  EXPECT_THAT(ReadInflowProfileFile(home.Write("c.txt", "#[a] [b]\n1 2")).names, ElementsAre("[a]", "[b]"));
  EXPECT_THROW(Read1DDataFile(home / "missing"), std::runtime_error);
}

TEST_F(Graphs, SaysWhenTheSheetDoesNotHoldTheFile) {
  for (const auto& [piece, count] : {std::pair{" x", 51}, {"\n1", 50001}}) {
    std::string text = "#";
    for (int n = 0; n < count; ++n) text += piece;
    GraphTool tool;
    ScriptedUser user({home.Write("large.txt", text)});
    tool.OpenDataFile(0);
    EXPECT_EQ(tool.graph.table.names.size() + tool.graph.table.rows.size(), count - 1u);
    EXPECT_THAT(user.Seen.back(), HasSubstr("is not shown"));
  }
}

TEST_F(Graphs, SheetAndExtractFollowSkipAndInterval) {
  GraphTool tool;
  Open(tool, series);
  tool.selectedVariable = 5;
  tool.SetThinning(2, 0);
  EXPECT_EQ(tool.Series().pointInterval, 1);
  tool.FindInterval();
  EXPECT_EQ(tool.Series().pointInterval, 2);
  std::string column;
  for (int row = 1; row <= 6; ++row) column += tool.SheetText(row, 5) + "|";
  EXPECT_EQ(column, "---|---| 23|  .  | 24|  .  |");

  Open(tool, home.Write("Inflow.1D", "# Z T\n1 20\n"), 1);  // which has one head line, not two
  const std::string before = home.Read("ATM Yard.1dt");
  ScriptedUser user({home / "atm yard.1DT", home / "thin.1DT"});
  tool.ExtractVariableToFile();
  EXPECT_EQ(home.Read("ATM Yard.1dt"), before);
  tool.ExtractVariableToFile();
  const GraphTable thin = Read1DDataFile(home / "thin.1DT");
  ASSERT_EQ(thin.rows.size(), 4u);
  EXPECT_EQ(thin.Cell(1, 5) + thin.Cell(4, 5), " 23 26");
}

TEST_F(Graphs, TheIntervalIsThatOfTheFileHoweverThinTheSheetIs) {
  GraphTool tool;
  Open(tool, series);
  tool.SetThinning(1, 3);
  tool.UseThinningForAll();
  tool.FindInterval();
  EXPECT_EQ(tool.Series().pointInterval, 2);
  Open(tool, home.Write("one time.1DT", "#\n# Date Time\n01.07.2025 11.10\n01.07.2025 11.10\n01.07.2025 11.10\n"));
  tool.FindInterval();
  EXPECT_EQ(tool.Series().pointInterval, 3);
}

TEST_F(Graphs, BuildsTheCommandsOfTheSettings) {
  GraphTool tool;
  ScriptedUser user;
  tool.AddToMyScript(ScriptExtent::FullSettings);
  EXPECT_THAT(user.Seen, ElementsAre("You must at least specify one independent axis !"));
  EXPECT_EQ(tool.myScript, "");

  Open(tool, series);
  Open(tool, series, 1);
  Graph& graph = tool.graph;
  graph.series[4] = {.selected = true, .skipCount = 1, .pointInterval = 2, .smoothMode = 2, .fromFile2 = true};
  graph.series[5] = {.selected = true, .secondValueAxis = true, .lineStyle = 2};
  graph.axes[Graph::X1].title = "";
  graph.axes[Graph::Y1] = {"y", "T", GraphAxis::Log2, true, false, 1, 32.5};
  graph.legendTitle = "Key";
  graph.legendFrame = true;
  graph.borders = {true, true, false, false};
  tool.AddToMyScript(ScriptExtent::FullSettings);
  EXPECT_EQ(ReplaceAll(tool.myScript, " \n", "~\n"), R"script($VER
cd $DATADIR
# Enable/disable second x/y axis, Labels ----------
unset x2tics
set y2tics
set xlabel ""~
set ylabel "T"
set x2label ""
set y2label "Y2"
unset xzeroaxis
set yzeroaxis linetype 0 ~
unset x2zeroaxis
unset y2zeroaxis
set autoscale x
set yrange [1.00:32.50]
set autoscale y2
unset logscale xx2y2
set logscale y 2
# Global linestyle -------------
set style data lines
# Settings key (legend) -------------
set key left top title "Key" box 1
# Set borders ---------------------
set border 3
# Set Date/Time Axis DD.MM.YYYY HH:SS -------
set xdata time
set mxtics 6
set xtics rotate 21600
set timefmt "%d.%m.%Y  %H.%M"~
# Start plot  -------------
plot $DATAFILE every 2::1 using 1:5 smooth csplines title "T(°C)",\
                "" using 1:6 axes x1y2 title "q\\_r" with points,\
     $DATAFILE2 every 2::1 using 1:5 smooth csplines title "T(°C)"
)script");
}

TEST(GraphMacros, AreReplacedOnceInALine) {
  const GnuplotRun run{{"/a b/one.1D", ""}, "/out/x.eps", 0, false};
  const std::pair<const char*, const char*> cases[] = {
      {"$datafile $DATAFILE", "\"one.1D\" $DATAFILE"},
      {"$DATAFILE2 $DATADIR2 $DATADIR", "\"\" \"\" \"/a b\""},
      {"$Terminal $OUTFILE.$FILEEXT", "postscript eps enhanced monochrome /out/x.eps.eps"}};
  for (const auto& [line, replaced] : cases) EXPECT_EQ(SubstituteGraphMacros(run, line), replaced);
}

// gnuplot's table mode writes the points that it would draw. The second file has the name of the first.
TEST_F(Graphs, GnuplotDrawsTheTimesAndValuesOfBothFiles) {
  CreateFolder(home / "other");
  GraphTool tool;
  Open(tool, series);
  Open(tool, home.Write("other/ATM Yard.1dt", "#\n#\n02.07.2025 09.30.00 0 1 77\n"), 1);
  tool.graph.series[4] = {.selected = true, .pointInterval = 2, .fromFile2 = true};
  tool.myScript = "set table 'points.txt'";
  tool.AddToMyScript(ScriptExtent::FullSettings);
  const ScriptedUser user;
  tool.PreviewMyScript();
  for (const char* point : {"01.07.2025  11.10\"  22", "01.07.2025  11.50\"  26", "02.07.2025  09.30\"  77"})
    EXPECT_THAT(home.Read("points.txt"), HasSubstr(point));
}

TEST_F(Graphs, TheGraphicsFileIsTheChosenOneAndNeedsAName) {
  GraphTool tool;
  tool.myScript = "plot x";
  ScriptedUser user({home / "chart.svg|5"});
  tool.ChooseGraphicsFile();
  tool.MakeGraphicsFile();
  EXPECT_THAT(home.Read("chart.svg"), StartsWith("<?xml"));

  tool.outputName.clear();
  tool.MakeGraphicsFile();
  EXPECT_EQ(user.Seen.back(), "Please enter a name for the graphics file.");
}

TEST_F(Graphs, GnuplotTakesEveryChoiceAndFormat) {
  GraphTool tool;
  ScriptedUser user;
  Open(tool, series);
  Graph& graph = tool.graph;
  graph.independentVariables[1] = 3;
  graph.legendFrame = true;
  for (int n = 0; n < 8; ++n) {
    graph.independentAxis = n % 2 ? Graph::X : Graph::Y;
    graph.dateTimeAxis = n < 2;
    graph.independentVariables[0] = graph.dateTimeAxis ? 1 : 3;
    graph.series[4] = {true, (n & 2) != 0, (n & 4) != 0, n, 0, 2, n % 6};
    graph.globalStyle = 1 + n % 6;
    graph.legendPosition = n % 7;
    graph.borders[n % 4] = false;
    for (GraphAxis& axis : graph.axes) axis = {axis.name, "µ", GraphAxis::Type(n / 3), n > 3, n != 7, 1, 64};
    tool.PreviewPlot();
    EXPECT_THAT(tool.picture, StartsWith("\x89PNG")) << tool.generatedScript;
  }
  EXPECT_THAT(user.Seen, IsEmpty());

  tool.AddToMyScript(ScriptExtent::FullSettings);
  const char* beginnings[] = {"%!PS", "%!PS", "GIF8", "\x89PNG", "%!PS", "<?xml"};
  for (int format = 0; format < 6; ++format) {
    tool.outputName = "chart" + std::to_string(format);
    tool.SetFormat(format);
    tool.MakeGraphicsFile();
    EXPECT_THAT(home.Read(tool.outputName), StartsWith(beginnings[format])) << format;
    if (format < GifFormat) {
      EXPECT_TRUE(ContainsIgnoringCase(home.Read(tool.outputName), "(\xB5)")) << "a garbled µ";
    }
  }
  EXPECT_THAT(user.Seen, ElementsAre(StartsWith("The GIF format")));
}

// As the window does with a script that the user has changed.
std::string ThroughTheEditor(const std::string& script) {
  QPlainTextEdit editor;
  editor.setPlainText(script.c_str());
  return editor.toPlainText().toStdString();
}

TEST_F(Graphs, ForeignNamesRunNothing) {
  const std::string head =
      "#z `touch${IFS}a` \";system('>b');\" \\\\`>c`\\ $DATAFILE$datadir "
      "\u2029!>i\u2029# \u2028!>j\u2028# \uFDD0!>k\uFDD0# \uFDD1!>l\uFDD1# \u0085!>m\u0085#\n";
  for (const char* name :
       {"<touch d", "`touch e`", "x\";system('>f');\"", ";system('>g');", "$DATADIR", "a\n!touch h", "a\u2029b"}) {
    GraphTool tool;
    Open(tool, home.Write(name, head + "1 2 3 4 5 6 7 8 9 10\n2 3 4 5 6 7 8 9 10 11\n"));
    tool.graph.independentVariables[0] = 1;
    for (int n = 1; n < 10; ++n) tool.graph.series[n].selected = true;
    ScriptedUser user;
    tool.PreviewPlot();
    tool.AddToMyScript(ScriptExtent::FullSettings);
    tool.myScript = ThroughTheEditor(tool.myScript);
    tool.PreviewMyScript();
    EXPECT_THAT(user.Seen, IsEmpty()) << tool.generatedScript;
  }
  for (const char* made : {"a", "b", "c", "d", "e", "f", "g", "h", "i", "j", "k", "l", "m"})
    EXPECT_FALSE(FileExists(home / made)) << made;
}

int Failures(const ScriptedUser& user) {
  return std::ranges::count_if(user.Seen, [](const std::string& text) { return text.starts_with(NoOutput); });
}

TEST_F(Graphs, AFailedRunGivesAMessageAndNoOldPicture) {
  GraphTool tool;
  ScriptedUser user({"Yes", "Yes"});
  for (const char* script : {"plot nonsense(x)", "", "plot x\nnonsense"}) {
    tool.myScript = "plot x\npause -1";
    tool.PreviewMyScript();
    EXPECT_NE(tool.picture, "");
    tool.myScript = script;
    tool.PreviewMyScript();
    EXPECT_EQ(tool.picture, "");
  }

  tool.myScript = "plot x";
  tool.MakeGraphicsFile();
  const std::string path = std::getenv("PATH");
  setenv("PATH", "/nowhere", 1);
  tool.MakeGraphicsFile();
  setenv("PATH", path.c_str(), 1);
  // The installation's own gnuplot comes first; this one does nothing, and leaves the old file.
  CreateFolder(SysDir + "/gnuplot");
  std::filesystem::create_symlink("/bin/true", SysDir + "/gnuplot/gnuplot");
  tool.MakeGraphicsFile();
  EXPECT_EQ(Failures(user), 5);
}

TEST_F(Graphs, OnlyAWholePictureReplacesTheOldFileAndTheUserIsAsked) {
  GraphTool tool;
  ScriptedUser user({"Yes", "Yes", "Yes", "Yes", "Yes", "Yes", "No", "Yes", "Yes"});
  const int svg = 5, latex = 4;
  for (const int format : {svg, PngFormat, latex}) {
    tool.outputName = home / "chart";
    tool.SetFormat(format);
    WriteFileBytes(tool.outputName, "old");
    tool.myScript = "plot x\nnonsense";
    tool.MakeGraphicsFile();
    tool.myScript = "plot x";
    {
      const FullDisk disk(2000);
      EXPECT_THROW(tool.MakeGraphicsFile(), std::runtime_error);
    }
    EXPECT_EQ(ReadFileBytes(tool.outputName), "old") << format;
  }
  tool.MakeGraphicsFile();
  EXPECT_FALSE(FileExists(home / "chart.tex"));
  tool.MakeGraphicsFile();
  EXPECT_THAT(home.Read("chart.tex"), HasSubstr("{" + home / "chart}"));
  EXPECT_THAT(tool.generatedScript, HasSubstr(home / "chart.eps"));
  tool.myScript = tool.generatedScript;  // to be changed by hand
  tool.MakeGraphicsFile();
  EXPECT_EQ(Failures(user), 3);
}

TEST_F(Graphs, LibraryKeepsScriptsByCategory) {
  CreateFolder(home / "lib");
  home.Write("lib/a.esc", "Twin\n\nfirst\nplot 1");
  home.Write("lib/b.ESC", "Twin\nWind\nsecond\nplot 2");
  home.Write("lib/c.esc", "Short");
  ScriptLibrary library(home / "lib");
  library.Collect_Scriptfiles();
  EXPECT_THAT(library.Categories(), ElementsAre("<unnamed>", "Wind"));
  EXPECT_THAT(library.Names("<unnamed>"), ElementsAre("Twin", "Short"));
  EXPECT_EQ(library.Load("Twin"), ScriptLines{"plot 2"});

  ScriptedUser user({"No"});
  EXPECT_FALSE(library.Save({.name = "a", .category = "", .description = ""}, {"lost"}));
  EXPECT_THAT(home.Read("lib/a.esc"), HasSubstr("first"));
  EXPECT_TRUE(library.Save({.name = "../new", .category = "wind", .description = "°"}, {"plot 3"}));
  EXPECT_EQ(library.Load("../new"), ScriptLines{"plot 3"});
  EXPECT_EQ(library.Categories().size(), 3u);
}

// Any chart after any other, as if it stood alone: the shipped scripts, those of the settings, and a plot command.
TEST_F(Graphs, OfSeveralChartsAPictureShowsTheLastAndPagesShowAll) {
  std::filesystem::copy(ShippedData("win64/scriptlib"), home / "win64/scriptlib");
  GraphTool tool;
  tool.library.Collect_Scriptfiles();
  Open(tool, home.Write("wide.1DT",
                        "#\n# Date Time min z T\n01.07.2025 11.10.00 10 1 (in terrain)\n"
                        "01.07.2025 11.10.00 10 2 5 6 7 8 9 10 11 12 13\n"
                        "01.07.2025 11.20.00 20 1 (in terrain)\n01.07.2025 11.20.00 20 2 6 7 8 9 10 11 12 13 14\n"
                        "01.07.2025 11.20.00 20 3 7 8 9 10 11 12 13 14 15\n"));
  tool.graph.series[4].selected = true;
  std::vector<std::function<void()>> charts{[&] { tool.AddToMyScript(ScriptExtent::FullSettings); }};
  for (const std::string& name : tool.library.Names({}))
    charts.push_back([&tool, name] { tool.TakeFromLibrary(name, false); });
  ASSERT_EQ(charts.size(), 4u);

  ScriptedUser user;
  const int pages = 1;
  for (const auto& last : charts) {
    const std::string common = "set key font ',8'\n", own = "set grid\n\n";
    tool.myScript = common + own;
    last();
    tool.PreviewMyScript();
    const std::string alone = tool.picture;
    for (const auto& first : charts) {
      tool.myScript = common;
      first();
      tool.myScript += own;
      last();
      tool.PreviewMyScript();
      EXPECT_TRUE(tool.picture == alone) << tool.generatedScript;
      tool.outputName = "pages" + std::to_string(&first - charts.data()) + std::to_string(&last - charts.data());
      tool.SetFormat(pages);
      tool.MakeGraphicsFile();
      EXPECT_THAT(home.Read(tool.outputName), HasSubstr("%%Page: 2 2"));
    }
  }
  EXPECT_THAT(user.Seen, IsEmpty());

  tool.myScript = "p = 3\nset title 'A'\nplot x\np -x\n";
  tool.SetFormat(5);
  tool.MakeGraphicsFile();
  EXPECT_THAT(home.Read(tool.outputName), testing::AllOf(HasSubstr(">-x<"), testing::Not(HasSubstr(">x<"))));

  // In one picture, too, each chart is as if it stood alone, but for what the user has set for all.
  tool.myScript = "set terminal svg\nset xlabel 'common'\nset multiplot layout 2,1\n";
  tool.AddToMyScript(ScriptExtent::FullSettings);
  tool.TakeFromLibrary("Daily course", false);
  tool.outputName = "both.svg";
  tool.MakeGraphicsFile();
  EXPECT_THAT(home.Read("both.svg"), testing::AllOf(HasSubstr(">T<"), HasSubstr(">common<"), HasSubstr(">Air temp")));

  tool.TakeFromLibrary("Daily course", true);
  tool.outputName = "daily";
  tool.SetFormat(LatexFormat);
  tool.MakeGraphicsFile();
  EXPECT_THAT(home.Read("daily.tex"), HasSubstr("Relative humidity (\\%)"));
}

}  // namespace
}  // namespace quorvel
