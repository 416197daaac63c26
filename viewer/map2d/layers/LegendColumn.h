#pragma once

#include <span>

#include "viewer/map2d/layers/BaseLayer.h"

namespace quorvel {

// The part of the page's height that legends may take.
struct LegendRoom {
  int top, bottom;

  void KeepClearOf(const TMapNorthArrow& arrow, int column);  // where the user has put it beside the map
};

// Plots visible legends that stand one below the other, each at its Position as long as they fit. Else they are moved
// apart and into the room, and made smaller, all alike, when it is too low for them.
void PlotLegendColumn(std::span<TBaseLayerLegend* const> legends, LegendRoom room, bool Mode3d);

}  // namespace quorvel
