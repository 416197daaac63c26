#include "viewer/map2d/layers/Isolines.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <utility>

namespace quorvel {
namespace {

struct Vertex {
  QPointF place;
  double value;
};

// The level meets a triangle at the vertices that lie on it and on the edges whose ends lie on both sides of it. Just
// two such points make a piece: one only touches, three are a flat triangle.
std::optional<QLineF> PieceIn(const std::array<const Vertex*, 3>& triangle, double level) {
  std::array<QPointF, 3> points;
  int count = 0;
  for (int n = 0; n < 3; ++n) {
    const Vertex &a = *triangle[n], &b = *triangle[(n + 1) % 3];
    const double heightA = a.value - level, heightB = b.value - level;
    if (heightA == 0)
      points[count++] = a.place;
    else if (heightB != 0 && (heightA < 0) != (heightB < 0))
      points[count++] = (heightB * a.place - heightA * b.place) / (heightB - heightA);
  }
  return count == 2 ? std::optional(QLineF(points[0], points[1])) : std::nullopt;
}

// The indices of the levels from low to below high.
std::pair<int, int> LevelsBetween(std::span<const double> levels, double low, double high) {
  const bool rising = levels.front() <= levels.back();
  const auto firstBeyond = [&](double value) {
    const auto isBefore = [&](double level) { return (level < value) == rising; };
    return static_cast<int>(std::ranges::partition_point(levels, isBefore) - levels.begin());
  };
  return {firstBeyond(rising ? low : high), firstBeyond(rising ? high : low)};
}

void TraceCell(const NodeGrid& grid, int i, int j, std::span<const double> levels,
               const std::function<void(const IsolinePiece&)>& found) {
  const auto node = [&](int ni, int nj) { return Vertex{{grid.x[ni], grid.y[nj]}, grid.values(ni, nj)}; };
  const std::array corners{node(i, j), node(i + 1, j), node(i + 1, j + 1), node(i, j + 1)};
  const Vertex centre{(corners[0].place + corners[2].place) / 2,
                      (corners[0].value + corners[1].value + corners[2].value + corners[3].value) / 4};
  if (!std::isfinite(centre.value)) return;

  const auto [low, high] = std::minmax({corners[0].value, corners[1].value, corners[2].value, corners[3].value});
  const auto [first, end] = LevelsBetween(levels, low, high);
  for (int k = first; k < end; ++k)
    for (int m = 0; m < 4; ++m)
      if (const auto line = PieceIn({&corners[m], &centre, &corners[(m + 1) % 4]}, levels[k]))
        found({*line, k, i, j, m + 1});
}

// The ends of pieces, to look up what goes on from a point.
class LooseEnds {
 public:
  explicit LooseEnds(std::span<const QLineF> pieces) : pieces_(pieces), taken_(pieces.size()) {
    for (std::size_t n = 0; n < pieces.size(); ++n) {
      ends_.push_back({Key(pieces[n].p1()), n});
      ends_.push_back({Key(pieces[n].p2()), n});
    }
    std::ranges::sort(ends_, {}, &End::point);
  }

  // Takes a piece that ends at the point, and returns its other end.
  std::optional<QPointF> TakeFrom(QPointF point) {
    auto end = std::ranges::lower_bound(ends_, Key(point), {}, &End::point);
    for (; end != ends_.end() && end->point == Key(point); ++end) {
      if (taken_[end->piece]) continue;
      taken_[end->piece] = true;
      const QLineF& piece = pieces_[end->piece];
      return Key(piece.p1()) == Key(point) ? piece.p2() : piece.p1();
    }
    return std::nullopt;
  }

  bool IsTaken(std::size_t piece) const { return taken_[piece]; }

 private:
  struct End {
    std::pair<double, double> point;
    std::size_t piece;
  };
  static std::pair<double, double> Key(QPointF point) { return {point.x(), point.y()}; }

  std::span<const QLineF> pieces_;
  std::vector<End> ends_;
  std::vector<bool> taken_;
};

}  // namespace

void TraceIsolines(const NodeGrid& grid, std::span<const double> levels,
                   const std::function<void(const IsolinePiece&)>& found) {
  if (levels.empty()) return;
  for (int i = 0; i + 1 < grid.values.SizeI(); ++i)
    for (int j = 0; j + 1 < grid.values.SizeJ(); ++j) TraceCell(grid, i, j, levels, found);
}

std::vector<QPolygonF> JoinPieces(std::span<const QLineF> pieces) {
  LooseEnds ends(pieces);
  std::vector<QPolygonF> lines;
  for (std::size_t n = 0; n < pieces.size(); ++n) {
    while (!ends.IsTaken(n)) {
      QPolygonF& line = lines.emplace_back(QList{pieces[n].p1()});
      while (const auto next = ends.TakeFrom(line.back())) line.append(*next);
      while (const auto next = ends.TakeFrom(line.front())) line.prepend(*next);
    }
  }
  return lines;
}

}  // namespace quorvel
