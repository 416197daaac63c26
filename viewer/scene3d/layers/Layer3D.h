#pragma once

#include "viewer/scene3d/MapLayout3D.h"
#include "viewer/scene3d/geometry/Mesh.h"

namespace quorvel {

// Something that the scene shows. It builds its geometry when that is first needed after a change, and keeps it.
class TLayer3D {
 public:
  explicit TLayer3D(TMapLayout3D& layout3D) : Layout3D(&layout3D) {}
  TLayer3D(const TLayer3D&) = delete;
  virtual ~TLayer3D() = default;

  bool Visible = false;
  TMapLayout3D* Layout3D;

  int x_grids() const { return Layout3D->Layout2DContext->x_grids; }
  int y_grids() const { return Layout3D->Layout2DContext->y_grids; }
  int z_grids() const { return Layout3D->z_grids; }

  // The geometry, null while the layer is not shown. It needs the layout's bounds and the arrays in their full size.
  SharedMesh DrawLayer(bool hasChanged) {
    if (hasChanged) DiscardGeometry();
    if (!IsShown()) return nullptr;
    if (!geometry_) geometry_ = std::make_shared<const Mesh>(BuildGeometry());
    return geometry_;
  }

  void DiscardGeometry() { geometry_.reset(); }  // for a change that concerns this layer alone

 private:
  virtual bool IsShown() const { return Visible; }
  virtual Mesh BuildGeometry() = 0;

  SharedMesh geometry_;
};

}  // namespace quorvel
