// The whole page, in its fixed order.

#include <algorithm>
#include <vector>

#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/map2d/page/PageCanvas.h"
#include "viewer/scene3d/render/BitmapRender.h"

namespace quorvel {

void TVistrelMap::ArrangeLegends() {
  // Under a centred heading a wide map reaches into the legends' column.
  const int mapEnd = is3DMode ? Maplayout.ViewFrame.x2 : std::min(Maplayout.MapCore.x2, Maplayout.ViewFrame.x2);
  const int column = std::max(2250, mapEnd + 50);
  std::vector<TBaseLayerLegend*> stack{&Datalayer.Legend, &Speciallayer.legend, &Vectorlayer.Legend,
                                       &Symbollayer.legend};
  if (is3DMode) stack = {&Datalayer3D.Legend, Special3D.Legend, &FacadeLayer3D.Legend, &IsoSurfaceLayer3D.legend};
  std::erase_if(stack, [](const TBaseLayerLegend* legend) { return !legend->Visible; });

  int height = 0;
  for (TBaseLayerLegend* legend : stack) {
    if (height > 0 && legend->GetHeight() > 0) height += Maplayout.legendBoxSpacing;
    const int own = legend->GetHeight();
    legend->Position.x1 = column;
    legend->Position.y1 = height;
    height += own;
  }
  const int top = (Maplayout.MapCore.y1 + Maplayout.MapCore.y2) / 2 - height / 2 + 50;
  for (TBaseLayerLegend* legend : stack) legend->Position.y1 += top;
}

void TVistrelMap::PlotLayers2D() {
  if (WMFlayer.WMFpresent && WMFlayer.DrawWMFFirst) WMFlayer.DrawLayer();
  Datalayer.DrawLayer();
  if (Contourlayer.Visible) Contourlayer.DrawLayer();
  Speciallayer.DrawLayer();
  Vectorlayer.DrawLayer();
  if (WMFlayer.WMFpresent && !WMFlayer.DrawWMFFirst) WMFlayer.DrawLayer();
  Symbollayer.DrawLayer();
  Markuplayer.Drawlayer();
  if (Maplayout.mapCoreShape == TMapLayout::RectangularCore) {
    Maplayout.LabelXAxis();
    Maplayout.LabelYAxis();
  }
  if (Maplayout.NorthArrow.Show || Maplayout.NorthArrow.ShowSecondary) Maplayout.NorthArrow.Draw(*Maplayout.mycanvas);
}

void TVistrelMap::PlotLegends2D() {
  Datalayer.Legend.Plot(false);
  Speciallayer.legend.Plot(false);
  Vectorlayer.Legend.Plot(false);
  Symbollayer.legend.Plot(false);
  Particlelayer.DrawTrajectoryLayer();
  if (Particlelayer.ParticleAnimationMode == 1) Particlelayer.AnimateParticles();
}

// On the screen the 3D panel lies over it; pictures and metafiles have only this.
void TVistrelMap::PlotView3D() {
  Copy3DViewToBitmap(false);
  const TMapRect frame = Maplayout.ViewFrame;
  if (!Render3DBitmap.isNull())
    Maplayout.mycanvas->StretchDraw({frame.x1 + 3, frame.y1 + 3, frame.x2 - 3, frame.y2 - 3}, Render3DBitmap);
}

void TVistrelMap::PlotLegends3D() {
  Datalayer3D.Legend.Plot(true);
  IsoSurfaceLayer3D.legend.Plot(true);
  FacadeLayer3D.Legend.Plot(true);
  Special3D.Legend->Plot(true);
}

void TVistrelMap::PlotMap() {
  Maplayout.SetMapHelperGeometry();
  Maplayout.SetupDimensions();
  Maplayout.SetTextDefaults();
  if (!is3DMode) PlotLayers2D();
  if (is3DMode && !MovieRendering3D) PlotView3D();
  Maplayout.DrawMapFrame(is3DMode);
  Maplayout.DrawMapFootnote();
  Maplayout.DrawTitle();
  ArrangeLegends();
  is3DMode ? PlotLegends3D() : PlotLegends2D();
}

void TVistrelMap::PlotOn(QImage& picture) {
  picture.fill(Qt::white);
  const PageCanvas page(Maplayout, picture);
  PlotMap();
}

}  // namespace quorvel
