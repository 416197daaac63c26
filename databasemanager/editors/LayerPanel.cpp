#include "databasemanager/editors/LayerPanel.h"

#include "databasemanager/views/ItemTreeView.h"
#include "windows/Theme.h"

namespace quorvel {

namespace {

void Paint(QPainter& painter, const QPalette& palette, const PanelBox& box) {
  if (box.rect.Width() < 1 || box.rect.Height() < 1) return;
  const QRect rect(box.rect.Left, box.rect.Top, box.rect.Width(), box.rect.Height());
  if (box.hatched) painter.fillRect(rect, palette.highlight());
  if (box.fill)
    painter.fillRect(rect, QBrush(ToQColor(*box.fill), box.hatched ? Qt::DiagCrossPattern : Qt::SolidPattern));
  painter.setPen(palette.text().color());
  if (box.framed) painter.drawRect(rect.adjusted(0, 0, -1, -1));
}

void Paint(QPainter& painter, const QPalette& palette, const PanelLine& line) {
  painter.setPen(line.dotted ? QPen(palette.shadow(), 1, Qt::DotLine) : QPen(palette.text(), 1));
  painter.drawLine(line.x1, line.y1, line.x2, line.y2);
}

void Paint(QPainter& painter, const QPalette& palette, const PanelLabel& label) {
  const QFontMetrics metrics = painter.fontMetrics();
  QString text = label.text.c_str();
  if (label.widest > 0) text = metrics.elidedText(text, Qt::ElideRight, label.widest);
  const QSize size(metrics.horizontalAdvance(text) + 2, metrics.height());
  const QRect rect(QPoint(-size.width() * label.across / 2, -size.height() * label.down / 2), size);
  painter.save();
  painter.translate(label.x, label.y);
  if (label.upwards) painter.rotate(-90);
  if (label.ground || !label.ink) painter.fillRect(rect, label.ground ? ToQColor(*label.ground) : palette.base());
  painter.setPen(label.ink ? ToQColor(*label.ink) : palette.text().color());
  painter.drawText(rect, Qt::AlignCenter, text);
  painter.restore();
}

}  // namespace

LayerPanel::LayerPanel(const char* name, QSize smallest, Draw draw, tQvCollectionID takes, Drop drop)
    : draw_(std::move(draw)), takes_(takes), drop_(std::move(drop)) {
  setObjectName(name);
  setMinimumSize(smallest);
  setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  setAcceptDrops(true);
  setMouseTracking(true);
  QFont small = font();
  small.setPointSizeF(small.pointSizeF() * 0.85);
  setFont(small);
}

PanelDrawing LayerPanel::Drawing() const {
  return draw_({width(), height(), fontMetrics().height()}, dropTarget_, underMouse_);
}

tQuorDataItem* LayerPanel::Dragged(const QDropEvent& event) const {
  auto* item = dynamic_cast<tQuorDataItem*>(DraggedObject::Of(event));
  return item && item->Kind().ID == takes_ ? item : nullptr;
}

int LayerPanel::LayerAt(QPointF point) const { return Drawing().LayerAt(point.x(), point.y()); }

void LayerPanel::Mark(int dropTarget, int underMouse) {
  dropTarget_ = dropTarget;
  underMouse_ = underMouse;
  update();
}

void LayerPanel::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  painter.fillRect(rect(), palette().base());
  const PanelDrawing drawing = Drawing();
  for (const PanelBox& box : drawing.boxes) Paint(painter, palette(), box);
  for (const PanelLine& line : drawing.lines) Paint(painter, palette(), line);
  for (const PanelLabel& label : drawing.labels) Paint(painter, palette(), label);
  painter.setPen(palette().mid().color());
  painter.drawRect(rect().adjusted(0, 0, -1, -1));
}

void LayerPanel::dragMoveEvent(QDragMoveEvent* event) {
  Mark(LayerAt(event->position()), -1);
  event->setAccepted(Dragged(*event) && dropTarget_ >= 0);
}

void LayerPanel::dropEvent(QDropEvent* event) {
  const int layer = LayerAt(event->position());
  if (Dragged(*event) && layer >= 0) drop_(layer, *Dragged(*event));
  Mark(-1, -1);
  event->accept();
}

}  // namespace quorvel
