#include "viewer/document/files/FormatParts.h"

#include <cmath>

#include "common/system/Paths.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {

std::ifstream OpenMapFile(const std::string& name) {
  return std::ifstream(FileExists(name) ? ExistingPath(name) : "", std::ios::binary);
}

QImage WhitePreview() {
  QImage picture(PreviewWidth, PreviewHeight, QImage::Format_RGB32);
  picture.fill(Qt::white);
  return picture;
}

void TransferPixels(RecordStream& stream, QImage& picture, double width, double height) {
  if (width < 0 || height < 0) throw StreamReadError();
  if (width == 0 || height == 0) return;
  stream.Expect(2 * width * height);
  if (stream.Reading()) picture = QImage(static_cast<int>(width), static_cast<int>(height), QImage::Format_RGB32);
  for (int x = 0; x < picture.width(); ++x)
    for (int y = 0; y < picture.height(); ++y)
      picture.setPixelColor(x, y, ToQColor(stream.Value(stream.Reading() ? 0 : FromRgb(picture.pixel(x, y)))));
}

void TransferDescription(RecordStream& stream, std::vector<std::string>& lines) {
  const int count = stream.Count(lines.size(), 2);
  lines.resize(std::min(count, TVistrelMap::MaxDescriptionLines));
  stream.Table(lines, count, [&](std::string& line) { stream.Style(line); });
}

void SetDescription(TVistrelMap& map, const std::vector<std::string>& lines) {
  map.MapDescription = {};
  std::ranges::copy(lines, map.MapDescription.begin());
  map.MapDescriptionLines = lines.size();
}

void Empty2DLayers(TVistrelMap& map) {
  map.setLength2D(MapGridsX, MapGridsY);
  map.Clear2DData();
}

void Empty3DLayers(TVistrelMap& map) {
  map.Release3DArrays();
  if (!map.is3DMode) return;
  map.Clear3DData();
  map.setLength3D(MapGridsX, MapGridsY, MapGridsZ);
}

LoadGuard::~LoadGuard() {
  map_.SizeArrays();
  for (std::vector<float>* sizes : {&map_.Maplayout.xspacing, &map_.Maplayout.yspacing, &map_.Maplayout3D.zspacing})
    for (float& size : *sizes)
      if (!std::isfinite(size)) size = 1;
  Recompile3D = true;
}

}  // namespace quorvel
