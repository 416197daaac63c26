// The whole page, in its fixed order.

#include <vector>

#include "viewer/document/VistrelMap.h"
#include "viewer/map2d/page/PageCanvas.h"

namespace quorvel {

void TVistrelMap::ArrangeLegends() {
  constexpr int LegendColumn = 2250;
  std::vector<TBaseLayerLegend*> stack{&Datalayer.Legend, &Speciallayer.legend, &Vectorlayer.Legend,
                                       &Symbollayer.legend};
  // PENDING: in a 3D map the 3D data, special, facade and iso-surface legends.
  std::erase_if(stack, [](const TBaseLayerLegend* legend) { return !legend->Visible; });

  int height = 0;
  for (TBaseLayerLegend* legend : stack) {
    if (height > 0 && legend->GetHeight() > 0) height += Maplayout.legendBoxSpacing;
    const int own = legend->GetHeight();
    legend->Position.x1 = LegendColumn;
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

void TVistrelMap::PlotMap() {
  Maplayout.SetMapHelperGeometry();
  Maplayout.SetupDimensions();
  Maplayout.SetTextDefaults();
  if (!is3DMode) PlotLayers2D();
  // PENDING: in a 3D map Render3DView, unless MovieRendering3D.
  Maplayout.DrawMapFrame(is3DMode);
  Maplayout.DrawMapFootnote();
  Maplayout.DrawTitle();
  ArrangeLegends();
  if (!is3DMode) PlotLegends2D();
  // PENDING: in a 3D map the legends of 3D data, iso-surfaces, facades and special layer.
}

void TVistrelMap::PlotOn(QImage& picture) {
  picture.fill(Qt::white);
  const PageCanvas page(Maplayout, picture);
  PlotMap();
}

}  // namespace quorvel
