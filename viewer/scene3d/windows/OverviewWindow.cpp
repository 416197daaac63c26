#include "viewer/scene3d/windows/OverviewWindow.h"

#include "viewer/scene3d/Scene3D.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {
namespace {

// In metres of the scene.
QList<QRectF> Footprints(const TSpeciallayer3D& specials) {
  const TMapLayout3D& layout = *specials.Layout3D;
  QList<QRectF> footprints;
  for (int i = 0; i + 1 < std::ssize(layout.absX); ++i)
    for (int j = 0; j + 1 < std::ssize(layout.absY); ++j) {
      int k = 0;
      while (k < layout.z_grids && specials.At(i, j, k) != BuildingCode3D) ++k;
      if (k == layout.z_grids) continue;
      footprints.emplace_back(QPointF(layout.halfx + layout.absX[i], layout.halfy + layout.absY[j]),
                              QPointF(layout.halfx + layout.absX[i + 1], layout.halfy + layout.absY[j + 1]));
    }
  return footprints;
}

// A cone that starts at the viewer and fades out.
void DrawCameraMarker(QPainter& painter, const TCameraPosition& camera) {
  QLinearGradient fading(0, 0, 0, 200);
  fading.setColorAt(0, Qt::red);
  fading.setColorAt(1, QColor::fromRgbF(1, 0, 0, 0.1f));
  painter.save();
  painter.translate(camera.ViewerPosx, camera.ViewerPosy);
  painter.rotate(-camera.horizontal);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(Qt::NoPen);
  painter.setBrush(fading);
  painter.drawPolygon(QPolygonF({{0, 0}, {100, 200}, {-100, 200}}));
  painter.restore();
}

}  // namespace

class TfrmOverViewMap::Plan : public QWidget {
 public:
  QList<QRectF> footprints;

 private:
  void paintEvent(QPaintEvent*) override {
    const TMapLayout3D& layout = Scene().Maplayout3D;
    QPainter painter(this);
    painter.fillRect(rect(), Qt::white);

    // What an eye with a field of view of 45 degrees sees from that high above the middle.
    const double eyeHeight = 1.25 * std::max({layout.maxdx, layout.maxdy, 0.001f});
    const double pixelsPerMetre = height() / (2 * eyeHeight * std::tan(qDegreesToRadians(45.0 / 2)));
    painter.translate(QRectF(rect()).center());
    painter.scale(pixelsPerMetre, -pixelsPerMetre);

    DrawCameraMarker(painter, layout.Camera.Position);  // first: it can be larger than the whole area
    for (const QRectF& cell : footprints) painter.fillRect(cell, QColor::fromRgbF(0.3f, 0.3f, 0.3f));
    painter.setPen(QPen(Qt::black, 0));
    painter.drawRect(QRectF(layout.halfx, layout.halfy, layout.maxdx, layout.maxdy));
  }
};

TfrmOverViewMap::TfrmOverViewMap(QWidget* owner)
    : ToolWindow("TfrmOverViewMap", "Overview", owner), mappanel(Named("mappanel", new Plan)) {
  setAttribute(Qt::WA_ShowWithoutActivating);
  SetContent({Growing(mappanel)}, {NoButton, NoButton}, {410, 354});
  layout()->setContentsMargins({});
}

void TfrmOverViewMap::mapdraw(bool rebuild) {
  SceneCamera().UpdateCameralocation();
  if (rebuild) mappanel->footprints = Footprints(Scene().Special3D);
  mappanel->repaint();
}

void TfrmOverViewMap::showEvent(QShowEvent* event) {
  ToolWindow::showEvent(event);
  Render3DView();  // brings the layout's bounds up to date
  mapdraw(true);
}

}  // namespace quorvel
