#pragma once

#include <QImage>

namespace quorvel {

inline constexpr float StartZoomFactor = 2.5f;

// Page units for each pixel of the screen. The main window's setzoom writes it.
inline float ZoomFactor = StartZoomFactor;

// The whole page as the main window's Redrawmap drew it last; null without a main window. Its size is the page divided
// by ZoomFactor, times its devicePixelRatio on a screen of high resolution.
inline QImage MapBitmap;

}  // namespace quorvel
