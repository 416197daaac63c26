#pragma once

#include <QImage>
#include <optional>
#include <string>
#include <vector>

#include "viewer/document/VistrelMap.h"

namespace quorvel {

// The two formats of map files, without messages: VSMX, and the older VSM, which is only read. What the user's commands
// call stands in MapFiles.h.
//
// A damaged file raises StreamReadError. A map that was being read keeps what it had got so far, with all its arrays
// in their sizes. A style-only load changes the look of a map and nothing of its grid, cells, texts or link.

// The head of a file.
struct TPreviewMap {
  bool is3DMap = false;
  QImage picture;
  std::vector<std::string> Mapdescription;
  std::string maintitle, subtitle;
};

// Raises std::system_error when the file can't be written; the old one then stays.
void SaveMap(TVistrelMap& map, const std::string& name, const QImage& PreviewPic);

// False, or nothing, when the file is missing or no VSMX file.
bool LoadMap(TVistrelMap& map, const std::string& name, bool StyleOnly);
std::optional<TPreviewMap> ReadMapPreview(const std::string& name);

// False, or nothing, when the file is missing.
bool LoadOldMap(TVistrelMap& map, const std::string& name, bool StyleOnly);
std::optional<TPreviewMap> ReadOldMapPreview(const std::string& name);

}  // namespace quorvel
