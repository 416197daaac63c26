#include "viewer/map2d/layers/SpecialLayer.h"

#include <vector>

#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

// Adds an upright or level line, as a part of the last one where it continues that.
void Continue(std::vector<QLineF>& lines, const QLineF& line) {
  const bool continues =
      !lines.empty() && lines.back().p2() == line.p1() && (lines.back().dx() == 0) == (line.dx() == 0);
  if (continues)
    lines.back().setP2(line.p2());
  else
    lines.push_back(line);
}

// What the cells of one item add to their solid colour.
struct ItemShapes {
  std::vector<TMapRect> hatched;
  std::vector<QLineF> leftSides, rightSides, levelSides;
};

// Walks down the columns, run of equal codes by run.
class Shapes {
 public:
  explicit Shapes(const TSpeciallayer& layer)
      : layer_(layer), layout_(layer.Layout), items_(layer.legend.NrItems), solid_(layout_.x_grids, layout_.y_grids) {
    solid_.Fill(clNone);
    const TMapRect shown = layout_.ShownCells();
    for (int i = shown.x1; i <= shown.x2; ++i) {
      for (int from = shown.y1, to = from; from <= shown.y2; from = to) {
        do ++to;
        while (to <= shown.y2 && layer.Data(i, to) == layer.Data(i, from));
        AddRun(i, from, to);
      }
    }
  }

  void Draw(Canvas& canvas) const {
    canvas.FillCells(layout_.ColumnEdges(), layout_.RowEdges(), solid_);
    canvas.Pen = NoPen;
    for (std::size_t n = 0; n < items_.size(); ++n) {
      const TSpecialDefinitions& item = layer_.legend.SpecialDefinitions[n];
      canvas.Brush = {item.Color, FillStyleAt(item.DrawingStyle)};
      for (const TMapRect& box : items_[n].hatched) canvas.Rectangle(box);
    }
    for (std::size_t n = 0; n < items_.size(); ++n) {
      const TSpecialDefinitions& item = layer_.legend.SpecialDefinitions[n];
      canvas.Pen = {item.OutlineColor, item.OutlineWidth, LineStyleAt(item.OutlineStyle)};
      canvas.Lines(items_[n].leftSides);
      canvas.Lines(items_[n].rightSides);
      canvas.Lines(Joined(items_[n].levelSides));
    }
  }

 private:
  // Level sides come column by column; joined row by row they are few, and their dashes run on.
  static std::vector<QLineF> Joined(std::vector<QLineF> sides) {
    std::ranges::stable_sort(sides, {}, &QLineF::y1);
    std::vector<QLineF> joined;
    for (const QLineF& side : sides) Continue(joined, side);
    return joined;
  }

  bool Differs(int i, int j, float code) const {
    return i < 0 || j < 0 || i >= layout_.x_grids || j >= layout_.y_grids || layer_.Data(i, j) != code;
  }

  void AddRun(int i, int from, int to) {
    const float code = layer_.Data(i, from);
    const int index = layer_.legend.QuerySLDIndexByValue(code);
    if (index < 0) return;
    const TSpecialDefinitions& item = layer_.legend.SpecialDefinitions[index];
    ItemShapes& shapes = items_[index];
    const std::vector<int>& y = layout_._yup;
    const int left = layout_._xup[i], right = layout_._xup[i + 1];

    const FillStyle fill = FillStyleAt(item.DrawingStyle);
    if (fill == FillStyle::Solid)
      std::fill_n(&solid_(i, from), to - from, item.Color & clWhite);
    else if (fill != FillStyle::Clear)
      shapes.hatched.push_back({left, y[from], right, y[to]});

    if (!item.Drawoutline) return;
    if (Differs(i, from - 1, code)) shapes.levelSides.emplace_back(left, y[from], right, y[from]);
    if (Differs(i, to, code)) shapes.levelSides.emplace_back(left, y[to], right, y[to]);
    for (int j = from; j < to; ++j) {
      if (Differs(i - 1, j, code)) Continue(shapes.leftSides, QLineF(left, y[j], left, y[j + 1]));
      if (Differs(i + 1, j, code)) Continue(shapes.rightSides, QLineF(right, y[j], right, y[j + 1]));
    }
  }

  const TSpeciallayer& layer_;
  const TMapLayout& layout_;
  std::vector<ItemShapes> items_;
  Field2<TColor> solid_;
};

void DrawMask(const TSpeciallayer& layer) {
  const TMapLayout& layout = layer.Layout;
  const TMapRect shown = layout.ShownCells();
  std::vector<QLineF> crosses;
  for (int i = shown.x1; i <= shown.x2; ++i) {
    for (int j = shown.y1; j <= shown.y2; ++j) {
      if (!layer.Mask(i, j)) continue;
      crosses.emplace_back(layout._xup[i], layout._yup[j], layout._xup[i + 1], layout._yup[j + 1]);
      crosses.emplace_back(layout._xup[i + 1], layout._yup[j], layout._xup[i], layout._yup[j + 1]);
    }
  }
  layout.mycanvas->Pen = {clFuchsia};
  layout.mycanvas->Lines(crosses);
}

}  // namespace

TSpeciallayer::TSpeciallayer(TMapLayout& layout) : TBaseMaplayer(layout), legend(layout) { ResetLayerSettings(); }

void TSpeciallayer::ResetLayerSettings() {
  legend.ResetBase("<Place Title Special>", "<Place unit>");
  legend.Visible = true;
  legend.showMask = false;
  legend.DeleteSLDInfo();
  legend.spec_name.clear();
  Mask.Resize(MapGridsX + 1, MapGridsY + 1);
  ClearMask();
}

bool TSpeciallayer::SpecialValueExists(float value) const {
  for (int i = 0; i < Layout.x_grids; ++i)
    for (int j = 0; j < Layout.y_grids; ++j)
      if (Data(i, j) == value) return true;
  return false;
}

void TSpeciallayer::DrawLayer() {
  if (!Visible) return;
  Mask.Resize(Data.SizeI(), Data.SizeJ());
  Shapes(*this).Draw(*Layout.mycanvas);
  if (legend.showMask) DrawMask(*this);
}

}  // namespace quorvel
