#pragma once

#include <QPainter>
#include <memory>
#include <string>

namespace quorvel {

// The drawing of a Windows metafile, or a picture of pixels in its place.
class MetafilePicture {
 public:
  virtual ~MetafilePicture() = default;

  // Stretches its whole frame, empty margins included, into the target.
  virtual void Draw(QPainter& painter, const QRectF& target) const = 0;
  virtual QSize Size() const = 0;  // of its frame, in pixels
};

// An enhanced or a plain metafile, or a PNG, JPEG or GIF picture, whatever its name. Raises std::runtime_error when it
// is none of these, or damaged.
std::shared_ptr<const MetafilePicture> LoadMetafile(const std::string& filename);

}  // namespace quorvel
