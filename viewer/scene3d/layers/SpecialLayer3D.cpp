#include "viewer/scene3d/layers/SpecialLayer3D.h"

#include <map>

namespace quorvel {
namespace {

constexpr int ItemsWithOutlines = 10;  // the first of the legend

// How the cells of one code are drawn.
struct Look {
  Rgba colour;
  bool translucent;
  int outlines;  // their batch in the mesh; -1 without any
  Rgba outlineColour;
};

// The four edges of each upright side in the order of Box::Face, as the sides of the cell that they touch.
constexpr Side EdgesOfXWall[] = {LowZ, HighY, HighZ, LowY};
constexpr Side EdgesOfYWall[] = {LowZ, HighX, HighZ, LowX};

}  // namespace

TSpeciallayer3D::TSpeciallayer3D(TMapLayout3D& layout3D, TSpeciallayer& speciallayer2D)
    : TBaselayer3D(layout3D), Legend(&speciallayer2D.legend), speciallayer2D_(speciallayer2D) {
  ResetLayerSettings();
}

void TSpeciallayer3D::ResetLayerSettings() {
  ClearLayer(0);
  Visible = true;
}

float TSpeciallayer3D::Across(int i, int j, int k, Side side) const {
  i += StepAcross[side].i;
  j += StepAcross[side].j;
  k += StepAcross[side].k;
  return Layout3D->isIn3DDomain(i, j, k) ? At(i, j, k) : 0;
}

void TSpeciallayer3D::AddBox(Batch& faces, int i, int j, int k, Rgba colour) const {
  const Box box = Layout3D->CellBox(i, j, k);
  for (const Side side : AllSides)
    if (Across(i, j, k, side) != Data(i, j, k)) faces.AddQuad(box.OutwardFace(side), OutwardNormal(side), colour);
}

// The edges of the cell's open walls behind which nothing follows.
void TSpeciallayer3D::AddOutline(Batch& lines, int i, int j, int k, Rgba colour) const {
  for (const Side wall : {LowX, HighX, LowY, HighY}) {
    if (Across(i, j, k, wall) == Data(i, j, k)) continue;
    const Quad corners = Layout3D->CellBox(i, j, k).Face(wall);
    const auto& edges = wall == LowX || wall == HighX ? EdgesOfXWall : EdgesOfYWall;
    for (int n = 0; n < 4; ++n)
      if (Across(i, j, k, edges[n]) == 0) lines.AddLine(corners[n], corners[(n + 1) % 4], colour);
  }
}

Mesh TSpeciallayer3D::BuildGeometry() {
  Mesh mesh = MeshOf(Batch{.closed = true}, Batch{.translucent = true});
  std::map<float, Look> looks;
  for (int n = 0; n < Legend->NrItems; ++n) {
    const auto& item = Legend->SpecialDefinitions[n];
    if (!item.Visible || item.ID == 0 || item.ID == MissingValue) continue;
    const bool outlined = item.DrawOutline3D && n < ItemsWithOutlines;
    looks[item.ID] = {.colour = ToRgba(Legend->GetBrushColorNRGB(item.ID, true), item.transparency3D),
                      .translucent = item.transparency3D > 0,
                      .outlines = outlined ? static_cast<int>(mesh.size()) : -1,
                      .outlineColour = ToRgba(Color2NRGB(item.OutlineColor3D))};
    if (outlined) mesh.push_back(Batch::Lines(item.OutlineWidth3D));
  }

  ForEachCell(Cells(), [&](int i, int j, int k) {
    const float code = Data(i, j, k);
    if (code == 0 || std::isnan(code)) return;
    const auto found = looks.find(code);
    if (found == looks.end()) return;
    const Look& look = found->second;
    AddBox(mesh[look.translucent ? 1 : 0], i, j, k, look.colour);
    if (look.outlines >= 0) AddOutline(mesh[look.outlines], i, j, k, look.outlineColour);
  });
  return mesh;
}

}  // namespace quorvel
