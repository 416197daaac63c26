#pragma once

#include <string>

#include "viewer/map2d/layers/Overlays.h"

namespace quorvel {

// Loads and shows the picture of that name. A name without a folder is sought beside the present picture, then beside
// the map's file. Nothing happens without such a file, as while the name is being typed.
void LinkOverlay(TWMFlayer& overlay, const std::string& name);
void UnlinkOverlay(TWMFlayer& overlay);

// The proportions of the map, of the picture, and of the picture with its borders.
struct OverlayAspect {
  std::string map, original, corrected;
};
OverlayAspect ShowWMFAspect(const TWMFlayer& overlay);

}  // namespace quorvel
