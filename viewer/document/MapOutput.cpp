// The map on a printer, in a metafile and on the clipboard.

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/map2d/metafile/MetafileDevice.h"
#include "viewer/map2d/page/PageCanvas.h"

namespace quorvel {
namespace {

void PlotForPaper(TVistrelMap& map, QPaintDevice& device, const QSizeF& pixels) {
  const PageCanvas page(map.Maplayout, device, pixels);
  map.PlotMap(TVistrelMap::SceneDetail::ForPaper);
}

std::string MetafileOf(TVistrelMap& map, MetafileKind kind) {
  MetafileDevice device(kind);
  PlotForPaper(map, device, {MapPageWidth, MapPageHeight});
  return device.Finish();
}

}  // namespace

void TVistrelMap::printmap(QPaintDevice& printer, int sc) {
  const QSizeF whole =
      QSizeF(MapPageWidth, MapPageHeight).scaled(printer.width(), printer.height(), Qt::KeepAspectRatio);
  PlotForPaper(*this, printer, whole * (sc < 1 ? 1 : sc / 100.0));
}

void TVistrelMap::maptoWMF(const std::string& name) {
  const bool plain = HasExtension(name, ".WMF");
  WriteFileBytes(name, MetafileOf(*this, plain ? MetafileKind::Plain : MetafileKind::Enhanced));
}

void TVistrelMap::maptoCLP() {
  QImage picture(MapPageWidth, MapPageHeight, QImage::Format_RGB32);  // for programs that take no metafile
  picture.fill(Qt::white);
  PlotForPaper(*this, picture, picture.size());
  auto content = std::make_unique<QMimeData>();
  content->setData("image/x-wmf", QByteArray::fromStdString(MetafileOf(*this, MetafileKind::Plain)));
  content->setImageData(picture);
  QGuiApplication::clipboard()->setMimeData(content.release());
}

}  // namespace quorvel
