#pragma once

#include "viewer/shell/manager/MapManager.h"
#include "viewer/shell/manager/storyboard/StoryboardWindow.h"
#include "windows/Dialog.h"

namespace quorvel {

// The map manager's window.
class TDataOpenDlg : public Dialog {
 public:
  // Begins in MapsDir, which becomes the folder last shown unless the user cancels. The caller shows the map.
  static MapManagerResult Execute();

 private:
  enum InfoPage { tsinfo, tsDescription, tsnumbers, tsNofile };

  TDataOpenDlg();
  QWidget* MakeLists();
  QWidget* MakeInfoPages();
  QWidget* MakeCommands();
  QAction* PageSwitch(const char* name, const char* caption, const char* icon, InfoPage page);

  void ShowFolder(const std::string& folder);
  void FillFolderTree();
  void FillLists();
  void Refresh();
  void CloseWith(MapManagerResult result);
  void AddToStoryboard();
  void OpenStoryboard();

  MapManager manager_;
  MapManagerResult result_ = ManagerCancelled;
  TfrmStoryboard* storyboardWindow_ = new TfrmStoryboard(this);

  QComboBox* JvDriveCombo1 = Named("JvDriveCombo1", new QComboBox);
  QTreeWidget* dirLB = Named("dirLB", new QTreeWidget);
  QListWidget* FileListBox1 = Named("FileListBox1", new QListWidget);
  QLineEdit* edit1 = Named("edit1", new QLineEdit);
  QLabel *dirlabel = ElidedLabel("dirlabel"), *previewimg = Label("previewimg");
  QStackedWidget* pcFiledata = Named("pcFiledata", new QStackedWidget);
  QLabel *l_FileType = Label("l_FileType"), *L_Creationdate = Label("L_Creationdate");
  QLabel *l_maptitle = ElidedLabel("l_maptitle"), *l_mapsubtitle = ElidedLabel("l_mapsubtitle");
  QPlainTextEdit* mn_MapDescription = TextView("mn_MapDescription");
  QLabel* l_fignr = ElidedLabel("l_fignr");
  QLineEdit* e_newfignumber = Named("e_newfignumber", new QLineEdit);
  QCheckBox* cb_IncludeFigNr = Named("cb_IncludeFigNr", new QCheckBox("Include Fig.Nr if defined"));
  std::vector<QAction*> pageSwitches_;  // by InfoPage
  QAction *btOpenFile, *btApplyStyle, *bt_Printfile, *Bt_SetnewFignumber, *btFigNr2Filename, *btAddStoryboard;
};

}  // namespace quorvel
