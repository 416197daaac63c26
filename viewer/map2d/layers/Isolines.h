#pragma once

#include <QLineF>
#include <QPolygonF>
#include <functional>
#include <span>
#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// Values at the crossings of upright and level lines.
struct NodeGrid {
  Field2<double> values;
  std::vector<double> x, y;
};

struct IsolinePiece {
  QLineF line;
  int level;     // its index
  int i, j;      // the cell between the nodes i, i + 1 and j, j + 1
  int triangle;  // 1 to 4: at the cell's side j, i + 1, j + 1, i
};

// Contouring after P. Bourke's CONREC: each cell is four triangles around its centre, and a level crosses each of them
// in one straight piece at most. The levels are in rising or in falling order.
void TraceIsolines(const NodeGrid& grid, std::span<const double> levels,
                   const std::function<void(const IsolinePiece&)>& found);

// Pieces whose ends meet exactly, as few long lines.
std::vector<QPolygonF> JoinPieces(std::span<const QLineF> pieces);

}  // namespace quorvel
