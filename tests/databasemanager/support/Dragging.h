#pragma once

#include "databasemanager/views/ItemTreeView.h"

namespace quorvel {

// Drags an object out of a tree and lets it go over a point of a widget. False when it is refused there.
inline bool DragOnto(QWidget& widget, QPoint at, tDisplayItem* object) {
  const DraggedObject dragged(object);
  QDragEnterEvent enter(at, Qt::CopyAction, &dragged, Qt::LeftButton, {});
  QDragMoveEvent move(at, Qt::CopyAction, &dragged, Qt::LeftButton, {});
  QDropEvent drop(at, Qt::CopyAction, &dragged, Qt::LeftButton, {});
  QDragLeaveEvent leave;
  QApplication::sendEvent(&widget, &enter);
  if (!enter.isAccepted()) return false;
  QApplication::sendEvent(&widget, &move);
  QApplication::sendEvent(&widget, move.isAccepted() ? static_cast<QEvent*>(&drop) : &leave);
  return move.isAccepted();
}

}  // namespace quorvel
