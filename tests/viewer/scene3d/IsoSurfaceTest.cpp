#include <gtest/gtest.h>

#include <map>
#include <random>
#include <set>

#include "tests/viewer/scene3d/support/SceneWorld.h"
#include "viewer/map2d/page/PageCanvas.h"

namespace quorvel {
namespace {

using Point = std::array<float, 3>;
Point PointOf(const QVector3D& p) { return {p.x(), p.y(), p.z()}; }

QVector3D MiddleOf(const SceneWorld& world, int i, int j, int k) {
  const Box cell = world.Maplayout3D.CellBox(i, j, k);
  return (cell.low + cell.high) / 2;
}

// Every edge that doesn't lie in the border of the box belongs to two triangles, and no normal points down.
Batch ExpectNoHoles(SceneWorld& world) {
  const Batch surface = world.IsoSurfaceLayer3D.DrawLayer(true)->at(0);
  std::map<std::pair<Point, Point>, int> edges;
  for (std::size_t n = 0; n < surface.indices.size(); ++n) {
    const Vertex &from = surface.vertices[surface.indices[n]],
                 &to = surface.vertices[surface.indices[n / 3 * 3 + (n + 1) % 3]];
    ++edges[std::minmax(PointOf(from.position), PointOf(to.position))];
    EXPECT_GE(from.normal.Direction().z(), 0);
  }
  const TViewport3D grid = world.Grid();
  const Point low = PointOf(world.Maplayout3D.CellBox(0, 0, 0).low);
  Point high = PointOf(world.Maplayout3D.CellBox(grid.x2, grid.y2, grid.z2).high);
  high[2] = MiddleOf(world, 0, 0, grid.z2).z();
  int wrong = 0;
  for (const auto& [edge, triangles] : edges) {
    bool inBorder = false;
    for (int axis = 0; axis < 3; ++axis)
      inBorder |=
          edge.first[axis] == edge.second[axis] && (edge.first[axis] == low[axis] || edge.first[axis] == high[axis]);
    wrong += triangles != (inBorder ? 1 : 2);
  }
  EXPECT_GT(edges.size(), 500u);
  EXPECT_EQ(wrong, 0);
  return surface;
}

TEST(IsoSurface, ASphereIsClosedRoundAndSmooth) {
  SceneWorld world(16, 16, 16);
  for (int n = 0; n < 16; ++n) {  // rows and levels grow
    world.Page.yspacing[n] = 1.4f - 0.05f * n;
    world.Maplayout3D.zspacing[n] = 0.6f + 0.05f * n;
  }
  world.Maplayout3D.Set3DXYZBounds();
  const QVector3D centre(-0.3f, 0.2f, 7.4f);
  ForEachCell(world.Grid(), [&](int i, int j, int k) {
    world.IsoSurfaceLayer3D.Data(i, j, k) = MiddleOf(world, i, j, k).distanceToPoint(centre);
  });
  world.AddLevel(6);
  for (const Vertex& vertex : ExpectNoHoles(world).vertices) {
    const QVector3D outwards = vertex.position - centre;
    EXPECT_NEAR(outwards.length(), 6, 0.03);
    if (outwards.z() > 2) {
      EXPECT_GT(QVector3D::dotProduct(vertex.normal.Direction(), outwards / 6), 0.98);
    }
  }
}

// So many cells hold each of the 256 cases several times, beside all kinds of neighbours.
TEST(IsoSurface, RandomFieldsHaveNoHoles) {
  SceneWorld world(24, 22, 14, 0.7f);
  std::mt19937 random(1);
  ForEachCell(world.Grid(), [&](int i, int j, int k) { world.IsoSurfaceLayer3D.Data(i, j, k) = random() % 1000; });
  world.AddLevel(499.5f);
  const Batch surface = ExpectNoHoles(world);
  std::set<Point> places;
  for (const Vertex& vertex : surface.vertices) places.insert(PointOf(vertex.position));
  EXPECT_EQ(places.size(), surface.vertices.size()) << "one vertex, and so one normal, for each place";
}

TEST(IsoSurface, CutsOffASingleCorner) {
  SceneWorld world(2, 2, 2);
  IsoCubeCell cell = world.IsoSurfaceLayer3D.MakeGridCell(0, 0, 0);
  IsoTriangles triangles;
  EXPECT_EQ(PolygoniseCell(cell, 0, triangles), 0);
  cell.values = {1, 1, 1, 0, 1, 1, 1, 1};
  ASSERT_EQ(PolygoniseCell(cell, 0.5, triangles), 1);
  EXPECT_EQ(triangles[0].edges, (std::array{2, 3, 11}));
  EXPECT_EQ(triangles[0].vertices[2], QVector3D(-0.5, -0.5, 1));
  ASSERT_EQ(PolygoniseCell(cell, 0.000005, triangles), 1);
  for (const QVector3D& vertex : triangles[0].vertices) EXPECT_EQ(vertex, cell.corners[3]);
}

TEST(IsoSurface, KeepsOutOfMissingValuesSpecialsAndTheRestOfTheGrid) {
  SceneWorld world(4, 4, 2);
  TIsosurfaceLayer3D& layer = world.IsoSurfaceLayer3D;
  world.Fill(layer, {0, 3, 0, 3, 1, 1}, 2);
  TIsosurface& level = world.AddLevel(1);
  const auto cells = [&] { return layer.DrawLayer(true)->at(0).indices.size() / 6; };  // two triangles in each
  EXPECT_EQ(cells(), 25u) << "from edge to edge, cut at the cells' centres";
  layer.Data(1, 1, 1) = -999;
  EXPECT_EQ(cells(), 21u);
  world.Special3D.Data(3, 3, 0) = 11;
  EXPECT_EQ(cells(), 17u);
  layer.NoGradSpecialsIso3D = false;
  layer.settings.viewport.x1 = 3;
  EXPECT_EQ(cells(), 5u);
  level.showMesh = true;
  EXPECT_EQ(cells(), 10u) << "three lines for each triangle";
}

TEST(IsoSurfaceLegend, HoldsTenLevelsAndShowsTheVisibleOnes) {
  SceneWorld world(1, 1, 1);
  TIsoSurfaceLayerLegend& legend = world.IsoSurfaceLayer3D.legend;
  legend.IsoSurface[0].levelName = "of the map before";
  legend.AddSurface();
  EXPECT_EQ(legend.IsoSurface[0].levelName, "");
  world.AddLevel(30);
  while (legend.AddSurface()) continue;
  EXPECT_EQ(legend.nrSurfaces, 10);
  EXPECT_EQ(legend.GetHeight(), 0);
  legend.Visible = true;
  EXPECT_EQ(legend.GetHeight(), 60);

  QImage page(MapPageWidth / 4, MapPageHeight / 4, QImage::Format_RGB32);
  legend.Position = {2250, 500};
  {
    const PageCanvas canvas(world.Page, page);
    legend.Plot(true);
  }
  EXPECT_EQ(page.pixelColor(2300 / 4, (legend.Position.y2 - 30) / 4), Qt::green);
}

}  // namespace
}  // namespace quorvel
