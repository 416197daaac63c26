#include "viewer/shell/mapcontrol/dialogs/ColorRows.h"

namespace quorvel {
namespace {

constexpr int Top = 10, RowPitch = 15, RowHeight = 13, Width = 190;

QColor ColorOf(const TPalentry& entry) { return {entry.Red & 0xFF, entry.Green & 0xFF, entry.Blue & 0xFF}; }

}  // namespace

ColorRows::ColorRows(const char* name, ColorMixer& mixer, ColorPlace first) : mixer_(mixer), first_(first) {
  setObjectName(name);
  Refresh();
}

int ColorRows::RowCount() const {
  return first_.area == ColorPlace::Sets ? ColorMixer::SetSize : mixer_.globalColorPot.nrColors;
}

void ColorRows::Refresh() {
  setMinimumSize(Width, first_.area == ColorPlace::Mixer ? 44 : RowCount() * RowPitch + 2 * Top);
  update();
}

ColorPlace ColorRows::PlaceAt(int y) const {
  if (first_.area == ColorPlace::Mixer) return first_;
  const int last = first_.area == ColorPlace::Sets ? RowCount() - 1 : RowCount();
  return {first_.area, first_.index + std::clamp((y - Top) / RowPitch, 0, last)};
}

void ColorRows::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  painter.setPen(palette().color(QPalette::Mid));
  if (first_.area == ColorPlace::Mixer) {
    painter.setBrush(ColorOf(ColorMixer::Mixtopf));
    return painter.drawRect(rect().adjusted(0, 0, -1, -1));
  }
  const bool inSets = first_.area == ColorPlace::Sets;
  const int selected = inSets ? ColorMixer::SelectedColor : ColorMixer::SelectedColorBucket;
  for (int row = 0; row < RowCount(); ++row) {
    const TPalentry& entry = (inSets ? mixer_.Palette : mixer_.globalColorPot).Colors[first_.index + row];
    const QRect line(1, Top + row * RowPitch, width() - 3, RowHeight);
    if (first_.index + row == selected) painter.fillRect(line.adjusted(0, -1, 0, 2), palette().midlight());
    painter.setPen(palette().color(QPalette::Mid));
    painter.setBrush(ColorOf(entry));
    painter.drawRect(10, line.top(), 40, RowHeight - 1);
    painter.setPen(palette().color(QPalette::Text));
    painter.drawText(line.adjusted(56, -2, 0, 2), Qt::AlignVCenter, QString(entry.Colorname.c_str()).trimmed());
  }
}

void ColorRows::mousePressEvent(QMouseEvent* event) {
  pressedAt_ = event->pos();
  keep_original = event->modifiers().testFlag(Qt::ShiftModifier);
  mixer_.Select(PlaceAt(pressedAt_.y()));
  OnChange();
  if (event->button() == Qt::RightButton && mixer_.Selected()) OnMenu(event->globalPosition().toPoint());
}

// The place under the mouse, if it takes the dragged colour.
std::optional<ColorPlace> ColorRows::DropPlace(const QMouseEvent& event) const {
  const QPoint inWindow = mapTo(window(), event.pos());
  auto* target = dynamic_cast<ColorRows*>(window()->childAt(inWindow));
  if (!target) return {};
  const ColorPlace onto = target->PlaceAt(target->mapFrom(window(), inWindow).y());
  return mixer_.Accepts(PlaceAt(pressedAt_.y()), onto) ? std::optional(onto) : std::nullopt;
}

void ColorRows::mouseMoveEvent(QMouseEvent* event) {
  if (!event->buttons().testFlag(Qt::LeftButton)) return;
  dragging_ = dragging_ || (event->pos() - pressedAt_).manhattanLength() >= QApplication::startDragDistance();
  if (!dragging_) return;
  setCursor(!DropPlace(*event) ? Qt::ForbiddenCursor : keep_original ? Qt::DragCopyCursor : Qt::DragMoveCursor);
}

void ColorRows::mouseReleaseEvent(QMouseEvent* event) {
  unsetCursor();
  const auto onto = DropPlace(*event);
  if (!std::exchange(dragging_, false) || !onto) return;
  mixer_.Drop(PlaceAt(pressedAt_.y()), *onto, keep_original);
  OnChange();
}

}  // namespace quorvel
