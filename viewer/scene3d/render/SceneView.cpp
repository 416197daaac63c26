#include "viewer/scene3d/render/SceneView.h"

#include <QCoreApplication>
#include <QScopedValueRollback>
#include <QtMath>

#include "viewer/base/MapBitmap.h"
#include "viewer/base/ViewerSettings.h"
#include "viewer/scene3d/Scene3D.h"
#include "viewer/scene3d/render/Picking.h"
#include "viewer/scene3d/render/Renderer.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

std::unique_ptr<Renderer> renderer;
std::string whyNoRenderer;
std::string lastFailure;  // has been told
bool rendering = false;   // a message lets the windows work, and they may ask for the view again

void TellOnce(const std::string& failure) {
  if (std::exchange(lastFailure, failure) != failure) User().Tell(Severity::Error, failure);
}

// Which of two faces in one plane is seen.
enum Rank { FacadeRank, BodyRank, VolumeRank, TextureRank, FloorRank, PlaneRank };

QVector3D Rgb(const std::array<float, 4>& colour) { return {colour[0], colour[1], colour[2]}; }

Lighting LightingOf(const TMapLayout3D& layout) {
  constexpr QVector3D LightPosition3D(0, -1, 0);   // in the south, before its turns
  constexpr QVector3D Daylight(0.2f, 0.2f, 0.2f);  // which is there without the light
  QMatrix4x4 turn;
  turn.rotate(layout.light_horizontalAngle, 0, 0, 1);
  turn.rotate(layout.light_verticalAngle, 1, 0, 0);
  return {.on = layout.Light3D,
          .towardsLight = turn.map(LightPosition3D),
          .ambient = Daylight + Rgb(layout.light_ambient),
          .diffuse = Rgb(layout.light_diffuse),
          .specular = Rgb(layout.mat_specular),
          .shininess = layout.mat_shininess};
}

QMatrix4x4 ModelView(const TCamera& camera) {
  const TCameraPosition position = camera.GlobalPosition();
  QMatrix4x4 view;
  view.translate(position.tx, position.ty, position.tz);
  view.rotate(position.vertical, 1, 0, 0);
  view.rotate(position.horizontal, 0, 0, 1);
  return view;
}

// Whether the layout's bounds are those of another grid.
bool GridHasChanged(const TMapLayout3D& layout) {
  const TViewport3D grid = layout.WholeGrid();
  return std::ssize(layout.absX) != grid.x2 + 2 || std::ssize(layout.absY) != grid.y2 + 2 ||
         std::ssize(layout.absheight) != grid.z2 + 2;
}

void Redimension(TScene3D& scene) {
  TMapLayout3D& layout = scene.Maplayout3D;
  layout.Set3DXYZBounds();
  layout.GroundSurfaceZLevel = layout.Layout2DContext->OriginAtTop ? layout.maxdz : 0;
  scene.setLength3D(MapGridsX, MapGridsY, MapGridsZ);
  scene.FindMinMax3DAllLayers();
}

// What both eyes see, in the order of drawing.
std::vector<DrawItem> DrawAll3DLayers(TScene3D& scene, bool hasChanged) {
  TParticlelayer3D& particles = scene.Particle3D;
  if (scene.TubeLayer3D.Visible) particles.AnimationRunning = false;
  auto copies = particles.AnimationRunning ? particles.Particleanimation(!View3DChanged) : std::vector<Copy>();
  return {{scene.Floor3D.DrawLayer(hasChanged), FloorRank},
          {scene.FacadeLayer3D.DrawLayer(hasChanged), FacadeRank},
          {scene.Special3D.DrawLayer(hasChanged), BodyRank},
          {particles.DrawLayer(hasChanged), BodyRank, std::move(copies), particles.Particle.size3D},
          {scene.TubeLayer3D.DrawLayer(hasChanged), BodyRank},
          {scene.Datalayer3D.DrawLayer(hasChanged), VolumeRank},
          {scene.IsoSurfaceLayer3D.DrawLayer(hasChanged), VolumeRank},
          {DrawPickedElementMarker(scene.Maplayout3D)},
          {scene.Texture3D.DrawLayer(hasChanged), TextureRank},
          {scene.Skybox3D.DrawLayer(hasChanged), PlaneRank}};
}

}  // namespace

void SetupOpenGLView() {
  Scene().Maplayout3D.Set3DXYZBounds();
  if (!std::exchange(FirstOpenGLSetup, false)) return;
  SceneRandom().seed(std::random_device()());
  Scene().Skybox3D.LoadSkyBox();
  if (renderer) return;
  try {
    renderer = std::make_unique<Renderer>();
    qAddPostRoutine([] { renderer.reset(); });  // its context must not outlive the application
  } catch (const std::exception& failure) {
    whyNoRenderer = failure.what();
    TellOnce(whyNoRenderer);
  }
}

Renderer& SceneRenderer() {
  if (FirstOpenGLSetup) SetupOpenGLView();
  return renderer ? *renderer : throw std::runtime_error(whyNoRenderer);
}

Frame ComposeFrame() {
  const QScopedValueRollback guard(rendering, true);
  TScene3D& scene = Scene();
  const TMapLayout3D& layout = scene.Maplayout3D;
  scene.Texture3D.GetTextureIfNew();
  const bool hasChanged = std::exchange(Recompile3D, false) || GridHasChanged(layout);
  if (hasChanged) Redimension(scene);

  Eye first{
      .modelView = ModelView(layout.Camera), .sky = scene.Skybox3D.Sky(), .items = DrawAll3DLayers(scene, hasChanged)};
  if (!StereoView3D) return {LightingOf(layout), {first}};

  Eye second = first;
  first.colours = GlobalSettings.leftglassRGB;
  second.colours = GlobalSettings.rightglassRGB;
  const float heading = qDegreesToRadians(layout.Camera.Position.horizontal);
  second.modelView.translate(-EyeDistance3D * std::cos(heading), EyeDistance3D * std::sin(heading));
  return {LightingOf(layout), {first, second}};
}

void Render3DView() {
  if (rendering || !Scene().is3DMode) return;
  const QScopedValueRollback guard(rendering, true);
  const bool recompiled = Recompile3D;
  try {
    Renderer& painter = SceneRenderer();
    const QSize size = View3DPixels();
    View3DImage = painter.Render(ComposeFrame(), size, Frustum::OfPicture(size), &View3DDepths);
    lastFailure.clear();
  } catch (const std::exception& failure) {
    View3DImage = {};
    View3DDepths = {};
    TellOnce(failure.what());
  }
  if (OnView3DRendered) OnView3DRendered(recompiled);
}

QSize Get3DViewSize(float zoom) {
  TMapLayout& page = *Scene().Maplayout3D.Layout2DContext;
  page.SetMapHelperGeometry();
  const auto pixels = [&](int units) { return std::max(static_cast<int>(units / zoom) - 2, 1); };
  return {pixels(page.ViewFrame.x2 - page.ViewFrame.x1), pixels(page.ViewFrame.y2 - page.ViewFrame.y1)};
}

QSize View3DPixels() { return Get3DViewSize(ZoomFactor) * MapBitmap.devicePixelRatio(); }

void SetStereoGlassColors(int left, int right) {
  constexpr std::array<bool, 3> Red{true, false, false}, Cyan{false, true, true}, Blue{false, false, true};
  constexpr std::array Left{Red, Cyan, Blue}, Right{Red, Cyan, Cyan};
  if (left >= 0 && left < 3) GlobalSettings.leftglassRGB = Left[left];
  if (right >= 0 && right < 3) GlobalSettings.rightglassRGB = Right[right];
}

}  // namespace quorvel
