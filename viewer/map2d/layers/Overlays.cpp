#include "viewer/map2d/layers/Overlays.h"

#include <vector>

#include "common/system/FileSearch.h"
#include "viewer/map2d/metafile/MetafilePicture.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {

void TMarkuplayer::Drawlayer() {
  if (!Layout.Showgrids) return;
  Layout.mycanvas->Pen = {};
  std::vector<QLineF> crosses;
  for (int i = 0; i < Layout.x_grids; ++i) {
    crosses.clear();
    for (int j = 0; j < Layout.y_grids; ++j) {
      const int x = Layout._xc[i], y = Layout._yc[j];
      crosses.emplace_back(x - 4, y, x + 4, y);
      crosses.emplace_back(x, y - 4, x, y + 4);
    }
    Layout.mycanvas->Lines(crosses);
  }
}

void TWMFlayer::ResetLayerSettings() {
  DeleteWMFFile();
  WMFName.clear();
  wmf_top = wmf_bottom = wmf_left = wmf_right = wmf_orgx = wmf_orgy = 0;
  DrawWMFFirst = Visible = false;
}

void TWMFlayer::AssignWMFFile(const std::string& filename) {
  if (IsRegularFile(filename)) {
    overlayWMF = LoadMetafile(filename);
    WMFpresent = true;
  }
  WMFName = filename;
}

void TWMFlayer::DeleteWMFFile() {
  if (WMFpresent) WMFName.clear();
  WMFpresent = false;
  overlayWMF.reset();
}

void TWMFlayer::DrawLayer() {
  if (!Visible || !overlayWMF) return;
  Canvas& canvas = *Layout.mycanvas;
  const TMapRect& core = Layout.MapCore;
  const QRectF picture = QRectF(QPointF(core.x1, core.y1), QPointF(core.x2, core.y2))
                             .adjusted(-double(wmf_left), -double(wmf_top), wmf_right, wmf_bottom)
                             .translated(wmf_orgx, wmf_orgy);
  overlayWMF->Draw(canvas.Painter(), picture);

  // White over all of it that lies outside the core.
  const QRectF outer = picture.adjusted(-2, -2, 2, 2);
  const PenMode mode = std::exchange(canvas.Mode, PenMode::Copy);
  for (const QRectF& margin : {QRectF(outer.topLeft(), QPointF(core.x1 + 2, outer.bottom())),
                               QRectF(outer.topLeft(), QPointF(outer.right(), core.y1 + 2)),
                               QRectF(QPointF(core.x2 - 2, outer.top()), outer.bottomRight()),
                               QRectF(QPointF(outer.left(), core.y2 - 2), outer.bottomRight())})
    if (margin.isValid()) canvas.Mark(margin, clWhite);
  canvas.Mode = mode;
}

}  // namespace quorvel
