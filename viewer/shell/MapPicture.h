#pragma once

#include <QSize>

#include "viewer/base/MapBitmap.h"
#include "viewer/document/VistrelMap.h"

namespace quorvel {

QSize MapPictureSize(float zoom = ZoomFactor);  // of the page, in the screen's logical pixels

// The start zoom if the page then has room, else the first step of the slider at which it has.
float ZoomToFit(QSize room);

// Draws the map into MapBitmap, for a screen with so many real pixels to a logical one.
void DrawMapPicture(TVistrelMap& map, double pixelRatio = 1);

}  // namespace quorvel
