#include "viewer/shell/mapcontrol/MapWindowCorners.h"

#include <algorithm>

#include "common/text/Numbers.h"

namespace quorvel {
namespace {

struct AxisMeasure {
  AxisMeasure(const TMapLayout& layout, Axis2D axis)
      : last(std::max(0, (axis == Axis2D::X ? layout.x_grids : layout.y_grids) - 1)),
        flipped(axis == Axis2D::Y && !layout.OriginAtTop),
        origin((axis == Axis2D::X ? layout.XAxisStyle : layout.YAxisStyle).Origin),
        spacing(axis == Axis2D::X ? layout.delta_x : layout.delta_y) {
    if (spacing == 0) spacing = 1;
  }
  int Flip(int index) const { return flipped ? last - index : index; }

  int last;
  bool flipped;
  double origin, spacing;
};

}  // namespace

std::string CornerText(const TMapLayout& layout, Axis2D axis, int index) {
  const AxisMeasure measure(layout, axis);
  const int shown = measure.Flip(index);
  return layout.useAbsKoord ? FixedText(shown * measure.spacing + measure.origin, 2) : IntText(shown);
}

int CornerIndex(const TMapLayout& layout, Axis2D axis, const std::string& text) {
  const AxisMeasure measure(layout, axis);
  const double shown =
      layout.useAbsKoord ? RoundToWhole((ReadReal(text) - measure.origin) / measure.spacing) : ReadInt(text);
  return measure.Flip(shown > 0 ? int(std::min<double>(shown, measure.last)) : 0);
}

}  // namespace quorvel
