// Starting, saving, exporting, printing and closing.

#include <QPdfWriter>
#include <chrono>
#include <filesystem>

#include "common/system/Paths.h"
#include "tests/common/FullDisk.h"
#include "tests/viewer/shell/ViewerFixture.h"
#include "viewer/document/files/MapFiles.h"
#include "viewer/document/files/MapIndex.h"
#include "viewer/results/navigator/DataNavigator.h"
#include "viewer/shell/dialogs/MapPrinting.h"
#include "viewer/shell/mapcontrol/MapTree.h"

namespace quorvel {
namespace {

TEST(ViewerStart, NeedsItsSystemFolder) {
  const TemporaryFolder empty;
  EXPECT_THROW(StartViewer(empty.Path()), std::runtime_error);
  EXPECT_FALSE(GlobalMap);
}

TEST_F(Viewer, StartsWithANewMapAndZoomsItsPicture) {
  EXPECT_EQ(Caption(), ViewerTitle + " [NewMap.vsm]");
  EXPECT_TRUE(Text("statusText").starts_with("Welcome to VISTREL"));
  EXPECT_EQ(MapBitmap.size(), QSize(1160, 840));
  Get<QSlider>("tb_zoom").setValue(4);
  EXPECT_EQ(Get<QWidget>("screenimage").size(), QSize(725, 525));
  EXPECT_EQ(SaveQuery(), Unchanged);
}

TEST_F(Viewer, ClosingNeverLosesAChangedMapUnasked) {
  const struct {
    std::vector<std::string> answers;
    bool closes;
  } cases[] = {
      {{"Cancel"}, false}, {{"Yes", "Cancel"}, false}, {{"Yes", home / "no folder/plan"}, false}, {{"No"}, true}};
  Run("bt_DelDatalayer");
  for (const auto& [answers, closes] : cases) {
    const ScriptedUser user(answers);
    EXPECT_EQ(window->close(), closes);
    EXPECT_TRUE(MapChanged);
    EXPECT_EQ(MapFileName, NewMapFileName);
    EXPECT_EQ(FileExists(SysDir + "/lastrun.infx"), closes);
  }
}

TEST_F(Viewer, NewAndOpenAskFirstAndANewMapHasNoFile) {
  MapFileName = home / "plan.VSMX";
  Run("bt_DelDatalayer");
  const ScriptedUser user({"Cancel", "Cancel", "Yes", "Cancel"});
  Run("openmap");  // neither opens its dialog
  Run("NeueKarte1");
  QTimer::singleShot(0, [] { Control<QAction>("btNew2DMap").trigger(); });
  Run("NeueKarte1");
  const std::string saved = home.Read("plan.VSMX");
  EXPECT_FALSE(saved.empty() || MapChanged);
  EXPECT_EQ(Caption(), ViewerTitle + " [NewMap.vsm]");

  Run("savemap");
  EXPECT_EQ(user.Seen.back(), "Save VISTREL Map as...");
  EXPECT_TRUE(home.Read("plan.VSMX") == saved);
}

TEST_F(Viewer, ASettingThatWasOnlyTypedIsAChangeToo) {
  Type(Get<QLineEdit>("e_maintitle"), "Typed");
  SysDir = home / "gone";  // nor do the settings hold up the closing
  const ScriptedUser user({"Yes", home / "plan"});
  EXPECT_TRUE(window->close());
  EXPECT_NE(home.Read("plan.vsmx").find("Typed"), std::string::npos);
}

TEST_F(Viewer, SaveAsAsksAboutTheNameThatItWrites) {
  home.Write("plan.vsmx", "precious");
  const ScriptedUser user({home / "plan", "No", home / "plan.txt", "Yes", home / "other.VSMX"});
  Run("savemap");
  EXPECT_EQ(home.Read("plan.vsmx"), "precious");
  Run("savemap");
  EXPECT_EQ(Caption(), home / "plan.vsmx" + " -" + ViewerTitle);

  GlobalMap->Datalayer.Data(3, 4) = 7;
  Run("savemap");  // to the same file, without a question
  Run("savemapas");
  EXPECT_EQ(MapFileName, home / "other.VSMX");

  Run("bt_DelDatalayer");
  window->OpenCommandLineMap(home.Write("notes.txt", ""));
  EXPECT_TRUE(MapChanged);
  window->OpenCommandLineMap(home / "plan.vsmx");
  EXPECT_EQ(GlobalMap->Datalayer.Data(3, 4), 7);
  EXPECT_EQ(Caption(), ViewerTitle + " [" + home / "plan.vsmx" + "]");
  EXPECT_FALSE(MapChanged || QApplication::overrideCursor());
}

TEST_F(Viewer, AMapHasTheFigureNumberOfTheFileThatItIs) {
  const std::string other = home / "other";
  CreateFolder(other);
  SetFigureNumberInIndex(home.Path(), "plan.VSMX", "7");
  SetFigureNumberInIndex(other, "plan.VSMX", "2a");
  const ScriptedUser user({home / "plan.VSMX", home / "new.VSMX", other + "/plan.VSMX"});
  for (const char* number : {"7", "1", "2a"}) {
    Run("savemapas");
    EXPECT_EQ(GlobalMap->Maplayout.figureNumber, number) << MapFileName;
  }
  window->OpenCommandLineMap(home / "plan.VSMX");
  EXPECT_EQ(GlobalMap->Maplayout.figureNumber, "7");
}

TEST_F(Viewer, AnOldMapIsSavedAsANewOneButNeverOverAnotherUnasked) {
  MapFileName = home.Write("plan.VSM", "old");
  home.Write("plan.vsmx", "precious");
  const ScriptedUser user({"No", "Yes"});
  Run("savemap");
  EXPECT_EQ(home.Read("plan.vsmx"), "precious");
  EXPECT_EQ(MapFileName, home / "plan.VSM");
  Run("savemap");
  EXPECT_EQ(Caption(), home / "plan.vsmx" + " -" + ViewerTitle);
  Run("savemap");  // now without a question
  EXPECT_EQ(home.Read("plan.VSM"), "old");
}

TEST_F(Viewer, A3DMapTakesThePlaceOfForeignScenesOnlyAfterAQuestion) {
  GlobalMap->SetDefault3Dmap(3, 3, 2, 1, 1, 1);
  home.Write("plan.anix", "of an old map");
  const ScriptedUser user({home / "plan.VSMX", "No", home / "plan.VSMX", "Yes", home / "plan.VSMX"});
  Run("savemapas");
  EXPECT_FALSE(FileExists(home / "plan.VSMX"));
  EXPECT_EQ(MapFileName, NewMapFileName);
  Run("savemapas");
  EXPECT_EQ(MapFileName, home / "plan.VSMX");
  Run("savemapas");  // the file dialog has asked
}

TEST_F(Viewer, ExportProposesTheMapsNameAndAddsTheExtensionOfTheFilter) {
  MapFileName = home / "maps.v2/site.old.vsmx";
  home.Write("site.EMF", "precious");
  const ScriptedUser user({home / "site|1", home / "site|2", "No", home / "site.wmf|0", home / "typed.bmp|0"});
  for (int n = 0; n < 4; ++n) Run("Karteexportieren1");
  EXPECT_EQ(user.LastPrompt.start, home / "maps.v2/site");
  EXPECT_EQ(QImage((home / "site.BMP").c_str()).size(), QSize(1160, 840));
  EXPECT_GT(home.Read("typed.bmp.WMF").size(), 1000u);
  EXPECT_EQ(home.Read("site.EMF"), "precious");
  EXPECT_GT(home.Read("site.wmf").size(), 1000u);
}

TEST_F(Viewer, TheFootnoteIsReplacedForThePrintOnly) {
  const std::string before = GlobalMap->Maplayout.bodytext2.caption;
  for (const PrintMode mode : {PrintMode::Vector, PrintMode::Bitmap}) {
    const auto printed = [&](const char* name, bool replace) {
      QPdfWriter printer((home / name).c_str());
      PrintClick(printer, mode, {.replaceFootnote = replace, .footnote = "Quite another footnote: xyz 0123456789"});
      return home.Read(name).size();
    };
    EXPECT_GT(printed("replaced.pdf", true), printed("plain.pdf", false) + 100);
    EXPECT_THROW(printed("no folder/map.pdf", true), std::runtime_error);
    EXPECT_EQ(GlobalMap->Maplayout.bodytext2.caption, before);
  }
}

TEST_F(Viewer, APrintThatFailsLeavesTheOldPDFFile) {
  QPrinter printer;
  printer.setOutputFileName(home.Write("plan.pdf", "old").c_str());
  {
    const FullDisk disk(2000);
    EXPECT_THROW(PrintToPDF(printer, PrintMode::Vector, {}), std::runtime_error);
  }
  EXPECT_EQ(home.Read("plan.pdf"), "old");
  PrintToPDF(printer, PrintMode::Vector, {});
  EXPECT_TRUE(home.Read("plan.pdf").starts_with("%PDF"));
}

TEST_F(Viewer, ADeletedLayerKeepsOnlyATitleOfTheUsers) {
  TQDXFile& header = Navigator().sets[SetA].file.associatedQDXFile;
  header.nameVars = {"Humidity "};
  header.numberVars = 1;
  TSymbollayerLegend& legend = GlobalMap->Symbollayer.legend;
  legend.Variable = "Wind m/s";
  ExtractConnection.LayerTimes[lcSymbol] = "of a run";
  for (const auto& [title, stays] : {std::pair("Noise", true), {"", true}, {"Humidity", false}, {"Wind", false}}) {
    legend.Title = title;
    legend.NoDataID = -1;
    Run("bt_DelSymbollayer");
    EXPECT_EQ(legend.Title == title, stays) << "that of a run would bring the layer back into a reopened map";
    EXPECT_EQ(GlobalMap->Symbollayer.Data(1, 1), -1) << "0 % has a circle";
  }
  header = {};
}

TEST_F(Viewer, AnExtractionBringsSpecialDefinitions) {
  TSpeciallayerLegend& legend = GlobalMap->Speciallayer.legend;
  const auto write = [](const std::string& file, int id) {
    WriteDefinitionFile(file, "", std::array{TSpecialDefinitions{.ID = id}}, ItemTypes::Written);
  };
  const auto extracted = [&] {
    window->DisplayExtractedMap(false, "");
    return legend.SpecialDefinitions[0].ID;
  };
  write(SpecialsDir + "/quorvel.sldx", 1);
  EXPECT_EQ(extracted(), 1);
  legend.SpecialDefinitions[0].ID = 2;  // the user's own stay
  EXPECT_EQ(extracted(), 2);
  write(SimSLDXFile = home / "soils.SLDX", 2003);
  EXPECT_EQ(extracted(), 2003);
  EXPECT_EQ(legend.spec_name, SimSLDXFile);

  GlobalMap->Speciallayer.Data(1, 1) = 1;
  EXPECT_EQ(extracted(), 1) << "buildings after soils";
  legend.SpecialDefinitions[0].ID = 2;
  EXPECT_EQ(extracted(), 2) << "also in a cut that holds none of them";
  MapGridsZ = 3;
  GlobalMap->SetDefault3Dmap(10, 20, 3, 2, 2, 2);
  GlobalMap->Special3D.Data(1, 1, 1) = 2003;
  EXPECT_EQ(extracted(), 2003);
  GlobalMap->Special3D.Data(1, 1, 1) = 1;
  EXPECT_EQ(extracted(), 1);
}

TEST_F(Viewer, AReopenedMapKeepsItsChangedSetUnlessARunHasWrittenItSince) {
  const std::string map = home / "plan.VSMX";
  SimSLDXFile = home / "soils.SLDX";
  home.Write("data.QDX", "");
  const auto extracted = [&] {
    window->DisplayExtractedMap(false, "");
    return GlobalMap->Speciallayer.legend.SpecialDefinitions[0].Name;
  };
  const auto write = [&](const char* name, int hour) {
    WriteDefinitionFile(SimSLDXFile, "", std::array{TSpecialDefinitions{.Name = name, .ID = 2003}}, ItemTypes::Written);
    std::filesystem::last_write_time(SimSLDXFile,
                                     std::filesystem::file_time_type::clock::now() + std::chrono::hours(hour));
  };
  const auto reopen = [&] {
    const std::string set = SimSLDXFile;  // the next run finds it again
    ASSERT_TRUE(SaveMapFile(map, *GlobalMap) && LoadMapFile(map, false, *GlobalMap));
    SimSLDXFile = set;
  };
  write("Loam", -2);
  EXPECT_EQ(extracted(), "Loam");
  GlobalMap->Speciallayer.legend.SpecialDefinitions[0].Name = "Lawn";
  reopen();
  EXPECT_EQ(extracted(), "Lawn");
  write("Sand", -1);
  reopen();
  EXPECT_EQ(extracted(), "Sand") << "though the map has been saved since";
}

TEST_F(Viewer, TheSetOfFrondelsClassesGoesWithThem) {
  TSpeciallayerLegend& legend = GlobalMap->Speciallayer.legend;
  for (const auto& [name, id] : {std::pair("/quorvel.sldx", 11), {"/PETClasses.sldx", 22}})
    WriteDefinitionFile(SpecialsDir + name, "", std::array{TSpecialDefinitions{.ID = id}}, ItemTypes::Written);
  ASSERT_TRUE(legend.ReadSLDFile(SpecialsDir + "/PETClasses.sldx", false));
  for (const float code : {22, 11}) {
    GlobalMap->Speciallayer.Data(1, 1) = code;
    window->DisplayExtractedMap(false, "");
    EXPECT_EQ(legend.SpecialDefinitions[0].ID, code);
  }
}

TEST_F(Viewer, AnExtractionNamesTheFilledLayersThatAreSwitchedOff) {
  GlobalMap->Vectorlayer.Data2(1, 1) = GlobalMap->Contourlayer.Data(1, 1) = 2;
  GlobalMap->Contourlayer.Visible = true;
  window->DisplayExtractedMap(false, "");
  EXPECT_EQ(Text("statusText"), "The map holds more data than it shows: tick \"Vector Settings\" in the MapControl.");

  MapGridsZ = 3;
  GlobalMap->SetDefault3Dmap(10, 20, 3, 2, 2, 2);
  GlobalMap->FacadeLayer3D.ClearLayer(MissingValue);
  GlobalMap->Datalayer3D.Data(1, 1, 1) = 2;
  GlobalMap->Datalayer3D.Visible = GlobalMap->FacadeLayer3D.Visible = false;
  window->DisplayExtractedMap(false, "");
  const std::string inside =
      "\"Filter by location\" on the page \"Datalayer3D Settings\" shows a part of its block, such as one level.";
  EXPECT_EQ(Text("statusText"),
            "The map holds more data than it shows: tick \"Datalayer3D Settings\" in the MapControl. " + inside);
  GlobalMap->Datalayer3D.Visible = true;
  window->Redrawmap();
  EXPECT_EQ(Text("statusText"), inside);
  GlobalMap->Datalayer3D.Settings.SelectByLocation = true;
  window->Redrawmap();
  EXPECT_EQ(Text("statusText"), "");
}

TEST_F(Viewer, TheFloatingMapControlClosesOnlyWithTheMainWindow) {
  auto& dock = Get<QDockWidget>("dockLeft");
  dock.setFloating(true);
  EXPECT_FALSE(dock.close());
  EXPECT_TRUE(window->close());
  EXPECT_TRUE(dock.close());  // or the program would never end
}

TEST_F(Viewer, ZoomingKeepsTheMiddleOfTheView) {
  window->resize(1000, 700);
  window->setzoom(2);
  QApplication::processEvents();
  auto& view = Get<QScrollArea>("ScrollBox1");
  const auto middle = [&] {
    return Get<QWidget>("screenimage")
               .mapFrom(&*window, view.viewport()->mapTo(&*window, view.viewport()->rect().center())) *
           ZoomFactor;
  };
  view.horizontalScrollBar()->setValue(400);
  const QPoint before = middle();
  window->setzoom(1);
  EXPECT_LT((middle() - before).manhattanLength(), 20);
}

TEST_F(Viewer, AStatusLetsNoOtherWorkBegin) {
  bool interrupted = false;
  QTimer::singleShot(0, &*window, [&] { interrupted = true; });
  window->SetStatus("Working", wmBusyGeneral);
  window->SetStatus("Still working", wmBusyGeneral);
  EXPECT_TRUE(QApplication::overrideCursor());
  EXPECT_EQ(Text("statusText"), "Still working");
  window->SetStatus("Done.", wmActionConfirmed);
  EXPECT_FALSE(QApplication::overrideCursor() || interrupted);
}

}  // namespace
}  // namespace quorvel
