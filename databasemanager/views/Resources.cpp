#include "databasemanager/views/Resources.h"

#include <QtWidgets>

#include "windows/Theme.h"

namespace quorvel {

namespace {

constexpr const char* Images[] = {
    "database",              // a node
    "folder2",               // a group
    "square-half",           // soils
    "tree",                  // plants
    "boxes",                 // materials
    "layers",                // profiles
    "box-seam",              // the package
    "bricks",                // walls
    "cloud-haze2",           // sources
    "flower3",               // greenings
    "geo-alt",               // locations
    "briefcase",             // a project
    "eye-slash",             // the marks: hidden
    "person",                // the user's
    "clipboard",             // the clipboard's
    "exclamation-triangle",  // incomplete
    "briefcase",             // the project's
};

void PaintPatch(QPainter& painter, const QRect& area, const QColor& colour) {
  painter.fillRect(area, qApp->palette().shadow());
  painter.fillRect(area.adjusted(1, 1, -1, -1), colour);
}

// Drawn when it is shown: a tree makes thousands of icons of which few come into sight.
class MarkedIcon : public QIconEngine {
 public:
  MarkedIcon(int image, QColor swatch, int overlay) : image_(image), swatch_(swatch), overlay_(overlay) {}
  QIconEngine* clone() const override { return new MarkedIcon(image_, swatch_, overlay_); }

  void paint(QPainter* painter, const QRect& area, QIcon::Mode mode, QIcon::State) override {
    const int side = area.height(), mark = side * 3 / 4;
    const QRect picture(area.right() + 1 - side, area.top(), side, side);
    if (swatch_.isValid()) {
      PaintPatch(*painter, picture.adjusted(1, 1, -1, -1), swatch_);
    } else {
      Icon(Images[image_]).paint(painter, picture, Qt::AlignCenter, mode);
    }
    if (overlay_ < 0) return;
    const QRect beside(area.left(), area.top() + (side - mark) / 2, mark, mark);
    Icon(Images[FirstOverlayImage + overlay_]).paint(painter, beside, Qt::AlignCenter, mode);
  }

 private:
  int image_;
  QColor swatch_;
  int overlay_;
};

}  // namespace

const char* DatabaseObjectImage(int index) { return Images[index]; }

QIcon ObjectIcon(int image, int overlay) { return QIcon(new MarkedIcon(image, {}, overlay)); }
QIcon SwatchIcon(int colour, int overlay) { return QIcon(new MarkedIcon(0, ToQColor(colour), overlay)); }

QPixmap ColourPatch(int colour, QSize size) {
  QPixmap patch(size);
  QPainter painter(&patch);
  PaintPatch(painter, patch.rect(), ToQColor(colour));
  return patch;
}

}  // namespace quorvel
