#pragma once

#include <QVector3D>
#include <array>

#include "viewer/scene3d/geometry/Box.h"

namespace quorvel {

// Where the eight corners of a cell lie, and the corners at the lower and the upper end of its twelve edges.
inline constexpr CellStep CubeCorners[8] = {{0, 1, 0}, {1, 1, 0}, {1, 0, 0}, {0, 0, 0},
                                            {0, 1, 1}, {1, 1, 1}, {1, 0, 1}, {0, 0, 1}};
struct CubeEdge {
  int from, to;
  int axis;
};
inline constexpr CubeEdge CubeEdges[12] = {{0, 1, 0}, {2, 1, 1}, {3, 2, 0}, {3, 0, 1}, {4, 5, 0}, {6, 5, 1},
                                           {7, 6, 0}, {7, 4, 1}, {0, 4, 2}, {1, 5, 2}, {2, 6, 2}, {3, 7, 2}};

struct IsoCubeCell {
  std::array<QVector3D, 8> corners;
  std::array<double, 8> values;
};

struct IsoTriangle {
  std::array<QVector3D, 3> vertices;
  std::array<int, 3> edges;  // of the cell, on which they lie
  QVector3D normal;          // never points downwards; 0 for a triangle without area
};
using IsoTriangles = std::array<IsoTriangle, 5>;

// The part of the surface of the value iso that lies in the cell; returns the number of triangles. Cells that share a
// face cut it along the same lines, to the last bit, so the surface has no holes.
int PolygoniseCell(const IsoCubeCell& cell, double iso, IsoTriangles& triangles);

// The point between p1 with the value va and p2 with vb that has the value iso.
QVector3D InterpolateIsoVertex(double iso, const QVector3D& p1, const QVector3D& p2, double va, double vb);

}  // namespace quorvel
