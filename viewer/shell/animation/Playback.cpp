#include "viewer/shell/animation/Playback.h"

#include <QDir>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <stdexcept>

#include "common/system/Files.h"
#include "common/text/Numbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/MapBitmap.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/base/ViewerSettings.h"
#include "viewer/scene3d/path/AnimationScript.h"
#include "viewer/scene3d/render/BitmapRender.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {
namespace {

constexpr int FlightSteps = 10;
constexpr int MostFrames = 10'000'000;

void PlaceCamera(const TCameraPosition& global) {
  const bool walking = !std::exchange(SceneCamera().globalview, true);
  SceneCamera().Position = global;
  if (walking) SceneCamera().Switchviewmode();
  MainWindow().Update3DViewData();
}

// Renders the view with these settings of the data layer, and the page with the legend that they bring.
void ShowWith(const TDatalayer3DSettings& settings) {
  if (Scene().ShowDataWith(settings)) MainWindow().Redrawmap();
  MovieRendering3D ? Copy3DViewToBitmap(true) : Render3DView();
}

std::string FrameFile(const std::string& folder, int frame) {
  return folder + QString::asprintf("/frame_%5.5d.bmp", frame).toStdString();
}

}  // namespace

void StartAnimationAt(float time) {
  AnimationTime = time;
  if (!SceneCamera().globalview) SceneCamera().Switchviewmode();
}

bool AnimationStep(float dt) {
  const TPathpoint point = AnimationScript.GetInterpolatedPathpoint(AnimationTime);
  PlaceCamera(point.camera);
  ShowWith(point.settingsData3D);
  AnimationTime += dt;
  return AnimationTime <= AnimationScript.GetScriptLength();
}

void GotoPathpoint(int index, bool smooth) {
  const TPathpoint scene = AnimationScript.Pathpoints.at(index);
  const TCameraPosition start = SceneCamera().GlobalPosition();
  for (int step = 1; smooth && step < FlightSteps; ++step) {
    PlaceCamera(InterpolateCameraPosition(start, scene.camera, static_cast<float>(step) / FlightSteps));
    Render3DView();
  }
  PlaceCamera(scene.camera);
  ShowWith(scene.settingsData3D);
  MainWindow().Copy3DSettingstoGUI();
}

void RenderMovieFrames(const std::string& folder, const std::function<void(int frame, int last)>& progress) {
  constexpr float dt = 1.0f / TAnimationscript::fps;
  const double steps = RoundToWhole(AnimationScript.GetScriptLength() / dt);
  if (steps > MostFrames) throw std::runtime_error("The animation is too long for a movie.");
  if (!CreateFolder(folder)) throw std::runtime_error("Could not create the folder " + folder);
  DeleteMovieFrames(folder);

  StartAnimationAt(0);
  GotoPathpoint(0, false);
  const QScopedValueRollback rendering(MovieRendering3D, true);
  const int last = steps + 1;
  for (int frame = 0; frame <= last; ++frame) {
    progress(frame, last);
    AnimationTime = frame * dt;  // a sum of steps would drift
    AnimationStep(dt);
    if (Render3DBitmap.isNull()) throw std::runtime_error("There is no 3D view to make a movie of.");
    SaveBitmap(GlobalSettings.renderCompleteMap2Movie ? MapBitmap : Render3DBitmap, FrameFile(folder, frame));
  }
}

void DeleteMovieFrames(const std::string& folder) {
  QDir frames(QString::fromStdString(folder));
  for (const QString& name : frames.entryList(QDir::Files).filter(QRegularExpression(R"(^frame_\d{5,}\.bmp$)")))
    frames.remove(name);
}

}  // namespace quorvel
