#include "viewer/shell/manager/MapManagerDialog.h"

#include "common/system/Paths.h"
#include "viewer/base/ViewerGlobals.h"
#include "windows/Captions.h"
#include "windows/Theme.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

// They outlive the window.
tStoryboard Storyboard;
int LastInfoPage = 0;

QString Text(const std::string& text) { return QString::fromStdString(text); }

// The user's home, the root, and what is plugged in or mounted by hand.
QStringList Drives() {
  QStringList drives{QDir::homePath(), QDir::rootPath()};
  for (const QStorageInfo& volume : QStorageInfo::mountedVolumes())
    if (volume.rootPath().contains("/media/") || volume.rootPath().startsWith("/mnt/")) drives += volume.rootPath();
  drives.removeDuplicates();
  return drives;
}

// A sheet of paper with a shadow.
QPixmap PreviewSheet(const QImage& picture, double pixelRatio) {
  const QRect sheet(0, 0, MapPageWidth / 20, MapPageHeight / 20);
  QPixmap pixmap((sheet.size() + QSize(5, 5)) * pixelRatio);
  pixmap.setDevicePixelRatio(pixelRatio);
  pixmap.fill(Qt::transparent);
  QPainter painter(&pixmap);
  painter.fillRect(sheet.adjusted(3, 3, 5, 5), Qt::black);
  painter.fillRect(sheet, Qt::white);
  if (!picture.isNull())
    painter.drawImage(sheet,
                      picture.scaled(sheet.size() * pixelRatio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
  return pixmap;
}

// A double click or Return. Qt's "activated" would be a single click on some desktops, which leaves no way to preview.
void OnChoosing(QAbstractItemView* list, const std::function<void()>& work) {
  QObject::connect(list, &QAbstractItemView::doubleClicked, list, work);
  auto* key = new QShortcut(list);
  key->setKeys({Qt::Key_Return, Qt::Key_Enter});
  key->setContext(Qt::WidgetShortcut);
  QObject::connect(key, &QShortcut::activated, list, work);
}

}  // namespace

MapManagerResult TDataOpenDlg::Execute() {
  TDataOpenDlg dialog;
  if (!dialog.Run()) return ManagerCancelled;
  MapsDir = dialog.manager_.Folder();
  return dialog.result_;
}

TDataOpenDlg::TDataOpenDlg()
    : Dialog("TDataOpenDlg", "VISTREL Map Manager"), manager_(FolderExists(MapsDir) ? MapsDir : HomeDir) {
  QAction* openStoryboard = Command("btOpenStoryBoard", "Storyboard...", "collection", [this] { OpenStoryboard(); });
  btAddStoryboard = Command("btAddStoryboard", "Add to Storyboard", "plus-square", [this] { AddToStoryboard(); });
  QWidget* lists = MakeLists();
  QWidget* pages = MakeInfoPages();
  SetContent(
      {Stack({dirlabel, lists, Row({Padded(previewimg), pages, Padded(MakeCommands())})})},
      {.ok = NoButton, .cancel = {"Button2", "Cancel"}, .left = {Button(openStoryboard), Button(btAddStoryboard)}},
      {900, 620});
  ShowFolder(manager_.Folder());
  FileListBox1->setCurrentRow(0);
  FileListBox1->setFocus();
}

QWidget* TDataOpenDlg::MakeLists() {
  JvDriveCombo1->addItems(Drives());
  edit1->setReadOnly(true);
  dirLB->setIconSize({16, 16});
  dirLB->setHeaderHidden(true);
  dirLB->setRootIsDecorated(false);
  dirLB->setItemsExpandable(false);
  dirLB->setExpandsOnDoubleClick(false);
  dirLB->setIndentation(14);
  connect(JvDriveCombo1, &QComboBox::textActivated, this,
          [this](const QString& drive) { ShowFolder(drive.toStdString()); });
  OnChoosing(dirLB, [this] {
    if (const QTreeWidgetItem* item = dirLB->currentItem())
      ShowFolder(item->data(0, Qt::UserRole).toString().toStdString());
  });
  connect(FileListBox1, &QListWidget::currentTextChanged, this, [this](const QString& name) {
    Attempt([&] { manager_.Select(name.toStdString()); });
    Refresh();
  });
  OnChoosing(FileListBox1, [this] { btOpenFile->trigger(); });
  return Growing(Split(Qt::Horizontal, {Stack({JvDriveCombo1, dirLB}), Stack({edit1, FileListBox1})}));
}

QAction* TDataOpenDlg::PageSwitch(const char* name, const char* caption, const char* icon, InfoPage page) {
  return Switch(name, caption, icon, [this, page](bool) {
    LastInfoPage = page;
    Refresh();
  });
}

QWidget* TDataOpenDlg::MakeInfoPages() {
  pageSwitches_ = {PageSwitch("btFileInfo", "File info", "info-circle", tsinfo),
                   PageSwitch("btDescription", "Description", "card-text", tsDescription),
                   PageSwitch("btNumbers", "Numbers and labels", "hash", tsnumbers)};
  OneOf(pageSwitches_);
  Bt_SetnewFignumber = Command("Bt_SetnewFignumber", "Assign new number to map:", "tag", [this] {
    manager_.AssignFigureNumber(e_newfignumber->text().toStdString());
    Refresh();
  });
  btFigNr2Filename = Command("btFigNr2Filename", "Fig.Nr->Filename", "pencil", [this] {
    manager_.RenameAfterFigureNumber();
    FillLists();
  });
  QAction* copyList = Command("Button3", "Copy file list to clipboard", "clipboard", [this] {
    QApplication::clipboard()->setText(Text(manager_.FileListText(cb_IncludeFigNr->isChecked())));
  });
  cb_IncludeFigNr->setChecked(true);
  mn_MapDescription->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);  // as high as the other pages
  connect(e_newfignumber, &QLineEdit::returnPressed, Bt_SetnewFignumber, &QAction::trigger);

  const auto addPage = [this](const char* name, QWidget* page) { pcFiledata->addWidget(Named(name, page)); };
  for (QLabel* text : {l_maptitle, l_mapsubtitle}) text->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
  addPage("tsinfo", Grid({{"File type:", l_FileType},
                          {"Created:", L_Creationdate},
                          {"Title:", l_maptitle},
                          {"Subtitle:", l_mapsubtitle}}));
  addPage("tsDescription", Grid({{mn_MapDescription}}));
  addPage("tsnumbers", Grid({{"Figure number:", l_fignr},
                             {Button(Bt_SetnewFignumber), e_newfignumber},
                             {Button(btFigNr2Filename)},
                             {Button(copyList), cb_IncludeFigNr}}));
  addPage("tsNofile", Note("There is no known VISTREL file selected at the monent."));
  QWidget* pages = Widening(Stack({Row({Button(pageSwitches_[tsinfo]), Button(pageSwitches_[tsnumbers]),
                                        Button(pageSwitches_[tsDescription]), Spring()}),
                                   pcFiledata}));
  pages->setContentsMargins(0, 12, 0, 12);  // in line with what is Padded beside it
  return pages;
}

QWidget* TDataOpenDlg::MakeCommands() {
  btOpenFile = Command("btOpenFile", "Open file...", "folder2-open", [this] { CloseWith(manager_.OpenFile()); });
  btApplyStyle =
      Command("btApplyStyle", "Apply style from this file...", "brush", [this] { CloseWith(manager_.ApplyStyle()); });
  bt_Printfile = Command("bt_Printfile", "Open and print file...", "printer", [this] { manager_.OpenAndPrint(); });
  const Items buttons{Button(btOpenFile), Button(btApplyStyle), Button(bt_Printfile)};
  for (const Item& button : buttons) button.widget->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
  return Stack(buttons);
}

void TDataOpenDlg::ShowFolder(const std::string& folder) {
  manager_.ShowFolder(folder);
  if (tStoryboard::StoryboardExists(folder)) Attempt([&] { Storyboard.ReadData(folder); });
  FillLists();
}

// The way from the root to the folder, then what lies in it.
void TDataOpenDlg::FillFolderTree() {
  const auto addFolder = [](QTreeWidgetItem* parent, const char* icon, const QString& name) {
    auto* item = new QTreeWidgetItem(parent, {name});
    item->setIcon(0, Icon(icon));
    item->setData(0, Qt::UserRole, QDir(parent->data(0, Qt::UserRole).toString()).filePath(name));
    return item;
  };
  dirLB->clear();
  QTreeWidgetItem* shown = addFolder(dirLB->invisibleRootItem(), "folder2-open", QDir::rootPath());
  for (const QString& name : Text(manager_.Folder()).split('/', Qt::SkipEmptyParts))
    shown = addFolder(shown, "folder2-open", name);
  for (const std::string& name : manager_.Subfolders()) addFolder(shown, "folder2", Text(name));
  dirLB->expandAll();
  dirLB->setCurrentItem(shown);
}

void TDataOpenDlg::FillLists() {
  FillFolderTree();
  const QString folder = Text(manager_.Folder());
  int drive = JvDriveCombo1->findText(QDir::rootPath());
  for (int n = 0; n < JvDriveCombo1->count(); ++n)
    if ((folder + "/").startsWith(JvDriveCombo1->itemText(n) + "/")) drive = n;
  JvDriveCombo1->setCurrentIndex(drive);
  dirlabel->setText(folder);

  const QSignalBlocker quiet(FileListBox1);
  FileListBox1->clear();
  for (const std::string& name : manager_.Files()) {
    FileListBox1->addItem(Text(name));
    if (name == manager_.SelectedName()) FileListBox1->setCurrentRow(FileListBox1->count() - 1);
  }
  Refresh();
}

void TDataOpenDlg::Refresh() {
  const MapFileInfo& info = manager_.Info();
  const bool any = info.kind != MapFileInfo::Nothing, map = info.kind == MapFileInfo::Map;
  const bool numbered = !info.figureLabel.empty();
  edit1->setText(any ? Text(manager_.SelectedName()) : MapManager::Filter);
  previewimg->setPixmap(PreviewSheet(info.preview.picture, devicePixelRatio()));
  l_FileType->setText(Text(info.type));
  L_Creationdate->setText(Text(info.date));
  l_maptitle->setText(Text(info.preview.maintitle).trimmed());
  l_mapsubtitle->setText(Text(info.preview.subtitle).trimmed());
  mn_MapDescription->setPlainText(ToQStrings(info.preview.Mapdescription).join('\n'));
  l_fignr->setText(numbered ? Text(info.figureLabel) : "<none assigned>");
  e_newfignumber->setText(numbered ? Text(info.figureLabel) : "1");

  const int page = LastInfoPage == tsnumbers && any && !map ? tsDescription : LastInfoPage;
  pcFiledata->setCurrentIndex(any ? page : tsNofile);
  pageSwitches_[page]->setChecked(true);
  SetCaption(btOpenFile, info.kind == MapFileInfo::SolarAccess ? "Import data..." : "Open file...");
  btOpenFile->setEnabled(any);
  for (QAction* command : {btApplyStyle, bt_Printfile, Bt_SetnewFignumber, pageSwitches_[tsnumbers]})
    command->setEnabled(map);
  e_newfignumber->setEnabled(map);
  btFigNr2Filename->setEnabled(numbered);
  btAddStoryboard->setEnabled(any && tStoryboard::StoryboardExists(manager_.Folder()));
}

void TDataOpenDlg::CloseWith(MapManagerResult result) {
  result_ = result;
  if (result != ManagerCancelled) accept();
}

void TDataOpenDlg::AddToStoryboard() {
  Storyboard.AddMap(manager_.SelectedFile());
  storyboardWindow_->ShowStoryBoardData(Storyboard);
  storyboardWindow_->Show();
}

void TDataOpenDlg::OpenStoryboard() {
  constexpr const char* Question =
      "There is no Storyboard found for this folder.\nMaybe this is a subfolder to a Storyboard on a parent folder?\n"
      "Do you want to create a new Storyboard in this folder?";
  if (tStoryboard::StoryboardExists(manager_.Folder()))
    Storyboard.ReadData(manager_.Folder());
  else if (Confirmed(Question))
    Storyboard.CreateNewStoryboard(manager_.Folder());
  else
    return;
  Refresh();
  storyboardWindow_->hide();
  storyboardWindow_->ShowStoryBoardData(Storyboard);
  storyboardWindow_->Run();
}

}  // namespace quorvel
