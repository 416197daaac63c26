#pragma once

#include <QtWidgets>
#include <functional>

#include "viewer/shell/mapcontrol/dialogs/ColorMixer.h"

namespace quorvel {

// A place of the colour mixer on the screen: one of the two sets or the collection, a row for each colour, or the mixed
// colour alone. Colours are dragged from one such widget to another.
class ColorRows : public QWidget {
 public:
  ColorRows(const char* name, ColorMixer& mixer, ColorPlace first);

  void Refresh();
  ColorPlace PlaceAt(int y) const;  // for the collection also beyond its last colour

  std::function<void()> OnChange = [] {};
  std::function<void(QPoint screenPosition)> OnMenu = [](QPoint) {};

 private:
  int RowCount() const;
  std::optional<ColorPlace> DropPlace(const QMouseEvent& event) const;
  void paintEvent(QPaintEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;

  ColorMixer& mixer_;
  const ColorPlace first_;
  QPoint pressedAt_;
  bool dragging_ = false, keep_original = false;
};

}  // namespace quorvel
