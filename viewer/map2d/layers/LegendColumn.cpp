#include "viewer/map2d/layers/LegendColumn.h"

#include <algorithm>

namespace quorvel {
namespace {

constexpr int Clearance = 30;  // above and below a legend

// Returns where the last one ends.
int MoveApart(std::span<TBaseLayerLegend* const> legends, bool Mode3d) {
  int bottom = legends.front()->Position.y1 - Clearance;
  for (TBaseLayerLegend* legend : legends) {
    legend->Position.y1 = std::max(legend->Position.y1, bottom + Clearance);
    bottom = legend->Position.y1 + legend->MeasureHeight(Mode3d);
  }
  return bottom;
}

}  // namespace

void LegendRoom::KeepClearOf(const TMapNorthArrow& arrow, int column) {
  const TMapRect box = arrow.Bounds();
  if (!arrow.IsShown() || box.x2 < column || box.x1 > MapPageWidth) return;
  if (box.y1 - top > bottom - box.y2)
    bottom = std::min(bottom, box.y1);
  else
    top = std::max(top, box.y2);
}

void PlotLegendColumn(std::span<TBaseLayerLegend* const> legends, LegendRoom room, bool Mode3d) {
  if (legends.empty()) return;
  constexpr double LeastRoom = 300;  // whatever else has been put on the page
  const int wantedTop = legends.front()->Position.y1;
  const double height = std::max(MoveApart(legends, Mode3d) - wantedTop, 1);
  const double highest = room.top + Clearance, lowest = std::max(highest + LeastRoom, double(room.bottom) - Clearance);
  const double scale = std::min(1.0, (lowest - highest) / height);
  const double top = std::max(highest, std::min<double>(wantedTop, lowest - scale * height));
  for (TBaseLayerLegend* legend : legends) {
    legend->Position.y1 = RoundToPage(top + scale * (legend->Position.y1 - wantedTop));
    legend->PlotScaled(scale, Mode3d);
  }
}

}  // namespace quorvel
