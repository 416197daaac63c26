#pragma once

#include <string>

#include "viewer/map2d/metafile/MetafilePicture.h"

namespace quorvel {

// Plays the common records of a WMF file: lines, shapes, texts and bitmaps. It passes over all others.
class PlainMetafile : public MetafilePicture {
 public:
  explicit PlainMetafile(std::string bytes);  // raises std::runtime_error when they are no whole metafile

  void Draw(QPainter& painter, const QRectF& target) const override;
  QSize Size() const override { return size_; }

 private:
  std::string bytes_;
  QSize size_;
};

}  // namespace quorvel
