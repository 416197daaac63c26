#pragma once

#include <QPaintDevice>
#include <memory>
#include <string>

#include "viewer/map2d/metafile/MetafileRecords.h"

namespace quorvel {

// A metafile to paint on, one pixel for each unit of the page. Letters and dashes become outlines, so that the picture
// looks the same wherever it is shown.
class MetafileDevice : public QPaintDevice {
 public:
  explicit MetafileDevice(MetafileKind kind);
  ~MetafileDevice() override;

  std::string Finish();  // the bytes of the file, once the painter has ended

  QPaintEngine* paintEngine() const override;

 private:
  class Engine;
  int metric(PaintDeviceMetric metric) const override;

  std::unique_ptr<Engine> engine_;
};

}  // namespace quorvel
