#include "viewer/shell/MapPicture.h"

#include "common/text/Numbers.h"
#include "viewer/base/MapBitmap.h"

namespace quorvel {

QSize MapPictureSize() {
  return {int(RoundToWhole(MapPageWidth / ZoomFactor)), int(RoundToWhole(MapPageHeight / ZoomFactor))};
}

void DrawMapPicture(TVistrelMap& map, double pixelRatio) {
  map.SizeArrays();
  QImage picture(MapPictureSize() * pixelRatio, QImage::Format_RGB32);
  if (picture.isNull()) throw std::runtime_error("There is not enough memory for the map at this zoom.");
  map.PlotOn(picture);
  picture.setDevicePixelRatio(pixelRatio);
  MapBitmap = std::move(picture);
}

}  // namespace quorvel
