#include "viewer/shell/animation/SceneList.h"

#include <charconv>
#include <stdexcept>

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/scene3d/render/BitmapRender.h"
#include "viewer/scene3d/render/Navigation.h"
#include "viewer/scene3d/render/SceneView.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

constexpr int LatestTime = 86'400;  // s
const std::string AnimationFilter = "VISTREL Animation File (*.anix)";

QImage MakeSceneThumbnail() {
  Copy3DViewToBitmap(false);
  if (Render3DBitmap.isNull()) return {};
  return Render3DBitmap.scaled(ThumbnailSize, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

void SetView(const TCamera& camera, const TDatalayer3DSettings& settings) {
  SceneCamera() = camera;
  Scene().ShowDataWith(settings);
}

// A 3D map keeps its own scenes under its name.
bool MaySaveScenesAs(const std::string& file) {
  const bool isOfMap = Scene().is3DMode && IsSameFile(WithExtension(file, ExtensionOf(MapFileName)), MapFileName);
  if (!isOfMap) return MayReplace(file);
  return Confirmed(
      "The map " + FileNameOf(MapFileName) +
      " keeps its own scenes under this name.\n"
      "\"Save map\" will replace this list by the scenes that the map has then, or delete it when there are none.\n"
      "Do you want to save it here all the same?");
}

}  // namespace

void Add3DPosition(float time, const std::string& name) {
  TCameraPosition camera = SceneCamera().GlobalPosition();
  camera.ViewerPosx = camera.ViewerPosy = 0;
  AnimationScript.AddPosition(time, {camera, Scene().Datalayer3D.Settings, time, name, MakeSceneThumbnail()});
  MapChanged = true;  // the path is saved with the map
}

void MakeSceneThumbnails() {
  if (AnimationScript.Pathpoints.empty()) return;
  BusyStatus busy("Rebuilding animation scenes...");
  const TCamera camera = SceneCamera();
  const TDatalayer3DSettings settings = Scene().Datalayer3D.Settings;
  for (TPathpoint& scene : AnimationScript.Pathpoints) {
    SetView({scene.camera}, scene.settingsData3D);
    scene.thumbnail = MakeSceneThumbnail();
  }
  SetView(camera, settings);
  ShowCameraMove();
  busy.EndWith("Done.");
}

bool OpenAnimation() {
  const auto file = User().ChooseFile(
      {FilePrompt::Open, "Open scene list/ animation", AnimationFilter + ";;All other files (*.*)", ".anix", MapsDir});
  if (!file || file->empty()) return false;
  if (!AnimationScript.loadanimation(*file, Scene().Datalayer3D.Settings))
    throw std::runtime_error("There are no scenes in the file " + *file);
  MapChanged = true;
  return true;
}

bool SaveAnimationAs() {
  const auto file = User().ChooseFile({.purpose = FilePrompt::Save,
                                       .title = "Save scene list/ animation",
                                       .filter = AnimationFilter,
                                       .extension = ".anix",
                                       .start = AnimationScript.name.empty() ? MapsDir : AnimationScript.name,
                                       .asksToReplace = false});
  if (!file || file->empty()) return false;
  const std::string target = ExistingPath(WithExtension(*file, ".anix"));
  if (!MaySaveScenesAs(target)) return false;
  AnimationScript.saveanimation(target);
  return true;
}

float ReadSceneTime(const std::string& text) {
  const auto time = StrictReal(ReplaceAll(Trim(text), ",", "."));
  if (!time || std::abs(*time) > LatestTime)
    throw std::runtime_error("The time of a scene must be a number of seconds up to " + IntText(LatestTime) +
                             ", such as 2.5.");
  return std::abs(*time);
}

std::string SecondsText(float seconds) {
  char text[64];
  return {text, std::to_chars(text, std::end(text), seconds, std::chars_format::fixed).ptr};
}

std::string SceneCaption(const TPathpoint& scene) {
  return scene.name.empty() ? "[" + SecondsText(scene.Timemark) + " s]" : scene.name;
}

std::string ProposedTimeText(float seconds) {
  const float time = RoundToDigit(seconds, -4);  // sums such as 1.2 + 0.4 are a bit off
  return time == std::floor(time) ? FixedText(time, 0, 2) : SecondsText(time);
}

}  // namespace quorvel
