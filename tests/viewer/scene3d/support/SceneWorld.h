#pragma once

#include "viewer/base/MapBitmap.h"
#include "viewer/scene3d/Scene3D.h"
#include "viewer/scene3d/render/Picking.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {

struct PageOfScene {
  PageOfScene(int nx, int ny, int nz, float spacing) {
    MapGridsX = nx, MapGridsY = ny, MapGridsZ = nz;
    Page.ResetMapLayout(nx, ny, spacing, spacing);
    Specials.Visible = true;
  }
  TMapLayout Page;
  TSpeciallayer Specials{Page};
};

// An empty 3D map of cubes, without floor and light, and with the values of the view at their start. The legends of
// data and facades show values below 1 in blue, all others in red.
class SceneWorld : public PageOfScene, public TScene3D {
 public:
  static constexpr int Red = 0x0000FF, Green = 0x00FF00, Blue = 0xFF0000;

  SceneWorld(int nx, int ny, int nz, float spacing = 1) : PageOfScene(nx, ny, nz, spacing), TScene3D(Page, Specials) {
    is3DMode = true;
    Reset3DScene(nz, spacing);
    Maplayout3D.Set3DXYZBounds();
    Maplayout3D.ShowBaseFloor3D = Maplayout3D.ShowFloorGrid3D = Maplayout3D.Light3D = false;
    for (TDatalayerLegend* legend : {&Datalayer3D.Legend, &FacadeLayer3D.Legend}) {
      legend->autoscale = false;
      legend->firstvalueLegend = legend->firstcolor = 0;
      legend->numbercolors = 2;
      legend->ColorPalette->Colors[0].Blue = legend->ColorPalette->Colors[1].Red = 255;
    }
    ZoomFactor = 5;
    View3DChanged = true;
    StereoView3D = false;
    PickedWallKind = NothingPicked;
  }

  TSpecialDefinitions& AddItem(int id, int colour) {
    auto& item = Specials.legend.SpecialDefinitions[Specials.legend.BearNewLegendItem()];
    item.ID = id;
    item.Color3D = colour;
    item.DrawOutline3D = false;
    return item;
  }

  TIsosurface& AddLevel(float value) {
    IsoSurfaceLayer3D.Visible = true;
    auto& legend = IsoSurfaceLayer3D.legend;
    legend.AddSurface();
    return legend.IsoSurface[legend.nrSurfaces - 1] = {.levelValue = value, .visible = true, .color = Green};
  }

  template <class Cell>
  static void Fill(TCellLayer3D<Cell>& layer, const TViewport3D& box, const std::type_identity_t<Cell>& value) {
    ForEachCell(box, [&](int i, int j, int k) { layer.Data(i, j, k) = value; });
  }

  TViewport3D Grid() const { return Maplayout3D.WholeGrid(); }
  TCameraPosition& Eye() { return Maplayout3D.Camera.Position; }
};

// Where a point of the scene lies in the view that was rendered last.
inline QPoint PixelOf(const QVector3D& point) {
  const auto& [size, frustum, modelView, depths] = View3DDepths;
  const QVector3D seen = modelView.map(point);
  return QPoint(size.width() / 2.0 * (1 + seen.x() / -seen.z() / frustum.right),
                size.height() / 2.0 * (1 - seen.y() / -seen.z() / frustum.top));
}
inline QColor ColourOf(const QVector3D& point) { return View3DImage.pixelColor(PixelOf(point)); }

}  // namespace quorvel
