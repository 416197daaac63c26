#include "databasemanager/editors/PanelDrawing.h"

namespace quorvel {

int PanelDrawing::LayerAt(int x, int y) const {
  for (const PanelBox& box : boxes)
    if (box.layer >= 0 && box.rect.Contains(x, y)) return box.layer;
  return -1;
}

int InkOn(int colour) {
  const int sum = (colour & 0xFF) + (colour >> 8 & 0xFF) + (colour >> 16 & 0xFF);
  return sum < 3 * 128 ? 0xFFFFFF : 0x000000;
}

}  // namespace quorvel
