#include "viewer/scene3d/layers/IsoSurfaceLayer3D.h"

#include "viewer/scene3d/geometry/SmoothSurface.h"

namespace quorvel {
namespace {

// Missing values would put a wall around every building.
bool IsCut(const std::array<double, 8>& values, double level) {
  int below = 0;
  for (const double value : values) below += value < level;
  const auto known = [](double value) { return value != MissingValue && std::isfinite(value); };
  return below > 0 && below < 8 && std::ranges::all_of(values, known);
}

// The centre of a cell between these grid lines. Those before the first and behind the last stand for the grid's edges.
float NodePlace(const std::vector<float>& lines, int cell) {
  const int cells = std::ssize(lines) - 1;
  return (lines[std::clamp(cell, 0, cells)] + lines[std::clamp(cell + 1, 0, cells)]) / 2;
}

}  // namespace

TIsosurfaceLayer3D::TIsosurfaceLayer3D(TMapLayout3D& layout3D, const TSpeciallayer3D& speciallayer3D)
    : TBaselayer3D(layout3D), legend(*layout3D.Layout2DContext), assignedSpeciallayer3D(&speciallayer3D) {
  ResetLayerSettings();
}

void TIsosurfaceLayer3D::ResetLayerSettings() {
  ClearLayer(0);
  Visible = false;
  settings = {};
  NoGradSpecialsIso3D = true;
  SwapSurfaceOrientationIso3D = false;
  linewidth = 1;
  legend.ResetSettings();
  legend.Visible = false;
}

std::array<double, 8> TIsosurfaceLayer3D::CornerValues(int i, int j, int k) const {
  const int east = i >= 0 && i + 1 < x_grids(), north = j >= 0 && j + 1 < y_grids(), up = k >= 0 && k + 1 < z_grids();
  i = std::max(i, 0), j = std::max(j, 0), k = std::max(k, 0);
  std::array<double, 8> values;
#pragma GCC unroll 8
  for (int n = 0; n < 8; ++n)
    values[n] = Data(i + CubeCorners[n].i * east, j + CubeCorners[n].j * north, k + CubeCorners[n].k * up);
  return values;
}

bool TIsosurfaceLayer3D::TouchesSpecials(int i, int j, int k) const {
  return std::ranges::any_of(CubeCorners, [&](const CellStep& corner) {
    return assignedSpeciallayer3D->At(i + corner.i, j + corner.j, k + corner.k) != 0;
  });
}

IsoCubeCell TIsosurfaceLayer3D::MakeGridCell(int i, int j, int k) const {
  IsoCubeCell cell{.corners = {}, .values = CornerValues(i, j, k)};
  for (int n = 0; n < 8; ++n)
    cell.corners[n] = {Layout3D->halfx + NodePlace(Layout3D->absX, i + CubeCorners[n].i),
                       Layout3D->halfy + NodePlace(Layout3D->absY, j + CubeCorners[n].j),
                       NodePlace(Layout3D->absheight, k + CubeCorners[n].k)};
  return cell;
}

Batch TIsosurfaceLayer3D::BuildSurface(const TIsosurface& surface) const {
  const TViewport3D grid = Cells();
  TViewport3D box = settings.viewport.Within(grid);
  if (box.z2 != settings.viewport.z2) box.z2 = grid.z2 - 1;  // the top layer only where it is asked for
  for (int* first : {&box.x1, &box.y1, &box.z1})
    if (*first == 0) *first = -1;

  SmoothSurface joined(box,
                       {.primitive = surface.showMesh ? Primitive::Lines : Primitive::Triangles,
                        .finish = Finish::Glossy,
                        .translucent = surface.transparency > 0,
                        .lineWidth = static_cast<float>(linewidth)},
                       ToRgba(Color2NRGB(surface.color), surface.transparency));
  IsoTriangles triangles;
  ForEachCell(box, [&](int i, int j, int k) {
    if (!IsCut(CornerValues(i, j, k), surface.levelValue)) return;
    const bool shown = !NoGradSpecialsIso3D || !TouchesSpecials(i, j, k);
    const IsoCubeCell cell = MakeGridCell(i, j, k);
    const int count = PolygoniseCell(cell, surface.levelValue, triangles);
    for (int n = 0; n < count; ++n) joined.Add(i, j, k, cell, triangles[n], shown);
  });
  return std::move(joined).Finished();
}

Mesh TIsosurfaceLayer3D::BuildGeometry() {
  Mesh mesh;
  for (const TIsosurface& surface : legend.VisibleSurfaces()) mesh.push_back(BuildSurface(surface));
  return mesh;
}

}  // namespace quorvel
