#include "viewer/map2d/layers/ContourLayer.h"

#include <cmath>
#include <cstdint>
#include <numbers>

#include "common/text/Numbers.h"
#include "viewer/map2d/layers/Isolines.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

// The cells that get no lines, with a border of cells that are not: cell (i, j) is at (i + 1, j + 1).
using IgnoredCells = Field2<std::uint8_t>;

IgnoredCells FindIgnoredCells(const TContourLayer& layer) {
  const TSpeciallayer* special = layer.IgnoreSpecials ? layer.assignedSpeciallayer : nullptr;
  IgnoredCells ignored(layer.Layout.x_grids + 2, layer.Layout.y_grids + 2);
  for (int i = 0; i < layer.Layout.x_grids; ++i)
    for (int j = 0; j < layer.Layout.y_grids; ++j)
      ignored(i + 1, j + 1) =
          layer.Data(i, j) == layer.legend.NoDataID || (special && special->Data(i, j) == double(layer.IgnoreIDvalue));
  return ignored;
}

// The cells' centres between the outer edges of the grid.
std::vector<double> NodePlaces(const std::vector<int>& edges, const std::vector<int>& centres, int cells) {
  std::vector<double> places{double(edges[0])};
  places.insert(places.end(), centres.begin(), centres.begin() + cells);
  places.push_back(edges[cells]);
  return places;
}

// The cells with a border that repeats them. An ignored cell repeats its left neighbour, or the first that counts.
NodeGrid PaddedGrid(const TContourLayer& layer, const IgnoredCells& ignored) {
  const TMapLayout& layout = layer.Layout;
  const int nx = layout.x_grids, ny = layout.y_grids;
  NodeGrid grid{{nx + 2, ny + 2}, NodePlaces(layout._xup, layout._xc, nx), NodePlaces(layout._yup, layout._yc, ny)};
  Field2<double>& d = grid.values;
  for (int j = 0; j < ny; ++j) {
    int first = 0;
    while (first < nx && ignored(first + 1, j + 1)) ++first;
    d(0, j + 1) = first < nx ? layer.Data(first, j) : 0;
  }
  for (int i = 0; i <= nx; ++i)
    for (int j = 0; j < ny; ++j) d(i + 1, j + 1) = i == nx || ignored(i + 1, j + 1) ? d(i, j + 1) : layer.Data(i, j);
  for (int i = 0; i <= nx + 1; ++i) {
    d(i, 0) = d(i, 1);
    d(i, ny + 1) = d(i, ny);
  }
  return grid;
}

// The value that an ignored cell repeats may come from the far side of a building. A level that only this value brings
// into a square is no isoline of the data.
bool IsInvented(const IsolinePiece& piece, double level, const NodeGrid& grid, const IgnoredCells& ignored) {
  const int lastColumn = ignored.SizeI() - 2, lastRow = ignored.SizeJ() - 2;
  bool below = false, above = false;
  for (const int i : {std::max(piece.i, 1), std::min(piece.i + 1, lastColumn)})
    for (const int j : {std::max(piece.j, 1), std::min(piece.j + 1, lastRow)})
      if (!ignored(i, j)) (grid.values(i, j) <= level ? below : above) = true;
  return !below || !above;
}

CanvasPen PenOf(const TContourLayer& layer, double level) {
  const TContourlineSettings& lines = layer.contourlines;
  CanvasPen pen{lines.color, lines.width, LineStyleAt(lines.style)};
  if (level == 0) pen = {lines.colorZero, lines.widthZero, LineStyleAt(lines.styleZero)};
  if (level < 0) pen = {lines.colorNegative, lines.widthNegative, LineStyleAt(lines.styleNegative)};
  if (layer.useDatacolor) pen.Color = layer.assignedDatalayer->Legend.GetBrushColor(static_cast<float>(level));
  return pen;
}

bool WantsLabel(const TLabelsSettings& labels, const IsolinePiece& piece) {
  const double shortest = labels.restrict == 1 ? 4 : labels.restrict == 2 ? 10 : 0;
  return labels.show && piece.triangle != 1 &&
         (piece.i * (piece.j + 1LL) + piece.level) % std::max(labels.labelfreq, 1) == 0 &&
         piece.line.length() > shortest;
}

void DrawLevel(Canvas& canvas, const std::vector<QLineF>& pieces) {
  if (canvas.Pen.Style == LineStyle::Solid) return canvas.Lines(pieces);
  // A piece is shorter than a dash.
  for (const QPolygonF& line : JoinPieces(pieces)) canvas.Polyline({line.constData(), std::size_t(line.size())});
}

// Writes labels along their pieces. One that would run into an earlier one, over the map's edge or under the special
// layer is left out.
class Labeller {
 public:
  explicit Labeller(const TContourLayer& layer) : layer_(layer), canvas_(*layer.Layout.mycanvas) {}

  void Label(double level, const std::vector<QLineF>& pieces) {
    const TLabelsSettings& labels = layer_.labels;
    const std::string text = FixedText(level, std::clamp(labels.nrdigits, 0, 15)) + layer_.legend.nameDataUnit;
    canvas_.Font = {.Name = layer_.Layout.GlobalFontname,
                    .Height = Height,
                    .Color = labels.InIsolineColor ? PenOf(layer_, level).Color : clBlack,
                    .Italic = level < 0 && labels.negativeItalic,
                    .Horizontal = AlignX::Centre,
                    .Vertical = AlignY::Bottom};
    const double width = pieces.empty() ? 0 : canvas_.TextWidth(text);
    for (const QLineF& piece : pieces) {
      const QPointF place(RoundToWhole(piece.center().x() + 5), RoundToWhole(piece.center().y() + 5));
      canvas_.Font.Angle = piece.dx() == 0 ? 90 : -std::atan(piece.dy() / piece.dx()) * 180 / std::numbers::pi;
      const QTransform turn = QTransform::fromTranslate(place.x(), place.y()).rotate(-canvas_.Font.Angle);
      if (Claim(turn.mapRect(QRectF(-width / 2, -Height, width, Height)))) canvas_.TextOut(place.x(), place.y(), text);
    }
  }

 private:
  static constexpr int Height = 24;  // of a line whose letters are 20 high

  bool IsCovered(const QRectF& box) const {
    const TSpeciallayer* special = layer_.assignedSpeciallayer;
    if (!special || !special->Visible) return false;
    const auto cellAt = [](std::span<const int> edges, double place) {
      return static_cast<int>(std::ranges::upper_bound(edges, place) - edges.begin()) - 1;
    };
    const std::span columns = layer_.Layout.ColumnEdges(), rows = layer_.Layout.RowEdges();
    for (int i = cellAt(columns, box.left()), right = cellAt(columns, box.right()); i <= right; ++i)
      for (int j = cellAt(rows, box.top()), bottom = cellAt(rows, box.bottom()); j <= bottom; ++j)
        if (special->legend.QueryStyleByValue(special->getdata(i, j)) == int(FillStyle::Solid)) return true;
    return false;
  }

  bool Claim(const QRectF& box) {
    const TMapRect& core = layer_.Layout.MapCore;
    if (!core.Contains(box.left(), box.top()) || !core.Contains(box.right(), box.bottom())) return false;
    if (std::ranges::any_of(taken_, [&](const QRectF& other) { return other.intersects(box); })) return false;
    if (IsCovered(box)) return false;
    taken_.push_back(box);
    return true;
  }

  const TContourLayer& layer_;
  Canvas& canvas_;
  std::vector<QRectF> taken_;
};

}  // namespace

std::vector<double> TContourLayerLegend::Levels() const {
  const double interval = LineInterval != 0 ? LineInterval : 1;
  const double count = RoundToWhole((double{DisplayMaxValue} - DisplayMinValue) / interval) + 2;
  std::vector<double> levels;
  for (int k = 0; k < count && k < MaxLevels; ++k) {
    const double level = DisplayMinValue + k * interval;
    // -1 + 10 * 0.1 is the zero line, though single precision misses it.
    levels.push_back(std::abs(level) < 1e-4 * std::abs(interval) ? 0 : level);
  }
  return levels;
}

void TContourLayer::ResetLayerSettings() {
  Visible = legend.Visible = false;
  legend.ResetBase("<Place title>", "<Place unit>");
  legend.DisplayMinValue = 0;
  legend.DisplayMaxValue = 1;
  legend.LineInterval = 0.1f;
  contourlines = {};
  labels = {};
  useDatacolor = false;
  IgnoreSpecials = true;
  IgnoreIDvalue = 1;
}

void TContourLayer::FindMinMax() {
  FindMinMaxOf([this](int i, int j) { return Data(i, j) != legend.NoDataID; });
}

void TContourLayer::DrawLayer() {
  if (legend.LineInterval == 0) legend.LineInterval = 1;
  const std::vector<double> levels = legend.Levels();
  const TMapRect& core = Layout.MapCore;
  const TMapRect reach{core.x1 - 5, core.y1 - 5, core.x2 + 5, core.y2 + 5};

  std::vector<std::vector<QLineF>> pieces(levels.size()), labelled(levels.size());
  std::vector<TMapPoint> lastLabelled(levels.size(), NoCell);
  const IgnoredCells ignored = FindIgnoredCells(*this);
  const NodeGrid grid = PaddedGrid(*this, ignored);
  TraceIsolines(grid, levels, [&](const IsolinePiece& piece) {
    const QLineF& line = piece.line;
    if (!reach.Contains(line.x1(), line.y1()) || !reach.Contains(line.x2(), line.y2())) return;
    if (ignored(piece.i + 1, piece.j + 1) || IsInvented(piece, levels[piece.level], grid, ignored)) return;
    const TMapPoint cell{piece.i, piece.j};
    if (lastLabelled[piece.level] != cell && WantsLabel(labels, piece)) {
      lastLabelled[piece.level] = cell;
      labelled[piece.level].push_back(line);
    }
    const QLineF rounded(RoundToWhole(line.x1()), RoundToWhole(line.y1()), RoundToWhole(line.x2()),
                         RoundToWhole(line.y2()));
    if (rounded.dx() != 0 || rounded.dy() != 0) pieces[piece.level].push_back(rounded);
  });

  Canvas& canvas = *Layout.mycanvas;
  canvas.Mode = PenMode::Copy;
  for (std::size_t k = 0; k < levels.size(); ++k) {
    canvas.Pen = PenOf(*this, levels[k]);
    DrawLevel(canvas, pieces[k]);
  }
  Labeller labeller(*this);
  for (std::size_t k = 0; k < levels.size(); ++k) labeller.Label(levels[k], labelled[k]);
}

}  // namespace quorvel
