#pragma once

#include <QtWidgets>
#include <functional>

#include "databasemanager/views/ItemTree.h"

namespace quorvel {

// What is dragged out of an item tree. It never leaves the program.
class DraggedObject : public QMimeData {
 public:
  explicit DraggedObject(tDisplayItem* object);
  static tDisplayItem* Of(const QDropEvent& event);  // none when the drag comes from elsewhere

 private:
  Handle<tDisplayItem> object_;
};

// Shows an ItemTree, renames its groups in place and lets its objects be dragged.
class TQvDataItemTree : public QTreeWidget {
 public:
  TQvDataItemTree(TQvDatabase& database, tQvCollectionID kind, const ItemTree::Options& options);

  ItemTree Tree;

  void FullExpand();
  void EditSelectedGroup();  // its caption, where that is allowed

  std::function<void()> OnItemSelect = [] {};  // also after every rebuild, and when nothing is selected
  std::function<void()> OnDblClick = [] {};    // on an item

 private:
  void CaptionEdited(const QTreeWidgetItem* row);
  void ShowNodes();
  QTreeWidgetItem* RowOf(const TreeNode& node);

  void startDrag(Qt::DropActions) override;
  void dragEnterEvent(QDragEnterEvent* event) override;
  void dragMoveEvent(QDragMoveEvent* event) override;
  void dropEvent(QDropEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;
};

}  // namespace quorvel
