// The whole page, in its fixed order.

#include <algorithm>
#include <vector>

#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/map2d/layers/LegendColumn.h"
#include "viewer/map2d/page/PageCanvas.h"
#include "viewer/scene3d/render/BitmapRender.h"

namespace quorvel {

std::vector<TBaseLayerLegend*> TVistrelMap::ArrangeLegends() {
  // Under a centred heading a wide map reaches into the legends' column.
  const int mapEnd = is3DMode ? Maplayout.ViewFrame.x2 : std::min(Maplayout.MapCore.x2, Maplayout.ViewFrame.x2);
  const int column = std::max(2250, mapEnd + 50);
  std::vector<TBaseLayerLegend*> stack{&Datalayer.Legend, &Speciallayer.legend, &Vectorlayer.Legend,
                                       &Symbollayer.legend};
  if (is3DMode) stack = {&Datalayer3D.Legend, Special3D.Legend, &FacadeLayer3D.Legend, &IsoSurfaceLayer3D.legend};
  std::erase_if(stack, [this](const TBaseLayerLegend* legend) {
    if (!legend->Visible) return true;
    if (legend == &IsoSurfaceLayer3D.legend) return !IsFilled(lcIsoSurface);
    return legend->DataMinvalue > legend->DataMaxvalue;  // see ValueRange
  });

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
  return stack;
}

void TVistrelMap::PlotLegends(int top) {
  const std::vector<TBaseLayerLegend*> stack = ArrangeLegends();
  if (stack.empty()) return;
  LegendRoom room{top, Maplayout.ViewFrame.y2};
  if (!is3DMode) room.KeepClearOf(Maplayout.NorthArrow, stack.front()->Position.x1);
  PlotLegendColumn(stack, room, is3DMode);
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
  if (Maplayout.NorthArrow.IsShown()) Maplayout.NorthArrow.Draw(*Maplayout.mycanvas);
}

// On the screen the 3D panel lies over it; pictures, prints and metafiles have only this.
void TVistrelMap::PlotView3D(SceneDetail detail) {
  const auto [x1, y1, x2, y2] = Maplayout.ViewFrame;
  if (detail == SceneDetail::ForPaper)
    RenderHighResBitmap({.width = x2 - x1 - 2, .height = y2 - y1 - 2});
  else
    Copy3DViewToBitmap(false);
  const int inset = detail == SceneDetail::ForPaper ? 2 : 3;
  if (!Render3DBitmap.isNull())
    Maplayout.mycanvas->StretchDraw({x1 + inset, y1 + inset, x2 - inset, y2 - inset}, Render3DBitmap);
}

void TVistrelMap::PlotMap(SceneDetail detail) {
  Maplayout.SetMapHelperGeometry();
  Maplayout.SetupDimensions();
  Maplayout.SetTextDefaults();
  if (!is3DMode) PlotLayers2D();
  if (is3DMode && !MovieRendering3D) PlotView3D(detail);
  Maplayout.DrawMapFrame(is3DMode);
  Maplayout.DrawMapFootnote();
  const int belowTitle = Maplayout.DrawTitle();
  PlotLegends(belowTitle);
  if (is3DMode) return;
  Particlelayer.DrawTrajectoryLayer();
  if (Particlelayer.ParticleAnimationMode == 1) Particlelayer.AnimateParticles();
}

void TVistrelMap::PlotOn(QImage& picture) {
  picture.fill(Qt::white);
  const PageCanvas page(Maplayout, picture);
  PlotMap();
}

}  // namespace quorvel
