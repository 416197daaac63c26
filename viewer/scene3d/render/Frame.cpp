#include "viewer/scene3d/render/Frame.h"

namespace quorvel {

Frustum Frustum::OfPicture(QSize size) {
  const float longer = std::max(size.width(), size.height());
  const float x = 0.7f * size.width() / longer, y = 0.7f * size.height() / longer;
  return {-x, x, -y, y};
}

Frustum Frustum::Part(QSize size, QRect pixels) const {
  const auto x = [&](double column) -> float { return left + (right - left) * column / size.width(); };
  const auto y = [&](double row) -> float { return top + (bottom - top) * row / size.height(); };
  return {x(pixels.x()), x(pixels.x() + pixels.width()), y(pixels.y() + pixels.height()), y(pixels.y())};
}

std::optional<QVector3D> DepthPicture::UnprojectScreenPoint(int x, int y) const {
  if (!QRect({}, size).contains(x, y)) return std::nullopt;
  const double depth = depths[y * size.width() + x];
  if (depth >= 1) return std::nullopt;
  // Not by the inverse of the projection: in single precision that is off by more than a pick can bear.
  const float distance = Frustum::Far * Frustum::Near / (Frustum::Far - depth * (Frustum::Far - Frustum::Near));
  const Frustum pixel = frustum.Part(size, {x, y, 1, 1});
  const QVector3D ray((pixel.left + pixel.right) / 2, (pixel.bottom + pixel.top) / 2, -Frustum::Near);
  return modelView.inverted().map(ray * (distance / Frustum::Near));
}

}  // namespace quorvel
