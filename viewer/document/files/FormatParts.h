#pragma once

#include <QImage>
#include <fstream>
#include <string>
#include <vector>

#include "viewer/document/VistrelMap.h"
#include "viewer/document/files/RecordStream.h"

namespace quorvel {

// What the readers of both formats share.

inline constexpr int PreviewWidth = MapPageWidth / 10, PreviewHeight = MapPageHeight / 10;

std::ifstream OpenMapFile(const std::string& name);  // not good() when there is no such file

QImage WhitePreview();
// Its colours, column by column. A reader gets a picture of that size.
void TransferPixels(RecordStream& stream, QImage& picture, double width, double height);

void TransferDescription(RecordStream& stream, std::vector<std::string>& lines);
void SetDescription(TVistrelMap& map, const std::vector<std::string>& lines);

// Sizes the layers of a map that is being loaded to its grid, and empties them.
void Empty2DLayers(TVistrelMap& map);
void Empty3DLayers(TVistrelMap& map);  // those of a 2D map take no memory

// However a load ends, the map is left with arrays that fit its grid, and with cells whose sizes are numbers.
class LoadGuard {
 public:
  explicit LoadGuard(TVistrelMap& map) : map_(map) {}
  LoadGuard(const LoadGuard&) = delete;
  ~LoadGuard();

 private:
  TVistrelMap& map_;
};

}  // namespace quorvel
