#include "viewer/scene3d/render/Picking.h"

#include "common/text/Numbers.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {
namespace {

constexpr const char* KindCaptions[] = {"Facade (X Wall)", "Facade (Y Wall)", "Roof (Z Wall)"};

TViewport3D pickedIn;  // the grid of the last pick

// A depth is no more exact than this.
double ToDecimetres(double metres) { return RoundToDigit(metres, -1) + 0.0; }

// Where a coordinate lies between the grid lines of its axis. The lines are rounded like the coordinate, or a face at
// 2.44 m would be sought in the cell below it.
struct Place {
  int cell = -1;
  double fromItsStart = 0;
};
Place PlaceOf(double metres, const std::vector<float>& lines) {
  for (int n = 0; n + 1 < std::ssize(lines); ++n)
    if (metres >= ToDecimetres(lines[n]) && metres < ToDecimetres(lines[n + 1]))
      return {n, metres - ToDecimetres(lines[n])};
  return {};
}

int NearestWallKind(double ex, double ey, double ez) {
  if (ex < ey) return ex < ez ? 0 : 2;
  return ey < ez ? 1 : 2;
}

}  // namespace

PickReadOut Pick3DFacadeElement(int x, int y) { return PickAtPoint(Scene(), View3DDepths.UnprojectScreenPoint(x, y)); }

PickReadOut PickAtPoint(const TScene3D& scene, const std::optional<QVector3D>& point) {
  const TMapLayout3D& layout = scene.Maplayout3D;
  PickedWallKind = NothingPicked;
  if (!point) return {};
  const double x = ToDecimetres(point->x() - layout.halfx), y = ToDecimetres(point->y() - layout.halfy);
  const double z = ToDecimetres(point->z());
  const auto [i, ex] = PlaceOf(x, layout.absX);
  const auto [j, ey] = PlaceOf(y, layout.absY);
  const auto [k, ez] = PlaceOf(z, layout.absheight);
  if (!layout.isIn3DDomain(i, j, k)) return {};

  PickedCell = {i, j, k};
  pickedIn = layout.WholeGrid();
  PickReadOut readOut{
      .kooGrid = "Grid: " + IntText(i) + "," + IntText(j) + "," + IntText(k),
      .kooReal = "Real: " + FixedText(x, 0, 2) + "m," + FixedText(y, 0, 2) + "m," + FixedText(z, 0, 2) + " m"};
  const int kind = NearestWallKind(ex, ey, ez);
  const float value = scene.FacadeLayer3D.At(i, j, k)[kind];
  if (value == MissingValue) return readOut;
  PickedWallKind = kind;
  readOut.caption = KindCaptions[kind];
  readOut.value = FixedText(value, 4);
  readOut.unit = scene.FacadeLayer3D.Legend.nameDataUnit;
  return readOut;
}

SharedMesh DrawPickedElementMarker(const TMapLayout3D& layout) {
  if (pickedIn != layout.WholeGrid()) PickedWallKind = NothingPicked;
  if (PickedWallKind == NothingPicked) return nullptr;
  const Side side = FacadeSides[PickedWallKind];
  const Quad corners = layout.CellBox(PickedCell[0], PickedCell[1], PickedCell[2]).Face(side);
  Batch frames = Batch::Lines(1);
  for (const QVector3D& aside : {0.05f * OutwardNormal(side), -0.05f * OutwardNormal(side)})
    for (int n = 0; n < 4; ++n) frames.AddLine(corners[n] + aside, corners[(n + 1) % 4] + aside, {255, 0, 0});
  return std::make_shared<const Mesh>(MeshOf(frames));
}

}  // namespace quorvel
