#include <gtest/gtest.h>

#include "tests/viewer/base/ViewerHome.h"
#include "tests/viewer/scene3d/support/SceneWorld.h"
#include "tests/windows/support/ProjectFolders.h"
#include "tests/windows/support/ScriptedUser.h"
#include "viewer/scene3d/layers/TextureFile.h"
#include "viewer/scene3d/render/BitmapRender.h"
#include "viewer/scene3d/render/Renderer.h"

namespace quorvel {
namespace {

// A grey house of 20 x 20 x 20 m in the middle of 60 x 40 m, seen from the south.
class Render : public testing::Test {
 protected:
  Render() {
    world.AddItem(1, 0x646464);
    world.Fill(world.Special3D, {2, 3, 1, 2, 0, 1}, 1);
    world.Fill(world.Datalayer3D, world.Grid(), 0);
    world.Eye().tz = -80;
  }

  static void RenderAnew() {
    Recompile3D = true;
    Render3DView();
  }

  static constexpr QVector3D SouthWall{3, -10, 13}, WestWall{-10, 3, 13}, EastWall{10, 3, 13}, Roof{3, 3, 20};
  ScriptedUser user;
  ViewerHome home;
  SceneWorld world{6, 4, 4, 10};
};

TEST_F(Render, TheFirstPictureIsCompleteAndLaterOnesUploadNothing) {
  world.Datalayer3D.Visible = true;
  world.Datalayer3D.Settings = {.Viewport = {5, 5, 3, 3, 0, 0}, .SelectByLocation = true};
  Render3DView();
  ASSERT_EQ(View3DImage.size(), QSize(398, 388));
  EXPECT_EQ(ColourOf(SouthWall), QColor(100, 100, 100));
  EXPECT_EQ(ColourOf({-25, 15, 10}), Qt::white);
  const QPoint northEast = PixelOf({25, 15, 10});
  EXPECT_EQ(View3DImage.pixelColor(northEast), Qt::blue);
  EXPECT_TRUE(northEast.x() > 200 && northEast.y() < 190) << "at the upper right, as on the 2D map";

  const QImage picture = View3DImage;
  const int uploads = SceneRenderer().Uploads();
  world.Maplayout3D.Camera.Switchviewmode();
  Render3DView();
  EXPECT_EQ(View3DImage, picture);
  EXPECT_EQ(SceneRenderer().Uploads(), uploads);
}

TEST_F(Render, TheSideTowardsTheSunIsBright) {
  world.Maplayout3D.Light3D = true;
  const struct {
    float sun, heading;
    QVector3D wall;
    int grey;  // 100 * (0.7 + cos 45) + 25.5 in the sun, 70 in the shade
  } cases[] = {{0, 0, SouthWall, 166},
               {180, 0, SouthWall, 70},
               {90, -90, EastWall, 166},
               {90, 90, WestWall, 70},
               {-90, 90, WestWall, 166}};
  for (const auto& [sun, heading, wall, grey] : cases) {
    world.Maplayout3D.light_horizontalAngle = sun;
    world.Eye().horizontal = heading;
    Render3DView();
    EXPECT_NEAR(ColourOf(wall).red(), grey, 1);
  }
}

TEST_F(Render, TheSunDoesNotTurnAValueIntoAnotherClassOfItsLegend) {
  world.Maplayout3D.Light3D = world.Datalayer3D.Visible = true;
  world.datalayer3DPalette.Colors[0] = {250, 170, 50, "orange"};
  Render3DView();
  EXPECT_EQ(ColourOf({0, -20, 20}), QColor(250, 170, 50));
  world.Maplayout3D.light_horizontalAngle = 180;
  Render3DView();
  EXPECT_EQ(ColourOf({0, -20, 20}), QColor(175, 119, 35));
}

TEST_F(Render, FacadesCoverTheirWallsFromAnyDistanceAndCanBePicked) {
  world.FacadeLayer3D.Visible = true;
  world.FacadeLayer3D.Legend.nameDataUnit = "K";
  world.Fill(world.FacadeLayer3D, {2, 3, 1, 1, 0, 1}, {-999, 2, -999});
  world.Fill(world.FacadeLayer3D, {4, 4, 1, 2, 0, 1}, {3, -999, -999});
  world.Fill(world.FacadeLayer3D, {2, 3, 1, 2, 2, 2}, {-999, -999, 4});
  for (const float distance : {500, 190, 70}) {
    world.Eye() = {.vertical = -57, .horizontal = -31, .tz = -distance};
    Render3DView();
    int grey = 0;
    for (int y = 0; y < View3DImage.height(); ++y)
      for (int x = 0; x < View3DImage.width(); ++x) grey += View3DImage.pixel(x, y) == qRgb(100, 100, 100);
    EXPECT_EQ(grey, 0);
    for (const auto& [point, cell, caption, value] : {std::tuple(SouthWall, "Grid: 3,1,1", "Facade (Y Wall)", "2.0000"),
                                                      {EastWall, "Grid: 4,2,1", "Facade (X Wall)", "3.0000"},
                                                      {Roof, "Grid: 3,2,2", "Roof (Z Wall)", "4.0000"}}) {
      const PickReadOut pick = Pick3DFacadeElement(PixelOf(point).x(), PixelOf(point).y());
      EXPECT_EQ(std::tie(pick.kooGrid, pick.caption, pick.value, pick.unit), std::tuple(cell, caption, value, "K"));
    }
  }
  EXPECT_EQ(PickAtPoint(world, Roof).kooReal, "Real: 33m,23m,20 m");
  EXPECT_TRUE(DrawPickedElementMarker(world.Maplayout3D));

  world.Page.x_grids = 2;  // a smaller map
  EXPECT_FALSE(DrawPickedElementMarker(world.Maplayout3D));
  EXPECT_EQ(PickedWallKind, NothingPicked);
  EXPECT_EQ(Pick3DFacadeElement(0, 0).kooGrid, "(no 3D element found)");
}

// Whichever of two translucent sheets is drawn first, the nearer one lies on top; and neither covers the house.
TEST_F(Render, TheNearestTranslucentSurfaceLiesOnTop) {
  TDatalayer3D& layer = world.Datalayer3D;
  world.Fill(layer, {0, 5, 0, 3, 1, 1}, 5);
  layer.Visible = layer.NoZDataVolume3D = true;
  layer.Settings = {.Viewport = {.z1 = 0, .z2 = 1}, .SelectByLocation = true, .Transparency = 0.2f};
  for (const auto& [tilt, seen] : {std::pair(180, QColor(51, 10, 214)), {0, QColor(214, 10, 51)}}) {
    world.Eye().vertical = tilt;
    Render3DView();
    const QColor colour = ColourOf({20, 0, 0});
    EXPECT_NEAR(colour.red(), seen.red(), 1);
    EXPECT_NEAR(colour.blue(), seen.blue(), 1);
  }
  EXPECT_EQ(ColourOf(Roof), QColor(100, 100, 100));
}

TEST_F(Render, EachEyeSeesItsColours) {
  StereoView3D = true;
  EyeDistance3D = 4;
  SetStereoGlassColors(1, 0);
  Render3DView();
  EXPECT_EQ(ColourOf({8, -10, 10}), QColor(255, 100, 100));
  EXPECT_EQ(ColourOf({-12, -10, 10}), QColor(100, 255, 255));
}

TEST_F(Render, ParticlesMoveOnlyForTheirClockAndGiveWayToTubes) {
  TParticlelayer3D& layer = world.Particle3D;
  world.Fill(layer, world.Grid(), {40, 0, 0});
  layer.ParticleArealimit = {0, 0, 0, 0, 1, 1};
  layer.Particle = {.turbulence = 0, .size3D = 4, .Form = Sphere, .color = world.Green};
  layer.NrParticles2Use = 2;
  layer.InitAnimation();
  for (const auto& [changed, x] : {std::pair(true, -30), {false, -20}, {true, -20}}) {
    View3DChanged = changed;
    Render3DView();
    EXPECT_EQ(ColourOf(QVector3D(x, -20, 10)), Qt::green);
  }
  world.TubeLayer3D.Visible = true;
  Render3DView();
  EXPECT_FALSE(layer.AnimationRunning);
}

TEST_F(Render, TheGroundImageHasItsTopInTheNorthAndABadOneIsToldOnce) {
  // Packed, the bottom row first: four pixels of blue below four of red.
  const std::string tga("\0\0\x0A\0\0\0\0\0\0\0\0\0\2\0\4\0\x18\0\x83\xFF\0\0\x83\0\0\xFF", 26);
  EXPECT_TRUE(ReadTextureFile(home.Write("cut.tga", tga.substr(0, 24))).isNull());
  world.Texture3D.Visible = true;
  world.Texture3D.Texture = home.Write("ground.tga", tga);
  Render3DView();
  EXPECT_EQ(ColourOf({-25, 18, 0}), Qt::red);
  EXPECT_EQ(ColourOf({-25, -18, 0}), Qt::blue);

  world.Texture3D.Texture = home.Write("bad.jpg", "no picture");
  RenderAnew();
  RenderAnew();
  EXPECT_EQ(user.Seen.size(), 1u);
  EXPECT_EQ(ColourOf({-25, 18, 0}), Qt::white);
}

TEST_F(Render, TheSkyTurnsWithTheViewButNeverMoves) {
  TSkybox3D& sky = world.Skybox3D;
  SetupOpenGLView();
  sky.Visible = true;
  sky.LoadSkyBox();
  EXPECT_FALSE(sky.Visible || sky.SkyBoxAvailable());

  HomeDir = ShippedData("");
  sky.LoadSkyBox();
  sky.Visible = true;
  const auto top = [&](TCameraPosition camera) {
    world.Eye() = camera;
    Render3DView();
    return View3DImage.pixelColor(200, 20);
  };
  const QColor blue = top({.vertical = -90, .ty = -2});
  EXPECT_GT(blue.blue(), blue.red() + 40);
  EXPECT_EQ(top({.vertical = -90, .ty = -30, .tz = -500}), blue);
  EXPECT_NE(top({.vertical = -70, .ty = -2}), blue);
  StereoView3D = true;
  EXPECT_EQ(top({.vertical = -90, .ty = -2}), blue) << "both eyes see it";
}

// Seen through a narrow window, in which clouds change slowly and only a seam is a step.
TEST_F(Render, TheShippedSkyHasNoSeams) {
  HomeDir = ShippedData("");
  world.Specials.Visible = world.Skybox3D.ShowPlane = false;
  world.Skybox3D.LoadSkyBox();
  world.Skybox3D.Visible = true;
  for (int heading = 0; heading < 360; heading += 45)
    for (const float tilt : {-45, -55, -100, -110, -125, -135}) {  // along the box's edges, and at its corners
      world.Eye() = {.vertical = tilt, .horizontal = float(heading)};
      const QImage view = SceneRenderer().Render(ComposeFrame(), {64, 64}, {-0.01f, 0.01f, -0.01f, 0.01f});
      int step = 0;
      for (int y = 1; y < 64; ++y)
        for (int x = 1; x < 64; ++x)
          for (const QRgb beside : {view.pixel(x - 1, y), view.pixel(x, y - 1)})
            step = std::max(step, std::abs(qRed(view.pixel(x, y)) - qRed(beside)));
      EXPECT_LE(step, 4) << heading << " " << tilt;
      EXPECT_NE(view.pixelColor(0, 0), Qt::white);
    }
}

TEST_F(Render, TilesAddUpToThePictureInOnePiece) {
  world.Maplayout3D.ShowBaseFloor3D = world.Maplayout3D.Light3D = true;
  world.Eye() = {.vertical = -50, .horizontal = 20, .tz = -45};
  for (const auto& [size, tiles] : {std::pair(QSize(1000, 1000), 9), {QSize(3000, 1403), 21}}) {
    int previews = 0;
    RenderHighResBitmap({size.width(), size.height(), "", [&](const QImage&) { ++previews; }});
    EXPECT_EQ(previews, tiles);
    const QImage whole = SceneRenderer().Render(ComposeFrame(), size, Frustum::OfPicture(size));
    ASSERT_EQ(Render3DBitmap.size(), size);
    int different = 0;
    for (int y = 0; y < size.height(); ++y)
      for (int x = 0; x < size.width(); ++x) different += Render3DBitmap.pixel(x, y) != whole.pixel(x, y);
    EXPECT_LT(different, 100) << "only single pixels on edges may round otherwise";
  }
}

}  // namespace
}  // namespace quorvel
