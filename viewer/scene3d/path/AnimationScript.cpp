#include "viewer/scene3d/path/AnimationScript.h"

#include "common/keyedfile/DataXStorage.h"
#include "common/keyedfile/FileKind.h"

namespace quorvel {
namespace {

// Calls visit(tag, value) for all that a file holds of a scene, in its order.
void ForEachTag(auto& scene, const auto& visit) {
  visit("camera_vertical", scene.camera.vertical);
  visit("camera_horizontal", scene.camera.horizontal);
  visit("camera_tx", scene.camera.tx);
  visit("camera_ty", scene.camera.ty);
  visit("camera_tz", scene.camera.tz);
  visit("timemark", scene.Timemark);
  auto& data = scene.settingsData3D;
  visit("data3d_viewport_x1", data.Viewport.x1);
  visit("data3d_viewport_x2", data.Viewport.x2);
  visit("data3d_viewport_y1", data.Viewport.y1);
  visit("data3d_viewport_y2", data.Viewport.y2);
  visit("data3d_viewport_z1", data.Viewport.z1);
  visit("data3d_viewport_z2", data.Viewport.z2);
  visit("data3d_shrinkDataVolume", data.ShrinkDataVolume3D);
  visit("data3d_transparency", data.Transparency);
  visit("data3d_selectbylocation", data.SelectByLocation);
  visit("data3d_selectbyvalue", data.SelectbyValue);
  visit("data3d_selectvalue_low", data.selectionValue.low);
  visit("data3d_selectvalue_high", data.selectionValue.high);
}

struct TagWriter {
  TDataXStorage& file;
  void operator()(const char* tag, float value) const { file.AddTagAsFloat(tag, value); }
  void operator()(const char* tag, int value) const { file.AddTagAsInt(tag, value); }
  void operator()(const char* tag, bool value) const { file.AddTagAsBool(tag, value); }
};

// A value stays as it is where its tag is missing.
struct TagReader {
  const TDataXStorage& file;
  int element;
  void operator()(const char* tag, float& value) const {
    if (const float read = file.GetTagValueAsFloat(element, tag, value); std::isfinite(read)) value = read;
  }
  void operator()(const char* tag, int& value) const { value = file.GetTagValueAsInt(element, tag, value); }
  void operator()(const char* tag, bool& value) const { value = file.GetTagValueAsBool(element, tag, value); }
};

}  // namespace

int TAnimationscript::AddPosition(float timestamp, TPathpoint settings) {
  settings.Timemark = std::abs(timestamp);
  auto place = std::ranges::lower_bound(Pathpoints, settings.Timemark, {}, &TPathpoint::Timemark);
  if (place == Pathpoints.end() || place->Timemark != settings.Timemark) place = Pathpoints.emplace(place);
  *place = std::move(settings);
  return place - Pathpoints.begin();
}

void TAnimationscript::RemovePosition(int index) {
  if (index >= 0 && index < NrPathpoints()) Pathpoints.erase(Pathpoints.begin() + index);
}

int TAnimationscript::GetTimePathIndex(float time) const {
  const auto next = std::ranges::upper_bound(Pathpoints, time, {}, &TPathpoint::Timemark);
  return next == Pathpoints.end() ? -1 : next - Pathpoints.begin() - 1;
}

TPathpoint TAnimationscript::GetInterpolatedPathpoint(float time) const {
  const int index = GetTimePathIndex(time);
  if (index < 0) return time < GetScriptLength() ? Pathpoints.front() : Pathpoints.back();
  const TPathpoint &from = Pathpoints[index], &to = Pathpoints[index + 1];
  const float part = (time - from.Timemark) / (to.Timemark - from.Timemark);
  return {InterpolateCameraPosition(from.camera, to.camera, part),
          InterpolateDatalayer3DSettings(from.settingsData3D, to.settingsData3D, part), time};
}

void TAnimationscript::saveanimation(const std::string& filename) {
  TDataXStorage file;
  file.SetDataXFileMetadata(
      {.ContentInfo = "ANIX VISTREL Scene3D/ Animation file", .Version = 1, .RevisionDate = "", .Remark = ""});
  file.InitXFileWriter(filename);
  for (const TPathpoint& scene : Pathpoints) {
    file.InitNewElement("pathpoint");
    ForEachTag(scene, TagWriter{file});
    file.FinalizeElement();
  }
  file.FinalizeXDataFile();
  name = filename;
}

bool TAnimationscript::loadanimation(const std::string& filename, const TDatalayer3DSettings& defaults) {
  TDataXStorage file;
  if (!OpenFileOfKind(file, filename, "ANIX")) return false;
  const int count = file.Collectelements("pathpoint");
  if (count <= 0) return false;

  Pathpoints.assign(count, {.camera = {0, 0, 0, 0, 0}, .settingsData3D = defaults});
  for (int n = 0; n < count; ++n) {
    ForEachTag(Pathpoints[n], TagReader{file, n});
    Pathpoints[n].Timemark = std::abs(Pathpoints[n].Timemark);
  }
  std::ranges::stable_sort(Pathpoints, {}, &TPathpoint::Timemark);
  name = filename;
  return true;
}

}  // namespace quorvel
