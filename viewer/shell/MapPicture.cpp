#include "viewer/shell/MapPicture.h"

#include "common/text/Numbers.h"

namespace quorvel {

QSize MapPictureSize(float zoom) {
  return {int(RoundToWhole(MapPageWidth / zoom)), int(RoundToWhole(MapPageHeight / zoom))};
}

float ZoomToFit(QSize room) {
  const auto fits = [&](QSize page) { return page.width() <= room.width() && page.height() <= room.height(); };
  float zoom = StartZoomFactor;
  while (zoom < LargestZoomFactor && !fits(MapPictureSize(zoom))) zoom += ZoomStep;
  return zoom;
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
