#include "databasemanager/shell/ChildForm.h"

#include "common/text/Strings.h"
#include "databasemanager/editors/ItemEditors.h"
#include "databasemanager/shell/FileCommands.h"
#include "databasemanager/shell/SelectionTexts.h"
#include "databasemanager/views/Resources.h"
#include "windows/Captions.h"
#include "windows/Theme.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

constexpr QSize SwatchSize(63, 13);
constexpr int LowestList = 48;  // in a tiled window it gives way to the buttons above it

ItemTree::Options TreeOptions(const tManagerSettings& settings, bool packageMode) {
  return {packageMode, !settings.ShowDatabaseIDs, settings.SortByItemID};
}

void ShowLink(QToolButton* link, const std::string& text, bool assigned, int widest) {
  const QString shown =
      link->fontMetrics().elidedText(assigned ? text.c_str() : "Click to assign", Qt::ElideRight, widest);
  link->setText(Literally(shown));
  WithRole(assigned ? "valueLink" : "missingLink", link);
}

}  // namespace

TChildForm::TChildForm(TQvDatabase& database, tQvCollectionID kind, const tManagerSettings& settings,
                       TrafficToolbox& toolbox)
    : QvDataItemTree1(new TQvDataItemTree(database, kind, TreeOptions(settings, false))),
      tree_(QvDataItemTree1->Tree),
      QvItemPropertyList1(new TQvItemPropertyList(database)) {
  setObjectName("TChildForm");
  pcIteminfo->addWidget(Named("tsItemInfo", ItemPage(toolbox)));
  pcIteminfo->addWidget(Named("tsBaseinfo", BasePage()));
  QSplitter* halves =
      Growing(Split(Qt::Horizontal, {Stack({QvDataItemTree1, WithRole("strong", pnItemRemark)}), pcIteminfo}));
  halves->setSizes({360, 420});
  (new QVBoxLayout(this))->addWidget(Stack({Commands(), halves, WithRole("note", status_)}));

  QvDataItemTree1->OnItemSelect = [this] { Refresh(); };
  QvDataItemTree1->OnDblClick = [this] { EditLayers(tree_.Database(), *tree_.SelectedItem()); };
  QvItemPropertyList1->OnEditButtonClick = [this](tQuorDataItem& item, int pix) {
    EditProperty(tree_.Database(), item, pix);
  };
  Refresh();
}

void TChildForm::ApplySettings(const tManagerSettings& settings) {
  tree_.Show(TreeOptions(settings, tree_.Shown().PackageMode));
}

QAction* TChildForm::TreeCommand(const char* name, const char* caption, const char* icon,
                                 bool (ItemTree::*allowed)() const, std::function<void()> work) {
  return treeCommands_.emplace_back(Command(name, caption, icon, work), allowed).first;
}

QWidget* TChildForm::Commands() {
  QAction* package = Switch("A_TogglePackageMode", "Package-Mode", DatabaseObjectImage(PackageImage), [this](bool on) {
    ItemTree::Options options = tree_.Shown();
    options.PackageMode = on;
    tree_.Show(options);
  });
  QAction* newGroup = TreeCommand("A_GroupNew", "New Group", "folder-plus", &ItemTree::CanDataCreateGroup, [this] {
    tree_.DataCreateGroup();
    QvDataItemTree1->EditSelectedGroup();
  });
  QAction* deleteGroup = TreeCommand("A_GroupDelete", "Delete Group", "folder-minus", &ItemTree::CanDataDeleteGroup,
                                     [this] { tree_.DataDeleteGroup(); });
  QAction* newItem = TreeCommand("A_ItemNew", "New Item", "plus-square", &ItemTree::CanDataCreateNewItem,
                                 [this] { tree_.DataCreateNewItem(); });
  QAction* clone = TreeCommand("A_ItemCreateUserClone", "Clone Item", nullptr, &ItemTree::CanDataCreateUserClone,
                               [this] { tree_.DataCreateUserClone(); });
  QAction* deleteItem = TreeCommand("A_ItemDelete", "Delete Item", "trash", &ItemTree::CanDataDeleteItem,
                                    [this] { tree_.DataDeleteItem(); });
  QAction* copy = TreeCommand("A_ItemCreateUserCopy", "Create User-Copy from Item", "files",
                              &ItemTree::CanDataCreateUserCopy, [this] { tree_.DataCreateUserCopy(); });
  copy->setIconText("Create User-Copy");
  A_SaveDataAs = Command("A_SaveDataAs", "Save as...", "save", [this] { SaveSelectedData(); });

  QMenu* menu = Menu(this, {newGroup, deleteGroup, nullptr, newItem, clone, deleteItem, copy, nullptr, A_SaveDataAs});
  QvDataItemTree1->setContextMenuPolicy(Qt::CustomContextMenu);
  connect(QvDataItemTree1, &QWidget::customContextMenuRequested,
          [this, menu](QPoint at) { menu->popup(QvDataItemTree1->viewport()->mapToGlobal(at)); });

  auto* bar = new QToolBar;  // folds what does not fit into a narrow window
  bar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
  bar->setIconSize({22, 16});
  bar->setFocusPolicy(Qt::ClickFocus);  // a click on a command first completes a caption that is being typed
  bar->findChild<QToolButton*>()->setIcon(Icon("chevron-down"));  // unfolds; the style's is lost on a dark ground
  package->setParent(this);
  bar->addActions({package, newGroup, deleteGroup, newItem, copy, deleteItem});
  for (QAction* command : bar->actions()) bar->widgetForAction(command)->setObjectName(command->objectName());
  return bar;
}

void TChildForm::SaveSelectedData() {
  if (!tree_.Selected()) return;
  if (tree_.Shown().PackageMode)
    SaveAsPackage(tree_.Database(), {Kind()}, SaveCaption(tree_));
  else
    SaveDataAs(tree_.Database(), *tree_.Selected()->ParentItems(), SaveCaption(tree_));
  tree_.Database().NotifyClients();
}

QToolButton* TChildForm::ItemButton(const char* name, const char* caption,
                                    std::function<void(TQvDatabase&, tQuorDataItem&)> edit) {
  auto* button = Named(name, new QToolButton);
  button->setText(caption);
  button->setCursor(Qt::PointingHandCursor);
  connect(button, &QToolButton::clicked, [this, edit] {
    if (tree_.SelectedItem()) Attempt([&] { edit(tree_.Database(), *tree_.SelectedItem()); });
  });
  return button;
}

QWidget* TChildForm::ItemPage(TrafficToolbox& toolbox) {
  id_ = ItemButton("lItemID", "", EditID);
  name_ = ItemButton("lItemName", "", EditName);
  QvItemPropertyList1->setMinimumHeight(LowestList);
  colour_ = ItemButton("shItemColor", "", EditColour);
  colour_->setIconSize(SwatchSize);
  btTools = ItemButton("btTools", "Traffic Tools...", [&toolbox](TQvDatabase& database, tQuorDataItem& item) {
    EditTraffic(database, item, toolbox);
  });
  QWidget* head = Grid({{"Database-ID:", Row({id_, Spring()})},
                        {"Name:", Row({name_, Spring()})},
                        {"Color:", Row({WithRole("link", colour_), Spring(), btTools})}});
  btTools->setVisible(Kind() == qvSources);
  return Stack({head, QvItemPropertyList1});
}

QWidget* TChildForm::BasePage() {
  picture_ = Picture(DatabaseObjectImage(QvCollectionImageIndex(Kind())), 96);
  QLabel* title = Label("l_dbname", InfoOfKind(Kind()).title);
  picture_->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
  for (QLabel* label : {picture_, title, stDescription}) label->setAlignment(Qt::AlignCenter);
  return WithRole("desk", Padded(Stack({Spring(), picture_, WithRole("heading", title), stDescription, Spring()})));
}

void TChildForm::resizeEvent(QResizeEvent*) {
  picture_->setVisible(height() > 3 * picture_->sizeHint().height());  // a tiled window has room for the texts only
  if (tree_.SelectedItem()) ShowItemInfo(*tree_.SelectedItem());
}

void TChildForm::Refresh() {
  for (const auto& [command, allowed] : treeCommands_) command->setEnabled((tree_.*allowed)());
  A_SaveDataAs->setEnabled(tree_.Selected());
  A_SaveDataAs->setText(Literally(SaveCaption(tree_).c_str()));
  status_->setText(StatusText(tree_).c_str());
  pnItemRemark->setText(RemarkText(tree_).c_str());
  stDescription->setText(BasePageText(tree_).c_str());
  tQuorDataItem* item = tree_.SelectedItem();
  QvItemPropertyList1->SetDataItem(item);
  pcIteminfo->setCurrentIndex(item ? 0 : 1);
  if (item) ShowItemInfo(*item);
}

void TChildForm::ShowItemInfo(tQuorDataItem& item) {
  const int widest = width() / 3;  // a long name must leave room for the tree
  ShowLink(id_, "[" + item.ID() + "]", !Trim(item.ID()).empty(), widest);
  ShowLink(name_, item.Description(), !item.Description().empty(), widest);
  colour_->setIcon(Untinted(ColourPatch(item.Color(), SwatchSize), QIcon::Disabled));
  for (QToolButton* button : {id_, name_, colour_, btTools}) button->setEnabled(!IsReadOnly(tree_.Database(), &item));
}

}  // namespace quorvel
