#pragma once

#include <QImage>

namespace quorvel {

inline constexpr float StartZoomFactor = 2.5f;
inline constexpr float ZoomStep = 0.25f, LargestZoomFactor = 4.75f;  // of the map control's slider

// Page units for each pixel of the screen. The main window writes it.
inline float ZoomFactor = StartZoomFactor;
// Until setzoom has been called, the main window zooms out as far as it takes to show the whole page.
inline bool ZoomChosen = false;

// The whole page as the main window's Redrawmap drew it last; null without a main window. Its size is the page divided
// by ZoomFactor, times its devicePixelRatio on a screen of high resolution.
inline QImage MapBitmap;

}  // namespace quorvel
