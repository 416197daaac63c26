#pragma once

#include <QtWidgets>
#include <functional>

#include "databasemanager/editors/PanelDrawing.h"
#include "databasemanager/items/DataItem.h"

namespace quorvel {

// Paints the drawing of a layered item and takes items of one kind that are dropped onto its layers.
class LayerPanel : public QWidget {
 public:
  // The layers under a drag and under the mouse are -1 when there is none.
  using Draw = std::function<PanelDrawing(PanelSize size, int dropTarget, int underMouse)>;
  using Drop = std::function<void(int layer, tQuorDataItem& item)>;

  LayerPanel(const char* name, QSize smallest, Draw draw, tQvCollectionID takes, Drop drop);

  PanelDrawing Drawing() const;

 private:
  tQuorDataItem* Dragged(const QDropEvent& event) const;
  int LayerAt(QPointF point) const;
  void Mark(int dropTarget, int underMouse);

  void paintEvent(QPaintEvent*) override;
  void mouseMoveEvent(QMouseEvent* event) override { Mark(-1, LayerAt(event->position())); }
  void leaveEvent(QEvent*) override { Mark(-1, -1); }
  void dragEnterEvent(QDragEnterEvent* event) override { event->setAccepted(Dragged(*event)); }
  void dragMoveEvent(QDragMoveEvent* event) override;
  void dragLeaveEvent(QDragLeaveEvent*) override { Mark(-1, -1); }
  void dropEvent(QDropEvent* event) override;

  Draw draw_;
  tQvCollectionID takes_;
  Drop drop_;
  int dropTarget_ = -1, underMouse_ = -1;
};

}  // namespace quorvel
