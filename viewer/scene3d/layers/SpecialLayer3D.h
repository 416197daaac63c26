#pragma once

#include "viewer/map2d/layers/SpecialLayer.h"
#include "viewer/scene3d/layers/BaseLayer3D.h"

namespace quorvel {

inline constexpr float BuildingCode3D = 1;

// What stands in each cell, as the ID of an item of the special legend; 0 is nothing. Drawn as boxes with outlines.
class TSpeciallayer3D : public TBaselayer3D {
 public:
  // Legend and visibility are those of the map's 2D special layer; its own Visible is only kept.
  TSpeciallayer3D(TMapLayout3D& layout3D, TSpeciallayer& speciallayer2D);

  TSpeciallayerLegend* Legend;

  void ResetLayerSettings() override;

 private:
  bool IsShown() const override { return speciallayer2D_.Visible; }
  Mesh BuildGeometry() override;
  void AddBox(Batch& faces, int i, int j, int k, Rgba colour) const;
  void AddOutline(Batch& lines, int i, int j, int k, Rgba colour) const;
  float Across(int i, int j, int k, Side side) const;

  const TSpeciallayer& speciallayer2D_;
};

}  // namespace quorvel
