// The map on a printer, in a metafile and on the clipboard.

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/map2d/metafile/MetafileDevice.h"
#include "viewer/map2d/page/PageCanvas.h"
#include "viewer/scene3d/render/BitmapRender.h"

namespace quorvel {
namespace {

// On the screen the scene has a panel of its own. Everywhere else it is a picture in the page's frame.
void PlotWithScene(TVistrelMap& map, QPaintDevice& device, const QSizeF& pixels) {
  PageCanvas page(map.Maplayout, device, pixels);
  map.PlotMap();
  if (!map.is3DMode) return;
  const TMapRect frame = map.Maplayout.ViewFrame;
  RenderHighResBitmap({.width = frame.x2 - frame.x1 - 2, .height = frame.y2 - frame.y1 - 2});
  page->StretchDraw({frame.x1 + 2, frame.y1 + 2, frame.x2 - 2, frame.y2 - 2}, Render3DBitmap);
}

std::string MetafileOf(TVistrelMap& map, MetafileKind kind) {
  MetafileDevice device(kind);
  PlotWithScene(map, device, {MapPageWidth, MapPageHeight});
  return device.Finish();
}

}  // namespace

void TVistrelMap::printmap(QPaintDevice& printer, int sc) {
  const QSizeF whole =
      QSizeF(MapPageWidth, MapPageHeight).scaled(printer.width(), printer.height(), Qt::KeepAspectRatio);
  PlotWithScene(*this, printer, whole * (sc < 1 ? 1 : sc / 100.0));
}

void TVistrelMap::maptoWMF(const std::string& name) {
  const bool plain = EqualsIgnoringCase(ExtensionOf(name), ".WMF");
  WriteFileBytes(name, MetafileOf(*this, plain ? MetafileKind::Plain : MetafileKind::Enhanced));
}

void TVistrelMap::maptoCLP() {
  QImage picture(MapPageWidth, MapPageHeight, QImage::Format_RGB32);  // for programs that take no metafile
  picture.fill(Qt::white);
  PlotWithScene(*this, picture, picture.size());
  auto content = std::make_unique<QMimeData>();
  content->setData("image/x-wmf", QByteArray::fromStdString(MetafileOf(*this, MetafileKind::Plain)));
  content->setImageData(picture);
  QGuiApplication::clipboard()->setMimeData(content.release());
}

}  // namespace quorvel
