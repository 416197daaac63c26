#include "viewer/scene3d/geometry/MarchingCubes.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace quorvel {
namespace {

// The corners of the six faces, all in the same sense as seen from outside.
constexpr int Faces[6][4] = {{0, 1, 2, 3}, {7, 6, 5, 4}, {1, 0, 4, 5}, {2, 1, 5, 6}, {3, 2, 6, 7}, {0, 3, 7, 4}};
constexpr int NotCut = -1;

using Loop = std::vector<int>;                 // edges of the cell, in their order around a piece of surface
using Case = std::vector<std::array<int, 3>>;  // triangles, as such edges

int EdgeBetween(int a, int b) {
  const auto joins = [&](const CubeEdge& edge) { return std::minmax(edge.from, edge.to) == std::minmax(a, b); };
  return std::ranges::find_if(CubeEdges, joins) - CubeEdges;
}

bool ShareAFace(int edgeA, int edgeB) {
  return std::ranges::any_of(Faces, [&](const auto& face) {
    const auto holds = [&](const CubeEdge& edge) {
      return std::ranges::count(face, edge.from) && std::ranges::count(face, edge.to);
    };
    return holds(CubeEdges[edgeA]) && holds(CubeEdges[edgeB]);
  });
}

// For each edge that the surface cuts, the one it goes on to. On every face it cuts off each run of corners that are
// below the level. That rule looks at the face alone, so both cells of a face agree on it.
std::array<int, 12> Successors(int cornersBelow) {
  std::array<int, 12> next;
  next.fill(NotCut);
  for (const auto& face : Faces) {
    const auto below = [&](int n) { return (cornersBelow >> face[n % 4] & 1) != 0; };
    const auto edgeAfter = [&](int n) { return EdgeBetween(face[n % 4], face[(n + 1) % 4]); };
    for (int n = 0; n < 4; ++n) {
      if (below(n) || !below(n + 1)) continue;
      int last = n + 1;
      while (below(last + 1)) ++last;
      next[edgeAfter(n)] = edgeAfter(last);
    }
  }
  return next;
}

// A fan of triangles, from a point whose diagonals keep off the cell's faces: there they could meet the neighbour's.
void Triangulate(Loop loop, Case& triangles) {
  const auto inAFace = [&](int edge) { return ShareAFace(loop.front(), edge); };
  for (std::size_t tries = loop.size(); tries > 0 && std::any_of(loop.begin() + 2, loop.end() - 1, inAFace); --tries)
    std::ranges::rotate(loop, loop.begin() + 1);
  for (std::size_t n = 1; n + 1 < loop.size(); ++n) triangles.push_back({loop[0], loop[n], loop[n + 1]});
}

std::array<Case, 256> DeriveCases() {
  std::array<Case, 256> cases;
  for (int cornersBelow = 0; cornersBelow < 256; ++cornersBelow) {
    auto next = Successors(cornersBelow);
    for (int start = 0; start < 12; ++start) {
      Loop loop;
      for (int edge = start; next[edge] != NotCut; edge = std::exchange(next[edge], NotCut)) loop.push_back(edge);
      if (!loop.empty()) Triangulate(loop, cases[cornersBelow]);
    }
  }
  return cases;
}

QVector3D UpwardNormal(const std::array<QVector3D, 3>& p) {
  const QVector3D normal = QVector3D::crossProduct(p[2] - p[0], p[1] - p[0]);
  const float length = std::sqrt(normal.lengthSquared());
  if (length == 0) return {};
  return normal * ((normal.z() > 0 ? 1 : -1) / length);
}

}  // namespace

QVector3D InterpolateIsoVertex(double iso, const QVector3D& p1, const QVector3D& p2, double va, double vb) {
  constexpr double Close = 1e-5;
  if (std::abs(iso - va) < Close) return p1;
  if (std::abs(iso - vb) < Close) return p2;
  if (std::abs(va - vb) < Close) return p1;
  return p1 + static_cast<float>((iso - va) / (vb - va)) * (p2 - p1);
}

int PolygoniseCell(const IsoCubeCell& cell, double iso, IsoTriangles& triangles) {
  static const auto cases = DeriveCases();
  int cornersBelow = 0;
  for (int n = 0; n < 8; ++n) cornersBelow |= (cell.values[n] < iso) << n;

  int count = 0;
  for (const auto& edges : cases[cornersBelow]) {
    IsoTriangle& triangle = triangles[count++];
    triangle.edges = edges;
    for (int n = 0; n < 3; ++n) {
      const int from = CubeEdges[edges[n]].from, to = CubeEdges[edges[n]].to;
      triangle.vertices[n] =
          InterpolateIsoVertex(iso, cell.corners[from], cell.corners[to], cell.values[from], cell.values[to]);
    }
    triangle.normal = UpwardNormal(triangle.vertices);
  }
  return count;
}

}  // namespace quorvel
