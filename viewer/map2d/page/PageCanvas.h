#pragma once

#include <optional>

#include "viewer/map2d/page/Canvas.h"
#include "viewer/map2d/page/MapLayout.h"

namespace quorvel {

// The logical page on a picture, a printer or a metafile. As long as it lives it is the layout's mycanvas.
class PageCanvas {
 public:
  PageCanvas(TMapLayout& layout, QPaintDevice& device);                        // the page fills the device
  PageCanvas(TMapLayout& layout, QPaintDevice& device, const QSizeF& pixels);  // it takes so much, from the upper left
  ~PageCanvas() { layout_.mycanvas = outer_; }

  Canvas* operator->() { return &*canvas_; }

 private:
  TMapLayout& layout_;
  Canvas* outer_;
  QPainter painter_;
  std::optional<Canvas> canvas_;
};

}  // namespace quorvel
