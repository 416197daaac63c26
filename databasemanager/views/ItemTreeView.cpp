#include "databasemanager/views/ItemTreeView.h"

#include "databasemanager/views/Resources.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

struct ObjectRow : QTreeWidgetItem {
  Handle<tDisplayItem> object;
};

tDisplayItem* ObjectOf(const QTreeWidgetItem* row) {
  return row ? static_cast<const ObjectRow*>(row)->object.Get() : nullptr;
}

const char* HintOf(Overlay overlay) {
  if (overlay == Overlay::Hidden) return "Hidden by another item with the same ID";
  return overlay == Overlay::Incomplete ? "A layer names an item that no database holds" : "";
}

}  // namespace

DraggedObject::DraggedObject(tDisplayItem* object) : object_(object) { setData("application/x-quorvel-object", {}); }

tDisplayItem* DraggedObject::Of(const QDropEvent& event) {
  const auto* dragged = dynamic_cast<const DraggedObject*>(event.mimeData());
  return dragged ? dragged->object_.Get() : nullptr;
}

TQvDataItemTree::TQvDataItemTree(TQvDatabase& database, tQvCollectionID kind, const ItemTree::Options& options)
    : Tree(database, kind, options) {
  setObjectName("QvDataItemTree1");
  setHeaderHidden(true);
  setUniformRowHeights(true);
  setIconSize(TreeIconSize);
  setIndentation(14);
  setEditTriggers(EditKeyPressed | SelectedClicked);
  setDragDropMode(DragDrop);
  setDropIndicatorShown(false);
  connect(this, &QTreeWidget::itemSelectionChanged, [this] {
    Tree.Select(ObjectOf(selectedItems().value(0)));
    OnItemSelect();
  });
  connect(this, &QTreeWidget::itemExpanded, [this](auto* row) { Tree.SetExpanded(ObjectOf(row), true); });
  connect(this, &QTreeWidget::itemCollapsed, [this](auto* row) { Tree.SetExpanded(ObjectOf(row), false); });
  connect(this, &QTreeWidget::itemChanged, [this](auto* row) { CaptionEdited(row); });
  Tree.OnRebuilt = [this] { ShowNodes(); };
  ShowNodes();
}

void TQvDataItemTree::FullExpand() {
  for (QTreeWidgetItemIterator row(this, QTreeWidgetItemIterator::HasChildren); *row; ++row) (*row)->setExpanded(true);
}

void TQvDataItemTree::EditSelectedGroup() {
  if (Tree.CanRename(Tree.Selected())) editItem(currentItem());
}

QTreeWidgetItem* TQvDataItemTree::RowOf(const TreeNode& node) {
  const int overlay = static_cast<int>(node.overlay);
  auto* row = new ObjectRow;
  row->object = node.object;
  row->setText(0, node.text.c_str());
  row->setIcon(0, node.swatch ? SwatchIcon(*node.swatch, overlay) : ObjectIcon(node.image, overlay));
  row->setToolTip(0, HintOf(node.overlay));
  if (Tree.CanRename(node.object.Get())) row->setFlags(row->flags() | Qt::ItemIsEditable);
  for (const TreeNode& child : node.children) row->addChild(RowOf(child));
  return row;
}

void TQvDataItemTree::ShowNodes() {
  {
    const QSignalBlocker notTheUser(this);
    const bool selectionIsNew = Tree.Selected() != ObjectOf(selectedItems().value(0));
    const int scrolled = verticalScrollBar()->value();
    clear();
    for (const TreeNode& root : Tree.Roots()) addTopLevelItem(RowOf(root));
    setAutoScroll(false);  // or selecting would open the groups above the selection
    for (QTreeWidgetItemIterator row(this); *row; ++row) {
      if ((*row)->childCount() > 0) (*row)->setExpanded(Tree.IsExpanded(ObjectOf(*row)));
      if (ObjectOf(*row) == Tree.Selected()) setCurrentItem(*row);
    }
    setAutoScroll(true);
    doItemsLayout();
    verticalScrollBar()->setValue(scrolled);
    if (selectionIsNew && currentItem()) scrollToItem(currentItem());
  }
  OnItemSelect();
}

// The new caption rebuilds the tree, which must wait until the editor has closed.
void TQvDataItemTree::CaptionEdited(const QTreeWidgetItem* row) {
  QTimer::singleShot(0, this, [this, group = Handle(ObjectOf(row)), text = row->text(0).toStdString()] {
    Tree.GroupEdited(group.Get(), text);
  });
}

void TQvDataItemTree::startDrag(Qt::DropActions) {
  if (!Tree.Selected()) return;
  auto* drag = new QDrag(this);
  drag->setMimeData(new DraggedObject(Tree.Selected()));
  drag->exec(Qt::CopyAction);
}

void TQvDataItemTree::dragEnterEvent(QDragEnterEvent* event) { event->setAccepted(DraggedObject::Of(*event)); }

void TQvDataItemTree::dragMoveEvent(QDragMoveEvent* event) {
  QTreeView::dragMoveEvent(event);  // scrolls at the edges
  event->setAccepted(Tree.CanDrop(DraggedObject::Of(*event), ObjectOf(itemAt(event->position().toPoint()))));
}

void TQvDataItemTree::dropEvent(QDropEvent* event) {
  stopAutoScroll();
  Tree.Drop(DraggedObject::Of(*event), ObjectOf(itemAt(event->position().toPoint())));
  event->accept();
}

void TQvDataItemTree::mouseDoubleClickEvent(QMouseEvent* event) {
  const bool onSelectedItem = Tree.SelectedItem() && ObjectOf(itemAt(event->pos())) == Tree.Selected();
  if (onSelectedItem && event->button() == Qt::LeftButton)
    Attempt(OnDblClick);
  else
    QTreeWidget::mouseDoubleClickEvent(event);
}

}  // namespace quorvel
