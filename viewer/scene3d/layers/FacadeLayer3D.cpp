#include "viewer/scene3d/layers/FacadeLayer3D.h"

namespace quorvel {

TFacadelayer3D::TFacadelayer3D(TMapLayout3D& layout3D, const TSpeciallayer3D& speciallayer3D)
    : TBaselayer3DTriple(layout3D), Legend(*layout3D.Layout2DContext), assignedSpecial3D(&speciallayer3D) {
  ResetLayerSettings();
}

void TFacadelayer3D::ResetLayerSettings() {
  Visible = false;
  Legend.ResetSettings();
  Legend.Visible = false;
  ClearLayer(MissingValue);
  OutlineColor3D = 0;
  ShowBorders = false;
  DisplayX = DisplayY = DisplayZ = true;
}

void TFacadelayer3D::FindMinMax() {
  FindRange(0, 2, Legend.NoDataID);
  Legend.FitTo(minvalue, maxvalue);
}

Mesh TFacadelayer3D::BuildGeometry() {
  FindMinMax();
  const bool displayed[] = {DisplayX, DisplayY, DisplayZ};
  const Rgba wallBorder = ToRgba(Color2NRGB(OutlineColor3D));
  Batch faces{.finish = Finish::Keyed};
  Batch borders = Batch::Lines(2);
  ForEachCell(Cells(), [&](int i, int j, int k) {
    for (int kind = 0; kind < 3; ++kind) {
      const float value = Data(i, j, k)[kind];
      if (value == Legend.NoDataID || !displayed[kind]) continue;
      const Side side = FacadeSides[kind];
      const Quad corners = Layout3D->CellBox(i, j, k).Face(side);
      const bool inBuilding = assignedSpecial3D->At(i, j, k) == BuildingCode3D;
      faces.AddQuad(corners, inBuilding ? OutwardNormal(side) : -OutwardNormal(side),
                    ToRgba(Legend.GetBrushColorNRGB(value)));
      if (ShowBorders) borders.AddBorder(corners, side == LowZ ? Black : wallBorder);
    }
  });
  return MeshOf(faces, borders);
}

}  // namespace quorvel
