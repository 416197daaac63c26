#include <gmock/gmock.h>

#include "common/system/Paths.h"
#include "tests/viewer/base/RecordingMainWindow.h"
#include "tests/viewer/base/ViewerHome.h"
#include "tests/viewer/document/support/SampleMap.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ProjectFolders.h"
#include "tests/windows/support/ScriptedUser.h"
#include "viewer/document/files/MapIndex.h"
#include "viewer/shell/manager/MapManagerDialog.h"
#include "viewer/shell/manager/NewMap.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// A folder with the maps "a.VSMX" of 4 x 3 cells and "b.vsmx" of 6 x 3, and a changed map of 2 x 2 in the viewer.
class Manager : public testing::Test {
 protected:
  Manager() {
    FreshMap();
    MapsDir = folder.Path();
    QImage preview(10, 10, QImage::Format_RGB32);
    preview.fill(Qt::red);
    for (const auto& [name, columns] : {std::pair{"a.VSMX", 4}, {"b.vsmx", 6}}) {
      CreateNew2DMap(columns, 3, 1, 1);
      GlobalMap->Maplayout.Maintitle.caption = GlobalMap->MapDescription[0] = name;
      GlobalMap->MapDescriptionLines = 1;
      GlobalMap->Datalayer.Legend.numbercolors = columns;
      SaveMap(*GlobalMap, folder / name, preview);
    }
    folder.Write("notes.txt", "");
    CreateNew2DMap(2, 2, 1, 1);
    MapFileName = "/before.VSMX";
    MapChanged = MapShown = true;
  }
  ~Manager() override { GlobalMap.reset(); }

  MapManager With(const std::string& name) {
    MapManager manager(folder.Path());
    manager.Select(name);
    return manager;
  }

  // Does the steps in the next dialog, and cancels it unless they have closed it.
  static void InDialog(const std::function<void()>& steps) {
    QTimer::singleShot(0, [=] {
      EXPECT_NO_THROW(steps());
      if (auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget())) dialog->reject();
    });
  }

  ViewerHome home;
  TemporaryFolder folder;
  RecordingMainWindow window;
};

TEST_F(Manager, ShowsNumbersRenamesAndOpensAMap) {
  ScriptedUser user;
  folder.Write("b.ANIX", "path");
  InDialog([] {
    auto& files = Control<QListWidget>("FileListBox1");
    EXPECT_EQ(files.count(), 2);
    EXPECT_EQ(Control<QLabel>("l_maptitle").text(), "a.VSMX");
    EXPECT_EQ(Control<QLabel>("previewimg").pixmap().toImage().pixel(70, 50), qRgb(255, 0, 0));
    files.setCurrentRow(1);
    EXPECT_EQ(Control<QPlainTextEdit>("mn_MapDescription").toPlainText(), "b.vsmx");
    EXPECT_EQ(Control<QLabel>("l_fignr").text(), "<none assigned>");
    EXPECT_FALSE(Control<QAbstractButton>("btFigNr2Filename").isEnabled());
    Type(Control<QLineEdit>("e_newfignumber"), "7");
    for (const char* button : {"Bt_SetnewFignumber", "btFigNr2Filename", "Button3", "btOpenFile"}) Click(button);
  });
  EXPECT_EQ(TDataOpenDlg::Execute(), MapOpened);
  EXPECT_EQ(QApplication::clipboard()->text(), "a.VSMX\nFig. 7: Fig_7 b.vsmx\n");
  EXPECT_EQ(folder.Read("Fig_7 b.ANIX"), "path");
  EXPECT_EQ(std::tuple(MapFileName, MapChanged, MapGridsX, GlobalMap->Maplayout.figureNumber),
            std::tuple(folder / "Fig_7 b.vsmx", false, 6, "7"));
  EXPECT_THAT(user.Seen, testing::IsEmpty());
}

TEST_F(Manager, WalksThroughFoldersAndKeepsAStoryboard) {
  ScriptedUser user({"Yes"});
  MapsDir = folder / "empty";
  CreateFolder(MapsDir);
  InDialog([] {
    EXPECT_EQ(Control<QStackedWidget>("pcFiledata").currentWidget()->objectName(), "tsNofile");
    EXPECT_FALSE(Control<QAbstractButton>("btOpenFile").isEnabled());
    auto& folders = Control<QTreeWidget>("dirLB");
    folders.setCurrentItem(folders.currentItem()->parent());
    emit folders.doubleClicked(folders.currentIndex());
    Control<QListWidget>("FileListBox1").setCurrentRow(0);
    EXPECT_FALSE(Control<QAbstractButton>("btAddStoryboard").isEnabled());
    const QWidget& manager = *QApplication::activeModalWidget();
    InDialog([] {});
    Click("btOpenStoryBoard");
    Click(manager, "btAddStoryboard");
    EXPECT_EQ(Control<QListWidget>(manager, "lbmaps").count(), 1);
  });
  EXPECT_EQ(TDataOpenDlg::Execute(), ManagerCancelled);
  EXPECT_EQ(MapsDir, folder / "empty");
}

TEST_F(Manager, TheDescriptionIsInSightAndRawDataAreOfferedForImport) {
  folder.Write("sun.SI", "");
  InDialog([] {
    Click("btNumbers");
    Control<QListWidget>("FileListBox1").setCurrentRow(2);
    QApplication::processEvents();
    const auto& description = Control<QPlainTextEdit>("mn_MapDescription");
    EXPECT_GT(description.visibleRegion().boundingRect().height(), 60);
    EXPECT_TRUE(description.toPlainText().startsWith("This is a raw data file"));
    EXPECT_EQ(Control<QAbstractButton>("btOpenFile").text(), "Import data...");
  });
  EXPECT_EQ(TDataOpenDlg::Execute(), ManagerCancelled);
}

TEST_F(Manager, ANewMapKeepsNothingOfTheOneBefore) {
  FreshMap().DataPalette.WritePalettetoXFile(PalettesDir + "/Default.COLX", "");
  const auto newMap = [](bool is3D) {
    is3D ? CreateNew3DMap(3, 4, 2) : CreateNew2DMap(3, 4, 1, 1);
    EXPECT_TRUE(ArraysFitTheGrid(*GlobalMap));
    return std::pair(Listing(*GlobalMap).all, UnsavedSettings(*GlobalMap));
  };
  for (const bool is3D : {false, true}) {
    FreshMap();
    const auto first = newMap(is3D);
    for (int variant = 0; variant < 4; ++variant) {
      ChangeUnsavedSettings(SampleMap(6, 3, variant % 3, variant));
      const auto next = newMap(is3D);
      EXPECT_THAT(next.first, testing::ElementsAreArray(first.first)) << is3D << variant;
      EXPECT_EQ(next.second, first.second) << is3D << variant;
    }
  }
}

TEST_F(Manager, AStyleKeepsTheMapAndPrintingOpensIt) {
  ScriptedUser user;
  EXPECT_EQ(With("a.VSMX").ApplyStyle(), StyleApplied);
  EXPECT_EQ(std::tuple(MapFileName, MapGridsX, GlobalMap->Datalayer.Legend.numbercolors),
            std::tuple("/before.VSMX", 2, 4));
  EXPECT_TRUE(With("a.VSMX").OpenAndPrint());
  EXPECT_THAT(window.Calls, ElementsAre("DisplayNewlyLoadedMap true", "PrintMap " + folder / "a.VSMX"));
}

TEST_F(Manager, WhatFailsLeavesNameAndChangeFlag) {
  ScriptedUser user;
  for (const char* name : {"junk.VSMX", "junk.VSM", "junk.SI"}) {
    folder.Write(name, "junk");
    EXPECT_EQ(With(name).OpenFile(), LoadFailed) << name;
    EXPECT_EQ(std::tuple(MapFileName, MapChanged, MapGridsX), std::tuple("/before.VSMX", true, 2)) << name;
  }
  EXPECT_THAT(With("junk.VSM").Info().preview.maintitle, HasSubstr("damaged"));
  EXPECT_GE(user.Seen.size(), 2u);
}

TEST_F(Manager, ImportedDataHaveNoMapFileYet) {
  folder.Write("sun.SI", "#\n1\n#\n3\n2\n#\n10\n#\n0\n8\n#\nSun\n#\nHours\n#\nh\n#\n01.07.2025\n#\n12:00\n#\n15\n");
  folder.Write("sun.SD", std::string(3 * 2 * sizeof(float), '\0'));
  SpecialsDir = ShippedData("sys.vistrel/specials");
  ScriptedUser user({"No", "Yes"});
  EXPECT_EQ(With("sun.SI").OpenFile(), LoadFailed);
  EXPECT_EQ(std::tuple(MapFileName, MapChanged), std::tuple("/before.VSMX", true));
  EXPECT_EQ(With("sun.SI").OpenFile(), DataImported);
  EXPECT_EQ(std::tuple(MapFileName, MapChanged, MapGridsX), std::tuple(NewMapFileName, false, 3));
}

TEST_F(Manager, AsksBeforeANumberIsGivenTwice) {
  ScriptedUser user({"No", "Yes"});
  With("a.VSMX").AssignFigureNumber("3");
  With("b.vsmx").AssignFigureNumber("3");
  EXPECT_EQ(With("b.vsmx").Info().figureLabel, "");
  With("b.vsmx").AssignFigureNumber("3");
  EXPECT_EQ(With("b.vsmx").Info().figureLabel, "3");
  EXPECT_THAT(user.Seen[0], HasSubstr("The figure number \"3\" is already used by another map"));
}

TEST_F(Manager, TheOpenMapShowsItsNewNumber) {
  MapFileName = folder / "a.VSMX";
  With("b.vsmx").AssignFigureNumber("4");
  EXPECT_EQ(GlobalMap->Maplayout.figureNumber, "1");
  With("a.VSMX").AssignFigureNumber("3");
  EXPECT_EQ(GlobalMap->Maplayout.figureNumber, "3");
  EXPECT_GT(window.Count("Redrawmap"), 0);
}

TEST_F(Manager, RenamingNeitherLeavesTheFolderNorReplacesAMap) {
  folder.Write("FIG_2 A.vsmx", "another map");
  for (const char* label : {"../2", "a\\b", "c:", "2"}) {
    SetFigureNumberInIndex(folder.Path(), "a.VSMX", label);
    EXPECT_THROW(With("a.VSMX").RenameAfterFigureNumber(), std::runtime_error) << label;
    EXPECT_EQ(With("a.VSMX").Info().figureLabel, label);
  }
}

TEST_F(Manager, TheOpenMapFollowsItsNewName) {
  MapFileName = folder / "a.VSMX";
  SetFigureNumberInIndex(folder.Path(), "a.VSMX", "3");
  With("a.VSMX").RenameAfterFigureNumber();
  EXPECT_EQ(MapFileName, folder / "Fig_3 a.VSMX");
  EXPECT_EQ(std::pair(window.Count("UpdateMapGUIElements"), window.Count("Redrawmap")), std::pair(1, 1));
}

TEST_F(Manager, NewMapsHaveTheTypedSizeAndNoFile) {
  ScriptedUser user;
  InDialog([] {});
  EXPECT_EQ(TDlgNewVSMMap::Execute(), TDlgNewVSMMap::NothingCreated);
  EXPECT_EQ(MapFileName, "/before.VSMX");

  InDialog([] {
    Type(Control<QLineEdit>("e_deltaX"), "");
    Type(Control<QLineEdit>("e_DeltaY"), "2.5");
    Click("cb_sampledata");
    Click("btNew2DMap");
  });
  EXPECT_EQ(TDlgNewVSMMap::Execute(), TDlgNewVSMMap::Created2D);
  EXPECT_EQ(std::tuple(MapFileName, MapGridsX, GlobalMap->Maplayout.delta_x, GlobalMap->Maplayout.yspacing[99]),
            std::tuple(NewMapFileName, 100, 1, 2.5));
  EXPECT_EQ(GlobalMap->Datalayer.Data(49, 49), 1);
  EXPECT_FLOAT_EQ(GlobalMap->Datalayer.Data(59, 49), std::sin(1));
  InDialog([] { Click("btNew2DMap"); });
  TDlgNewVSMMap::Execute();
  EXPECT_FALSE(GlobalMap->Datalayer.hasData()) << "no sample was asked for";

  InDialog([] {
    Type(Control<QLineEdit>("E_ygrids3D"), "2000000000");
    Click("btNew3DMap");
    EXPECT_EQ(MapGridsY, 100) << "refused";
    Type(Control<QLineEdit>("E_ygrids3D"), "-4");
    Click("btNew3DMap");
  });
  EXPECT_EQ(TDlgNewVSMMap::Execute(), TDlgNewVSMMap::Created3D);
  EXPECT_EQ(std::tuple(MapGridsX, MapGridsY, MapGridsZ, GlobalMap->is3DMode), std::tuple(50, 1, 20, true));
  EXPECT_TRUE(ArraysFitTheGrid(*GlobalMap));
  EXPECT_EQ(user.Seen.size(), 1u);
}

}  // namespace
}  // namespace quorvel
