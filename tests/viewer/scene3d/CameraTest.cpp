#include <gtest/gtest.h>

#include "tests/viewer/scene3d/support/SceneWorld.h"
#include "viewer/scene3d/render/Navigation.h"

namespace quorvel {
namespace {

void ExpectShift(const TCameraPosition& at, QVector3D expected) {
  EXPECT_NEAR(at.tx, expected.x(), 1e-3);
  EXPECT_NEAR(at.ty, expected.y(), 1e-3);
  EXPECT_NEAR(at.tz, expected.z(), 1e-3);
}

TEST(Camera, StartsSouthOfTheModelAndWrapsItsAngles) {
  TCamera camera;
  camera.UpdateCameralocation();
  EXPECT_EQ(camera.Position.vertical, 315);
  EXPECT_NEAR(camera.Position.ViewerPosy, -106.07, 0.01);
  camera.LookUp(400);
  EXPECT_EQ(camera.Position.vertical, 355);
  camera.Lookright(INFINITY);
  EXPECT_EQ(camera.Position.horizontal, 0);
}

// The same step takes the viewer to the same place, whichever way his position is written down.
TEST(Camera, MovesAlikeInBothViewModes) {
  using Step = void (TCamera::*)(float);
  const std::pair<Step, QVector3D> steps[] = {{&TCamera::moveforward, {2, 0, 0}},
                                              {&TCamera::moveright, {0, -2, 0}},
                                              {&TCamera::moveup, {0, 0, 2}},
                                              {&TCamera::changeHeight, {0, 0, -2}}};
  for (const auto& [step, way] : steps) {
    TCamera orbiting{{.vertical = 300, .horizontal = 90, .tx = 3, .ty = 4, .tz = -50}};  // looks to the east
    TCamera walking = orbiting;
    walking.Switchviewmode();
    const QVector3D before(walking.Position.tx, walking.Position.ty, walking.Position.tz);
    (walking.*step)(2);
    (orbiting.*step)(2);
    ExpectShift(walking.Position, before - way);
    ExpectShift(walking.GlobalPosition(), {orbiting.Position.tx, orbiting.Position.ty, orbiting.Position.tz});
  }
}

TEST(Camera, FirstPersonZoomLowersTheViewerBothWays) {
  TCamera camera{{.vertical = 60, .tz = -10}, false};
  camera.zoomin(2);
  camera.zoomout(2);
  ExpectShift(camera.Position, {0, 0, -8});
}

TEST(Camera, InterpolatesAlongTheShorterArc) {
  for (const auto& [from, to, half] : {std::tuple(350, 10, 360), {10, 350, 360}, {170, -170, 180}, {20, 100, 60}}) {
    const auto between =
        InterpolateCameraPosition({.horizontal = float(from), .tx = 2}, {.horizontal = float(to), .tx = 4}, 0.5f);
    EXPECT_FLOAT_EQ(between.horizontal, half);
    EXPECT_EQ(between.tx, 3);
  }
}

TEST(Navigation, KeysAndMouseStepAsFarAsTheyShould) {
  SceneWorld world(100, 50, 1);
  world.is3DMode = false;  // no need for pictures
  const std::tuple<int, Qt::KeyboardModifiers, QVector3D> keys[] = {
      {Qt::Key_W, {}, {0, -1, 0}},
      {Qt::Key_W, Qt::ShiftModifier, {0, -12, 0}},
      {Qt::Key_Q, Qt::ShiftModifier, {0, 0, -13}},
      {Qt::Key_Left, Qt::ShiftModifier | Qt::ControlModifier, {1, 0, 0}},
      {Qt::Key_Left, Qt::ShiftModifier, {}},
      {Qt::Key_X, {}, {}}};
  for (const auto& [key, modifiers, shift] : keys) {
    world.Eye() = {0, 0, 0, 0, 0};
    Navigate3DByKey(key, modifiers);
    ExpectShift(world.Eye(), shift);
  }

  MouseNavigation mouse;
  for (const QPoint at : {QPoint(100, 100), QPoint(99, 100), QPoint(60, 90)})
    mouse.Handle3DMouseMove(at, MouseNavigation::Look);
  EXPECT_EQ(ViewerAnglesText(), "camera.horizontal: 328.0 camera.vertical 352.0");
  world.Eye() = {0, 0, 0, 0, 0};
  mouse.Handle3DMouseMove({65, 80}, MouseNavigation::Move);  // 10 pixels, at 2.5 for each metre
  ExpectShift(world.Eye(), {-4, -4, 0});
}

TEST(MapLayout3D, MeasuresUnevenGridsFromTheSouthWest) {
  SceneWorld world(3, 2, 3, 2);
  TMapLayout3D& layout = world.Maplayout3D;
  EXPECT_EQ(layout.maxdz, 6) << "a new map is not flat";
  world.Page.xspacing = {1, 1, 2, 0};
  world.Page.yspacing = {5, 1, 0};  // the northern row first
  layout.zspacing = {2, 2, 3};
  layout.Set3DXYZBounds();
  EXPECT_EQ(layout.absheight, (std::vector<float>{0, 2, 4, 7}));
  EXPECT_EQ(layout.absY, (std::vector<float>{0, 1, 6}));
  EXPECT_EQ(layout.mouse2ShiftFactor, 10);
  EXPECT_EQ(ToVector(layout.toMetersModelWorld({2.5, 0, 2.5})), QVector3D(1, -3, 5.5));
  EXPECT_EQ(ToVector(layout.toMetersLeft({2.5, 1.5, 0})), QVector3D(0, -2, 0));
  for (const p3D outside : {p3D{-0.5, 0, 0}, p3D{3, 0, 0}, p3D{0, NAN, 0}})
    EXPECT_EQ(ToVector(layout.toMetersModelWorld(outside)), QVector3D(-1, -1, -1));
}

}  // namespace
}  // namespace quorvel
