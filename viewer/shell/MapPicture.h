#pragma once

#include <QSize>

#include "viewer/document/VistrelMap.h"

namespace quorvel {

QSize MapPictureSize();  // of the page at ZoomFactor, in the screen's logical pixels

// Draws the map into MapBitmap, for a screen with so many real pixels to a logical one.
void DrawMapPicture(TVistrelMap& map, double pixelRatio = 1);

}  // namespace quorvel
