#pragma once

#include "viewer/scene3d/geometry/MarchingCubes.h"
#include "viewer/scene3d/layers/IsoSurfaceLegend.h"
#include "viewer/scene3d/layers/SpecialLayer3D.h"

namespace quorvel {

struct TIsosurfacelayer3DSettings {
  TViewport3D viewport;
};

// Surfaces of equal value through the layer's data, one for each visible level of its legend.
class TIsosurfaceLayer3D : public TBaselayer3D {
 public:
  TIsosurfaceLayer3D(TMapLayout3D& layout3D, const TSpeciallayer3D& speciallayer3D);

  TIsoSurfaceLayerLegend legend;
  const TSpeciallayer3D* assignedSpeciallayer3D;
  TIsosurfacelayer3DSettings settings;
  int linewidth = 1;                         // of wire meshes
  bool NoGradSpecialsIso3D = true;           // no surface between cells of which one holds something special
  bool SwapSurfaceOrientationIso3D = false;  // only kept

  void ResetLayerSettings() override;
  void SetFullViewport() { settings.viewport = Layout3D->WholeGrid(); }

  // The cube between the centres of a cell and of its neighbours to the east, north and above, with their values. At
  // the grid's edges it ends there, with the value of the outermost cell; the first cubes have the index -1.
  IsoCubeCell MakeGridCell(int i, int j, int k) const;

 private:
  Mesh BuildGeometry() override;
  Batch BuildSurface(const TIsosurface& surface) const;
  std::array<double, 8> CornerValues(int i, int j, int k) const;
  bool TouchesSpecials(int i, int j, int k) const;
};

}  // namespace quorvel
