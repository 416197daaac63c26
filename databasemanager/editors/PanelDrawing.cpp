#include "databasemanager/editors/PanelDrawing.h"

#include "windows/Colours.h"

namespace quorvel {

int PanelDrawing::LayerAt(int x, int y) const {
  for (const PanelBox& box : boxes)
    if (box.layer >= 0 && box.rect.Contains(x, y)) return box.layer;
  return -1;
}

int InkOn(int colour) {
  const int sum = RedOf(colour) + GreenOf(colour) + BlueOf(colour);
  return sum < 3 * 128 ? 0xFFFFFF : 0x000000;
}

}  // namespace quorvel
