#include "viewer/scene3d/render/BitmapRender.h"

#include <QBuffer>
#include <QPainter>
#include <stdexcept>

#include "common/system/Files.h"
#include "common/text/Numbers.h"
#include "viewer/base/MapBitmap.h"
#include "viewer/scene3d/render/Picking.h"
#include "viewer/scene3d/render/Renderer.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {
namespace {

constexpr int TileSize = 500;
constexpr int TileMargin = 8;  // rendered and dropped: a wide line ends where its middle leaves the picture
constexpr long long MostPixels = 400'000'000;

// Where tile n begins, along a side of that many pixels.
int TileStart(int n, int pixels) { return RoundToWhole(static_cast<double>(n) * pixels / (pixels / TileSize + 1)); }

std::vector<QRect> Tiles(QSize size) {
  const int width = size.width(), height = size.height();
  std::vector<QRect> tiles;
  for (int column = 0; column <= width / TileSize; ++column)
    for (int row = 0; row <= height / TileSize; ++row)  // from the bottom
      tiles.emplace_back(QPoint(TileStart(column, width), height - TileStart(row + 1, height)),
                         QPoint(TileStart(column + 1, width) - 1, height - TileStart(row, height) - 1));
  return tiles;
}

}  // namespace

void Copy3DViewToBitmap(bool stretchToMap) {
  PickedWallKind = NothingPicked;
  Render3DView();
  Render3DBitmap = View3DImage;
  if (!stretchToMap || MapBitmap.isNull()) return;

  const TMapRect frame = Scene().Maplayout3D.Layout2DContext->ViewFrame;
  const QSizeF page = MapBitmap.deviceIndependentSize();
  QPainter painter(&MapBitmap);
  painter.setRenderHint(QPainter::SmoothPixmapTransform);
  painter.scale(page.width() / MapPageWidth, page.height() / MapPageHeight);
  painter.drawImage(QRectF(frame.x1 + 3, frame.y1 + 3, frame.x2 - frame.x1 - 6, frame.y2 - frame.y1 - 6),
                    Render3DBitmap);
}

void RenderHighResBitmap(const tExport3DBMPOptions& options) {
  const QSize size(options.width, options.height);
  if (size.isEmpty()) throw std::runtime_error("Width and height of the image must be numbers above 0.");
  QImage picture = 1LL * size.width() * size.height() <= MostPixels ? QImage(size, QImage::Format_RGB32) : QImage();
  if (picture.isNull()) throw std::runtime_error("The image is too large.");
  picture.fill(Qt::black);

  Renderer& renderer = SceneRenderer();
  PickedWallKind = NothingPicked;
  const Frame frame = ComposeFrame();  // one for all tiles, or moving particles would tear
  for (const QRect& tile : Tiles(size)) {
    const QRect padded = tile + QMargins(TileMargin, TileMargin, TileMargin, TileMargin);
    const QImage part = renderer.Render(frame, padded.size(), Frustum::OfPicture(size).Part(size, padded));
    for (int row = 0; row < tile.height(); ++row)
      std::copy_n(reinterpret_cast<const QRgb*>(part.scanLine(TileMargin + row)) + TileMargin, tile.width(),
                  reinterpret_cast<QRgb*>(picture.scanLine(tile.y() + row)) + tile.x());
    if (options.Preview) options.Preview(picture);
  }
  Render3DBitmap = std::move(picture);
  Render3DView();
}

void Render3DToBitmap(const tExport3DBMPOptions& options) {
  if (!Scene().is3DMode)
    throw std::runtime_error("The map is not a 3D map. Nothing was written to " + options.filename);
  RenderHighResBitmap(options);
  SaveBitmap(Render3DBitmap, options.filename);
}

void SaveBitmap(const QImage& picture, const std::string& filename) {
  QBuffer bytes;
  if (!picture.save(&bytes, "BMP")) throw std::runtime_error("There is no picture to write to " + filename);
  WriteFileBytes(filename, {bytes.data().data(), static_cast<std::size_t>(bytes.size())});
}

}  // namespace quorvel
