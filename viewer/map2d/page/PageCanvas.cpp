#include "viewer/map2d/page/PageCanvas.h"

#include <stdexcept>

namespace quorvel {

PageCanvas::PageCanvas(TMapLayout& layout, QPaintDevice& device)
    : PageCanvas(layout, device, QSizeF(device.width(), device.height()) / device.devicePixelRatio()) {}

PageCanvas::PageCanvas(TMapLayout& layout, QPaintDevice& device, const QSizeF& pixels)
    : layout_(layout), outer_(layout.mycanvas) {
  if (!painter_.begin(&device)) throw std::runtime_error("The map can't be drawn on this device.");
  painter_.scale(pixels.width() / MapPageWidth, pixels.height() / MapPageHeight);
  layout_.mycanvas = &canvas_.emplace(painter_);
}

}  // namespace quorvel
