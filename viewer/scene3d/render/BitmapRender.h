#pragma once

#include <QImage>
#include <functional>
#include <string>

namespace quorvel {

// Pictures of the 3D view, without the marker of a pick.

inline QImage Render3DBitmap;  // the last of them

struct tExport3DBMPOptions {
  int width = 3000, height = 3000;  // pixels
  std::string filename = {};
  std::function<void(const QImage& growing)> Preview = {};  // after every tile
};

// At the size of the screen; null without OpenGL. On request it also goes into the frame of MapBitmap.
void Copy3DViewToBitmap(bool stretchToMap);

// At any size, in tiles. Raises at a size that is none, and when the scene can't be drawn.
void RenderHighResBitmap(const tExport3DBMPOptions& options);

// The same into the options' file. Raises with the file's name when none was written, as in a 2D map.
void Render3DToBitmap(const tExport3DBMPOptions& options);

// Writes a BMP file; raises with the file's name when that fails.
void SaveBitmap(const QImage& picture, const std::string& filename);

}  // namespace quorvel
