#pragma once

#include "viewer/map2d/layers/DataLegend.h"
#include "viewer/scene3d/layers/SpecialLayer3D.h"

namespace quorvel {

// The faces that a cell's three facade values belong to: X wall, Y wall and the roof of the cell below.
inline constexpr Side FacadeSides[3] = {LowX, LowY, LowZ};

// Values on walls and roofs, drawn in the colours of its legend. A face with the legend's NoDataID has none.
class TFacadelayer3D : public TBaselayer3DTriple {
 public:
  TFacadelayer3D(TMapLayout3D& layout3D, const TSpeciallayer3D& speciallayer3D);

  TDatalayerLegend Legend;
  int OutlineColor3D = 0;  // of the walls' borders; those of roofs are black
  bool DisplayX = true, DisplayY = true, DisplayZ = true;
  const TSpeciallayer3D* assignedSpecial3D;  // tells on which side of a face the building is
  bool ShowBorders = false;

  void ResetLayerSettings() override;
  void FindMinMax() override;  // also for the legend, which is fitted to it

 private:
  Mesh BuildGeometry() override;
};

}  // namespace quorvel
