#pragma once

#include "common/system/Field.h"
#include "viewer/scene3d/Viewport3D.h"
#include "viewer/scene3d/geometry/MarchingCubes.h"
#include "viewer/scene3d/geometry/Mesh.h"

namespace quorvel {

// Joins the triangles of the cells of a box into one surface. Triangles that meet in a point share a vertex, whose
// normal is the mean of theirs. The cells must come with i never falling.
class SmoothSurface {
 public:
  // Fills a batch of triangles, or one of lines with the triangles' edges.
  SmoothSurface(const TViewport3D& box, Batch batch, Rgba colour);

  // A triangle that is not shown still has its part in the normals of its neighbours.
  void Add(int i, int j, int k, const IsoCubeCell& cell, const IsoTriangle& triangle, bool shown);
  Batch Finished() &&;

 private:
  // A vertex lies on a node of the grid or on one of the three edges that start there. Each of these places has the
  // number of its vertex, counted from 1.
  using Places = std::array<std::uint32_t, 4>;
  static constexpr int OnTheNode = 3;

  void MoveTo(int i);
  std::uint32_t VertexAt(int j, int k, const IsoCubeCell& cell, const CubeEdge& edge, const QVector3D& position);

  TViewport3D box_;
  Batch batch_;
  Rgba colour_;
  LongList<QVector3D> normalSums_;
  int i_;
  std::array<Field2<Places>, 2> nodes_;  // (j, k) of the planes i_ and i_ + 1
};

}  // namespace quorvel
