#include "viewer/scene3d/geometry/SmoothSurface.h"

namespace quorvel {

SmoothSurface::SmoothSurface(const TViewport3D& box, Batch batch, Rgba colour)
    : box_(box), batch_(std::move(batch)), colour_(colour), i_(box.x1) {
  for (auto& plane : nodes_) plane.Resize(std::max(box.y2 - box.y1 + 2, 0), std::max(box.z2 - box.z1 + 2, 0));
}

void SmoothSurface::MoveTo(int i) {
  for (; i_ < i; ++i_) {
    std::swap(nodes_[0], nodes_[1]);
    nodes_[1].Fill({});
  }
}

std::uint32_t SmoothSurface::VertexAt(int j, int k, const IsoCubeCell& cell, const CubeEdge& edge,
                                      const QVector3D& position) {
  const bool atStart = position[edge.axis] == cell.corners[edge.from][edge.axis];
  const bool atEnd = position[edge.axis] == cell.corners[edge.to][edge.axis];
  const CellStep node = CubeCorners[atEnd ? edge.to : edge.from];
  Places& places = nodes_[node.i](j - box_.y1 + node.j, k - box_.z1 + node.k);
  std::uint32_t& number = places[atStart || atEnd ? OnTheNode : edge.axis];
  if (number == 0) {
    batch_.vertices.push_back({position, colour_});
    normalSums_.emplace_back();
    number = batch_.vertices.size();
  }
  return number - 1;
}

void SmoothSurface::Add(int i, int j, int k, const IsoCubeCell& cell, const IsoTriangle& triangle, bool shown) {
  MoveTo(i);
  std::array<std::uint32_t, 3> corners;
  for (int n = 0; n < 3; ++n) corners[n] = VertexAt(j, k, cell, CubeEdges[triangle.edges[n]], triangle.vertices[n]);
  for (int n = 0; n < 3; ++n) {
    normalSums_[corners[n]] += triangle.normal;
    if (!shown) continue;
    batch_.indices.push_back(corners[n]);
    if (batch_.primitive == Primitive::Lines) batch_.indices.push_back(corners[(n + 1) % 3]);
  }
}

Batch SmoothSurface::Finished() && {
  if (batch_.indices.empty()) batch_.vertices.clear();
  for (std::size_t n = 0; n < batch_.vertices.size(); ++n) {
    const float length = std::sqrt(normalSums_[n].lengthSquared());
    if (length > 0) batch_.vertices[n].normal = normalSums_[n] / length;
  }
  return std::move(batch_);
}

}  // namespace quorvel
