#include <gtest/gtest.h>

#include "tests/viewer/base/RecordingMainWindow.h"
#include "tests/viewer/scene3d/support/SceneWorld.h"

namespace quorvel {
namespace {

// A wind of 1 to the east, without turbulence.
struct WindyWorld : SceneWorld {
  WindyWorld() : SceneWorld(10, 6, 4, 2) {
    Fill(Particle3D, Grid(), {1, 0, 0});
    Particle3D.Particle.turbulence = TubeLayer3D.TubeSettings.turbulence = 0;
    Particle3D.Particle.speed = 2;
  }
};

TEST(Particles3D, DriftWithTheWindAndSlideAlongWalls) {
  WindyWorld world;
  EXPECT_EQ(ToVector(world.Particle3D.MoveParticle({1, 1, 1}, 2)), QVector3D(1.5, 1, 1));
  world.Fill(world.Special3D, {2, 2, 0, 5, 0, 3}, 1);
  world.Particle3D.Data(1, 1, 1) = {1, 1, 0};
  EXPECT_EQ(ToVector(world.Particle3D.MoveParticle({1.95f, 1, 1}, 1)), QVector3D(1.95f, 1.1f, 1));
}

// A step of 2 m for a wind of 1 m/s: as many metres as the first column is wide.
TEST(Particles3D, MoveAsManyMetresInCellsOfAnySize) {
  WindyWorld world;
  TMapLayout3D& layout = world.Maplayout3D;
  world.Page.yspacing = {5, 5, 2, 2, 1, 1, 0};  // from the north
  layout.zspacing = {0.5, 0.5, 3, 4, 0};
  layout.Set3DXYZBounds();
  for (const auto& [from, wind] : {std::pair(p3D{2.5f, 0.5f, 0.25f}, std::array{1.0f, 3.0f, 1.0f}),
                                   {{2.5f, 4.5f, 3}, {-1, -4, -1.5f}},
                                   {{2, 1, 2}, {0, -0.25f, -0.25f}}}) {
    world.Fill(world.Particle3D, world.Grid(), wind);
    const QVector3D moved = ToVector(layout.toMetersModelWorld(world.Particle3D.MoveParticle(from, 1))) -
                            ToVector(layout.toMetersModelWorld(from));
    const QVector3D travelled =
        ToVector(layout.toMetersModelWorld(world.TubeLayer3D.TraceTube(from).vertices[1].point)) -
        ToVector(layout.toMetersModelWorld(from));
    for (int axis = 0; axis < 3; ++axis) {
      EXPECT_NEAR(moved[axis], 2 * wind[axis], 1e-5);
      EXPECT_NEAR(travelled[axis], 2 * wind[axis], 1e-5);
    }
  }
  layout.zspacing[2] = NAN;
  EXPECT_GT(world.Particle3D.MoveParticle({2, 1, 2.5f}, 1).x, 0) << "the way comes to its end";
}

TEST(Particles3D, StartInFreeCellsOfTheirBoxAndAgainWhenTheyHaveLeft) {
  WindyWorld world;
  TParticlelayer3D& layer = world.Particle3D;
  world.Fill(world.Special3D, {0, 9, 0, 5, 0, 1}, 2);
  layer.ParticleArealimit = {8, 8, -5, 999, 0, 999};
  layer.NrParticles2Use = 50;
  layer.InitAnimation();
  layer.NrParticles2Use = 5000;  // raised while it runs
  for (const Copy& particle : layer.Particleanimation(false)) {
    EXPECT_EQ(particle.position.x(), 6);
    EXPECT_GE(particle.position.z(), 4);
  }
  for (const float x : {7, 8, 9, 7}) EXPECT_EQ(layer.Particleanimation(true).at(49).position.x(), x);
  layer.Particle.ReplaceDead = false;
  for (const std::size_t alive : {50, 50, 0}) EXPECT_EQ(layer.Particleanimation(true).size(), alive);

  layer.ParticleArealimit.z2 = 1;  // all solid
  layer.InitAnimation();
  EXPECT_TRUE(layer.Particleanimation(true).empty());
}

TEST(Particles3D, StartAtMarkersOnlyWhenThereAreSome) {
  WindyWorld world;
  TParticlelayer3D& layer = world.Particle3D;
  layer.InsertLocation = StartAtMarkers;
  layer.InitAnimation();
  EXPECT_FALSE(layer.AnimationRunning);
  EXPECT_EQ(layer.NrParticles2Use, 0);

  layer.NrParticles2Use = 1;
  world.Special3D.Data(3, 2, 1) = layer.InsertSpecialID;
  layer.InitAnimation();
  EXPECT_TRUE(layer.AnimationRunning);
  EXPECT_EQ(ToVector(layer.Particles3D.at(0)), QVector3D(3.5, 2.5, 1.5));
}

TEST(Particles3D, FadeWithTheData) {
  WindyWorld world;
  TParticlelayer3D& layer = world.Particle3D;
  layer.Particles3D = {{1, 1, 1}};
  layer.Particle.Fade = layer.Particle.UseDataColor = true;
  for (const auto& [value, low, high, alpha] :
       {std::tuple(1, 2, 6, 0), {4, 2, 6, 128}, {7, 2, 6, 255}, {3, 3, 3, 255}, {2, 3, 3, 0}}) {
    world.Datalayer3D.Data(1, 1, 1) = value;
    layer.Particle.FadeMinValue = low;
    layer.Particle.FadeMaxValue = high;
    EXPECT_EQ(layer.Particleanimation(false).at(0).colour, (Rgba{255, 0, 0, std::uint8_t(alpha)}));
  }
}

TEST(Tubes3D, EndAtTheBorderInCalmAirOrAtTheirLimits) {
  WindyWorld world;
  Ttubelayer3D& layer = world.TubeLayer3D;
  const auto vertices = [&] { return layer.TraceTube({0, 1, 1}).vertices.size(); };
  EXPECT_EQ(vertices(), 10u);
  layer.TubeSettings.maxTubeLength = 5;
  EXPECT_EQ(vertices(), 4u);
  world.Special3D.Data(2, 1, 1) = 1;
  EXPECT_EQ(vertices(), 1001u) << "pressed against a wall";
  world.Particle3D.Data(1, 1, 1) = {0.005f, 0, 0};
  EXPECT_EQ(vertices(), 2u);
}

TEST(Tubes3D, KeepTheirWaysButFollowTheSettings) {
  WindyWorld world;
  RecordingMainWindow window;
  Ttubelayer3D& layer = world.TubeLayer3D;
  layer.Visible = true;
  layer.NrTubesToShow = 3;
  layer.InsertLocation = StartWest;
  EXPECT_TRUE(layer.DrawLayer(false)->at(0).translucent);
  EXPECT_EQ(window.Statuses.at(2), "Generating Tubular Bell 2...");
  EXPECT_EQ(window.Mode, wmIdle);
  const auto& vertices = layer.Tubes3D.at(2).vertices;
  EXPECT_EQ(layer.Tubes3D[2].GetTubeLength(world.Maplayout3D), 18);
  for (int n = 0; n < 10; ++n) EXPECT_NEAR(vertices.at(n).Transparency, 1 - n / 9.0, 1e-6);

  layer.TubeSettings = {.UseDataColor = false, .color = world.Green, .TubeRadius = 0.5f, .useMotionEffect = false};
  layer.Tubes3D.resize(1);
  const QVector3D start = ToVector(world.Maplayout3D.toMetersModelWorld(layer.Tubes3D[0].vertices[0].point));
  const Batch tube = layer.DrawLayer(true)->at(0);
  EXPECT_EQ(layer.NrActiveTubes(), 1);
  for (const Vertex& vertex : tube.vertices) {
    EXPECT_LT(vertex.position.distanceToLine(start, {1, 0, 0}), 0.501);
    EXPECT_EQ(vertex.colour, (Rgba{0, 255, 0}));
  }
  for (auto corner = tube.indices.begin(); corner != tube.indices.end(); corner += 3) {
    const Vertex &a = tube.vertices[corner[0]], &b = tube.vertices[corner[1]], &c = tube.vertices[corner[2]];
    const QVector3D front = QVector3D::crossProduct(b.position - a.position, c.position - a.position);
    EXPECT_GT(QVector3D::dotProduct(front, a.normal.Direction()), -1e-6);
  }

  layer.InsertLocation = StartAtMarkers;
  layer.GenerateTubes();
  EXPECT_EQ(layer.NrActiveTubes(), 0);
}

TEST(Tubes3D, TakeNoMoreMemoryThanThereIs) {
  WindyWorld world;
  const RecordingMainWindow window;
  world.Fill(world.Particle3D, world.Grid(), {0, 0, 0});
  world.TubeLayer3D.TubeSettings.turbulence = 40;  // they wander about without leaving
  world.TubeLayer3D.NrTubesToShow = 100'000;
  world.TubeLayer3D.GenerateTubes();
  std::size_t vertices = 0;
  for (const tTube3D& tube : world.TubeLayer3D.Tubes3D) vertices += tube.vertices.size();
  EXPECT_NEAR(vertices, 500'000, 1001);
}

}  // namespace
}  // namespace quorvel
