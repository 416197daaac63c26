#include "viewer/shell/mapcontrol/MapWindowCorners.h"

#include <algorithm>
#include <vector>

#include "common/text/Numbers.h"
#include "common/text/TypedNumbers.h"

namespace quorvel {
namespace {

// The cells of an axis as they count from the origin.
struct AxisMeasure {
  AxisMeasure(const TMapLayout& layout, Axis2D axis)
      : last(std::max(0, (axis == Axis2D::X ? layout.x_grids : layout.y_grids) - 1)),
        flipped(axis == Axis2D::Y && !layout.OriginAtTop),
        edges{(axis == Axis2D::X ? layout.XAxisStyle : layout.YAxisStyle).Origin} {
    const std::vector<float>& sizes = axis == Axis2D::X ? layout.xspacing : layout.yspacing;
    for (int cell = 0; cell <= last; ++cell) edges.push_back(edges.back() + sizes[Flip(cell)]);
  }
  int Flip(int index) const { return flipped ? last - index : index; }

  // The cell whose lower edge is the nearest, of the two around the position.
  double CellNear(double position) const {
    const auto above = std::upper_bound(edges.begin() + 1, edges.end() - 1, position);
    const double lower = *(above - 1), size = *above - lower;
    return RoundToWhole(above - 1 - edges.begin() + (size > 0 ? (position - lower) / size : 0));
  }

  int last;
  bool flipped;
  std::vector<double> edges;  // the lower one of each cell, and the end, m
};

}  // namespace

std::string CornerText(const TMapLayout& layout, Axis2D axis, int index) {
  const AxisMeasure measure(layout, axis);
  const int shown = measure.Flip(index);
  return layout.useAbsKoord ? FixedText(measure.edges[std::clamp(shown, 0, measure.last)], 2) : IntText(shown);
}

int CornerIndex(const TMapLayout& layout, Axis2D axis, const std::string& text) {
  const AxisMeasure measure(layout, axis);
  const double shown = layout.useAbsKoord ? measure.CellNear(TypedReal(text)) : ReadInt(text);
  return measure.Flip(shown > 0 ? int(std::min<double>(shown, measure.last)) : 0);
}

}  // namespace quorvel
