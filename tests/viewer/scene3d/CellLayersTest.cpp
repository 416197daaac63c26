#include <gtest/gtest.h>

#include "tests/viewer/scene3d/support/SceneWorld.h"

namespace quorvel {
namespace {

int Quads(const Batch& batch) { return batch.vertices.size() / 4; }

// Every quad has its normal, and its front, turned away from the point.
void ExpectFacingAwayFrom(const Batch& batch, const QVector3D& inside) {
  for (auto quad = batch.vertices.begin(); quad != batch.vertices.end(); quad += 4) {
    EXPECT_GT(QVector3D::dotProduct(quad->normal.Direction(), quad->position - inside), 0);
    if (!batch.closed) continue;
    EXPECT_EQ(QVector3D::normal(quad[0].position, quad[1].position, quad[2].position), quad->normal.Direction());
  }
}

TEST(SpecialLayer3D, DrawsTheOuterFacesAndEdgesOfEachItem) {
  SceneWorld world(4, 1, 2);
  world.AddItem(1, world.Red).DrawOutline3D = true;
  world.AddItem(7, world.Green).transparency3D = 0.5f;
  world.Fill(world.Special3D, {0, 1, 0, 0, 0, 0}, 1);
  world.Special3D.Data(3, 0, 1) = 7;
  world.Special3D.Data(3, 0, 0) = 9;  // not in the legend

  const Mesh mesh = *world.Special3D.DrawLayer(true);
  ASSERT_EQ(mesh.size(), 3u);
  EXPECT_EQ(Quads(mesh[0]), 10);
  ExpectFacingAwayFrom(mesh[0], {-1, 0, 0.5});
  EXPECT_EQ(Quads(mesh[1]), 6);
  EXPECT_EQ(mesh[1].vertices[0].colour, (Rgba{0, 255, 0, 128}));
  EXPECT_EQ(mesh[2].vertices.size(), 2u * (12 + 8)) << "around top and bottom; each corner from both its walls";
  for (std::size_t n = 0; n < mesh[2].vertices.size(); n += 2)
    EXPECT_FALSE(mesh[2].vertices[n].position.x() == -1 && mesh[2].vertices[n + 1].position.x() == -1);

  world.Specials.Visible = false;
  EXPECT_FALSE(world.Special3D.DrawLayer(false));
}

TEST(SpecialLayer3D, OnlyTheFirstTenItemsHaveOutlines) {
  SceneWorld world(1, 1, 1);
  for (int id = 1; id <= 11; ++id) world.AddItem(id, 0).DrawOutline3D = true;
  for (const auto& [id, outlined] : {std::pair(10, true), {11, false}}) {
    world.Special3D.Data(0, 0, 0) = id;
    EXPECT_EQ(!world.Special3D.DrawLayer(true)->back().vertices.empty(), outlined);
  }
}

TEST(DataLayer3D, DrawsTheWallsOfWhatIsSelected) {
  const struct {
    TDatalayer3DSettings settings;
    bool flat;
    int quads;
  } cases[] = {{{}, false, 2 * (4 * 3 + 4 * 2 + 3 * 2)},
               {{}, true, 24},
               {{.ShrinkDataVolume3D = 10}, false, 24 * 6},
               {{.Viewport = {1, 1, -1, 999, 0, 0}, .SelectByLocation = true}, false, 14},
               {{.Viewport = {1, 1, -1, 999, 0, 0}}, false, 52},
               {{.Viewport = {3, 2}, .SelectByLocation = true}, false, 0},
               {{.SelectbyValue = true, .selectionValue = {.high = 5, .low = 5}}, false, 10}};
  for (const auto& [settings, flat, quads] : cases) {
    SceneWorld world(4, 3, 2);
    TDatalayer3D& layer = world.Datalayer3D;
    world.Fill(layer, world.Grid(), 1);
    world.Fill(layer, {1, 2, 1, 1, 0, 0}, 5);
    layer.Visible = layer.ShowBorders = true;
    layer.Settings = settings;
    layer.NoZDataVolume3D = flat;
    const Mesh mesh = *layer.DrawLayer(true);
    EXPECT_EQ(Quads(mesh[0]), quads);
    EXPECT_EQ(mesh[1].vertices.size(), 6u * quads);
    if (settings.ShrinkDataVolume3D > 0) {
      EXPECT_LT(mesh[0].vertices[0].position.distanceToPoint({-1.95f, -1.45f, 0.05f}), 1e-6);
    } else if (settings.SelectbyValue) {
      ExpectFacingAwayFrom(mesh[0], {0, 0, 0.5});
      EXPECT_EQ(mesh[0].vertices[0].colour, (Rgba{255, 0, 0}));
    }
  }
}

TEST(DataLayer3D, CellsWithoutAValueAreNotDrawn) {
  SceneWorld world(3, 1, 1);
  TDatalayer3D& layer = world.Datalayer3D;
  layer.Visible = true;
  world.Fill(layer, world.Grid(), 7);
  layer.Data(1, 0, 0) = MissingValue;
  for (const bool selected : {false, true}) {
    layer.Settings = {.SelectbyValue = selected, .selectionValue = {.high = 10, .low = -2000}};
    EXPECT_EQ(Quads(layer.DrawLayer(true)->front()), 12);
  }
  layer.Legend.SkipNodataID = false;
  EXPECT_EQ(Quads(layer.DrawLayer(true)->front()), 14) << "they count as values, as in plans";
}

TEST(DataLayer3D, NumbersBodiesByTheirFirstCell) {
  const std::string plan[] = {"1.1.2", "1.1..", "111.3", "...4."};
  SceneWorld world(4, 5, 1);
  TDatalayer3D& layer = world.Datalayer3D;
  ForEachCell(world.Grid(), [&](int i, int j, int k) { layer.Data(i, j, k) = plan[i][j] != '.'; });
  layer.Visible = true;
  layer.Settings = {.SelectbyValue = true, .selectionValue = {1, 1}};
  layer.DrawLayer(true);
  ForEachCell(world.Grid(), [&](int i, int j, int k) { EXPECT_EQ(".1234"[layer.markedcells(i, j, k)], plan[i][j]); });
}

TEST(DataLayer3D, RangeLeavesOutMissingSolidAndUnseenCells) {
  SceneWorld world(5, 1, 1);
  TDatalayer3D& layer = world.Datalayer3D;
  layer.FindMinMax();
  EXPECT_EQ(std::pair(layer.minvalue, layer.maxvalue), std::pair(9999.f, -1111.f));

  for (int i = 1; i < 5; ++i) world.SetData(lcData3D, i, 0, 0, 10000 * i);
  world.SetData(lcSpecial3D, 1, 0, 0, 2);
  layer.Settings.Viewport.x2 = 3;
  layer.Legend.autoscale = true;
  layer.FindMinMax();
  EXPECT_EQ(std::pair(layer.Legend.DataMinvalue, layer.maxvalue), std::pair(20000.f, 30000.f));
  EXPECT_EQ(layer.Legend.Stepsize, 5000);
}

TEST(FacadeLayer3D, FacesLookAwayFromTheirBuilding) {
  SceneWorld world(3, 3, 2);
  TFacadelayer3D& layer = world.FacadeLayer3D;
  layer.Visible = true;
  EXPECT_EQ(Quads(layer.DrawLayer(true)->front()), 0);
  EXPECT_EQ(std::pair(layer.minvalue, layer.maxvalue), std::pair(999999.f, -9999999.f));

  world.Special3D.Data(1, 1, 0) = 1;
  layer.Data(1, 1, 0) = {1, 2, -999};
  layer.Data(2, 1, 0)[0] = 3;
  layer.Data(1, 2, 0)[1] = 4;
  layer.Data(1, 1, 1)[2] = 5;
  const Batch faces = layer.DrawLayer(true)->front();
  EXPECT_EQ(Quads(faces), 5);
  ExpectFacingAwayFrom(faces, {0, 0, 0.5});
  EXPECT_EQ(std::pair(layer.minvalue, layer.maxvalue), std::pair(1.f, 5.f));
  layer.FindMinMaxInField(1);
  EXPECT_EQ(std::pair(layer.minvalue, layer.maxvalue), std::pair(2.f, 4.f));

  layer.DisplayY = false;
  EXPECT_EQ(Quads(layer.DrawLayer(false)->front()), 5);
  layer.Visible = false;
  layer.DrawLayer(true);  // a change while it is hidden is not forgotten
  layer.Visible = true;
  EXPECT_EQ(Quads(layer.DrawLayer(false)->front()), 3);
}

TEST(Scene3D, ReachesCellsByLayerCode) {
  SceneWorld world(2, 2, 2);
  for (int code = lcParticleX; code <= lcParticleZ; ++code) world.SetData(code, 2, 2, 2, code);
  world.SetData(lcParticleX, 3, 0, -1, 1);
  world.ClearData3D(lcParticleY);
  EXPECT_EQ(world.Particle3D.Data(2, 2, 2), (std::array<float, 3>{11, 0, 13}));

  world.SetDataTriple(lcFacade, 1, 1, 1, {1, 2, 3});
  world.setLength3D(4, 2, 2);
  EXPECT_EQ(world.FacadeLayer3D.Data(1, 1, 1)[1], 2);
  EXPECT_EQ(world.FacadeLayer3D.Data(4, 1, 1)[1], -999) << "new cells have no facades";
}

TEST(Scene3D, NothingOfTheLastMapStaysInTheNext) {
  for (const bool loaded : {true, false}) {
    SceneWorld world(3, 3, 3);
    world.SetData(lcIsoSurface, 1, 1, 1, 4);
    world.TubeLayer3D.GenerateTubes();
    world.Particle3D.InitAnimation();
    loaded ? world.Clear3DData() : world.Reset3DScene(3, 1);
    EXPECT_FALSE(world.IsoSurfaceLayer3D.hasData());
    EXPECT_EQ(world.TubeLayer3D.NrActiveTubes(), 0);
    EXPECT_FALSE(world.Particle3D.AnimationRunning);
  }
}

}  // namespace
}  // namespace quorvel
