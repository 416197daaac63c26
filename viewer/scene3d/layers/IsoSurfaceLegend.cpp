#include "viewer/scene3d/layers/IsoSurfaceLegend.h"

#include <algorithm>

#include "common/text/Numbers.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

constexpr int RowHeight = 50;
constexpr TColor MeshGrey = 0x808080;

TIsosurface NewSurface(int index) { return {.color = index + 1 < MaxIsoSurfaces ? clWhite : clBlack}; }

}  // namespace

void TIsoSurfaceLayerLegend::ResetSettings() {
  ResetBase("<Place title Isosurf3D>", "");
  Visible = UseLevelValueAsCaption = true;
  nrSurfaces = 0;
  for (int n = 0; n < MaxIsoSurfaces; ++n) IsoSurface[n] = NewSurface(n);
}

bool TIsoSurfaceLayerLegend::AddSurface() {
  if (nrSurfaces >= MaxIsoSurfaces) return false;
  IsoSurface[nrSurfaces] = NewSurface(nrSurfaces);
  ++nrSurfaces;
  return true;
}

std::vector<TIsosurface> TIsoSurfaceLayerLegend::VisibleSurfaces() const {
  std::vector<TIsosurface> surfaces;
  for (int n = 0; n < std::min(nrSurfaces, MaxIsoSurfaces); ++n)
    if (IsoSurface[n].visible) surfaces.push_back(IsoSurface[n]);
  return surfaces;
}

int TIsoSurfaceLayerLegend::GetHeight() const { return Visible ? 10 + RowHeight * VisibleSurfaces().size() : 0; }

void TIsoSurfaceLayerLegend::Plot(bool) {
  if (!Visible) return;
  Canvas& canvas = *Layout.mycanvas;
  int y = PlotTitle();
  SetLabelStyle();
  Position.x2 = LabelColumn();
  for (const TIsosurface& surface : VisibleSurfaces()) {
    canvas.Pen.Color = surface.showMesh ? surface.color : clBlack;
    canvas.Brush = {surface.showMesh ? MeshGrey : surface.color};
    canvas.Rectangle(Position.x1, y, Position.x1 + fineadjust.WidthSymbols, y + fineadjust.heightSymbols);
    const std::string caption = UseLevelValueAsCaption ? FixedText(surface.levelValue, 3) : surface.levelName;
    PlotLabel(LabelColumn(), y, caption + " " + nameDataUnit);
    Position.x2 = std::max(Position.x2, LabelColumn() + canvas.TextWidth(surface.levelName));
    y += RowHeight;
  }
  Position.y2 = y;
}

}  // namespace quorvel
