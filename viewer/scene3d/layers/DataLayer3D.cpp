#include "viewer/scene3d/layers/DataLayer3D.h"

#include <bit>

#include "common/text/Numbers.h"
#include "viewer/scene3d/geometry/CellGroups.h"

namespace quorvel {

TDatalayer3DSettings InterpolateDatalayer3DSettings(const TDatalayer3DSettings& a, const TDatalayer3DSettings& b,
                                                    float t) {
  TDatalayer3DSettings between = t < 0.5f ? a : b;
  using V = TViewport3D;
  for (int V::*bound : {&V::x1, &V::x2, &V::y1, &V::y2, &V::z1, &V::z2})
    between.Viewport.*bound = RoundToWhole(std::lerp(a.Viewport.*bound, b.Viewport.*bound, t));
  between.ShrinkDataVolume3D = std::lerp(a.ShrinkDataVolume3D, b.ShrinkDataVolume3D, t);
  between.selectionValue.high = std::lerp(a.selectionValue.high, b.selectionValue.high, t);
  between.selectionValue.low = std::lerp(a.selectionValue.low, b.selectionValue.low, t);
  between.Transparency = std::lerp(a.Transparency, b.Transparency, t);
  return between;
}

TDatalayer3D::TDatalayer3D(TMapLayout3D& layout3D, const TSpeciallayer3D& speciallayer3D)
    : TBaselayer3D(layout3D), Legend(*layout3D.Layout2DContext), assignedSpeciallayer3D(&speciallayer3D) {
  ResetLayerSettings();
}

void TDatalayer3D::ResetLayerSettings() {
  Visible = false;
  Legend.ResetSettings();
  Legend.Visible = false;
  ClearLayer(MissingValue);
  Settings = {};
  ShowBorders = false;
  NoZDataVolume3D = false;
  OptimizeToVisualData = true;
}

void TDatalayer3D::FindMinMax() {
  constexpr float Infinity = std::numeric_limits<float>::infinity(),
                  Uncounted = std::numeric_limits<float>::quiet_NaN();
  const TViewport3D box = OptimizeToVisualData ? Settings.Viewport.Within(Cells()) : Cells();
  const Field3<float>& codes = assignedSpeciallayer3D->Data;
  const bool hasCodes = box.x2 < codes.SizeI() && box.y2 < codes.SizeJ() && box.z2 < codes.SizeK();
  const bool skipsObstacles = Legend.ignorespecials && hasCodes;
  const float skipped = Legend.SkipNodataID ? Legend.NoDataID : Uncounted;

  // Each level has extremes of its own, so that the cells of a column are looked at side by side.
  std::vector<float> lowest(Data.SizeK(), Infinity), highest(Data.SizeK(), -Infinity);
  const std::vector<float> noCodes(Data.SizeK());
  for (int i = box.x1; i <= box.x2; ++i)
    for (int j = box.y1; j <= box.y2; ++j) {
      const float *values = Data.Column(i, j), *code = skipsObstacles ? codes.Column(i, j) : noCodes.data();
      for (int k = box.z1; k <= box.z2; ++k) {
        const float value = (values[k] == skipped) | IsObstacleCode(code[k]) ? Uncounted : values[k];
        lowest[k] = value < lowest[k] ? value : lowest[k];
        highest[k] = value > highest[k] ? value : highest[k];
      }
    }
  ValueRange range;
  for (int k = 0; k < Data.SizeK(); ++k)
    if (lowest[k] <= highest[k]) {
      range.Count(lowest[k]);
      range.Count(highest[k]);
    }
  SetRange(range);
  Legend.FitTo(minvalue, maxvalue);
}

void TDatalayer3D::LabelSelectedCells(const TViewport3D& box) {
  markedcells = Field3<int>(x_grids() + 1, y_grids() + 1, z_grids() + 1);
  const auto [high, low] = Settings.selectionValue;
  ForEachCell(box, [&](int i, int j, int k) {
    const float value = Data(i, j, k);
    markedcells(i, j, k) = !Legend.IsNoData(value) && (!Settings.SelectbyValue || (value >= low && value <= high));
  });
  if (Settings.SelectbyValue) NumberCellGroups(markedcells, box);
}

unsigned TDatalayer3D::FindVisibleWalls(int i, int j, int k) const {
  const int mark = markedcells(i, j, k);
  if (mark == 0) return 0;
  if (NoZDataVolume3D) return 1 << LowZ;
  unsigned walls = 0;
  for (const Side side : AllSides) {
    const int ni = i + StepAcross[side].i, nj = j + StepAcross[side].j, nk = k + StepAcross[side].k;
    const bool open = Settings.ShrinkDataVolume3D != 0 || ni < 0 || nj < 0 || nk < 0 || markedcells(ni, nj, nk) != mark;
    walls |= open << side;
  }
  return walls;
}

Mesh TDatalayer3D::BuildGeometry() {
  FindMinMax();
  const TViewport3D box = Settings.SelectByLocation ? Settings.Viewport.Within(Cells()) : Cells();
  LabelSelectedCells(box);

  const bool translucent = Settings.Transparency > 0;
  Batch faces{.finish = Finish::Keyed, .translucent = translucent, .closed = !translucent && !NoZDataVolume3D};
  Batch borders = Batch::Lines(1);
  std::size_t count = 0;  // millions of them are too many to be moved while the batch grows
  ForEachCell(box, [&](int i, int j, int k) { count += std::popcount(FindVisibleWalls(i, j, k)); });
  faces.vertices.reserve(4 * count);
  if (ShowBorders) borders.vertices.reserve(6 * count);

  ForEachCell(box, [&](int i, int j, int k) {
    const unsigned walls = FindVisibleWalls(i, j, k);
    if (walls == 0) return;
    const Rgba colour = ToRgba(Legend.GetBrushColorNRGB(Data(i, j, k)), Settings.Transparency);
    const Box whole = Layout3D->CellBox(i, j, k);
    const QVector3D inset = (whole.high - whole.low) * (Settings.ShrinkDataVolume3D * 0.005f);
    const Box cell{whole.low + inset, whole.high - inset};
    for (const Side side : AllSides) {
      if (!(walls >> side & 1)) continue;
      faces.AddQuad(cell.OutwardFace(side), OutwardNormal(NoZDataVolume3D ? HighZ : side), colour);
      if (ShowBorders) borders.AddBorder(cell.Face(side), Black);
    }
  });
  return MeshOf(faces, borders);
}

}  // namespace quorvel
