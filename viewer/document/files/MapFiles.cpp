#include "viewer/document/files/MapFiles.h"

#include <filesystem>

#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/MapBitmap.h"
#include "viewer/base/ValueStream.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/files/MapFormat.h"
#include "viewer/scene3d/path/AnimationScript.h"
#include "viewer/scene3d/render/BitmapRender.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

struct Format {
  std::optional<TPreviewMap> (*readHead)(const std::string& name);
  bool (*load)(TVistrelMap& map, const std::string& name, bool styleOnly);
};

std::string CameraPathFile(const std::string& mapFile) { return ExistingPath(WithExtension(mapFile, ".ANIX")); }

// Scenes of an earlier save would come back with the map. A file that can't be read stays: its scenes weren't deleted.
void RemoveOldCameraPath(const std::string& file) {
  if (!TAnimationscript().loadanimation(file, {})) return;
  RequireWritable(file);
  std::filesystem::remove(file);
}

void RelinkMetafile(TWMFlayer& layer, const std::string& mapFile) {
  if (!layer.WMFpresent) return;
  layer.WMFpresent = false;
  const std::string stored = PathFromText(layer.WMFName), bare = FileNameOf(stored);
  for (const std::string& place :
       {PathInFolder(FolderOf(mapFile), stored), PathInFolder(FolderOf(mapFile), bare), AbsolutePath(bare)}) {
    if (IsRegularFile(place)) return void(Attempt([&] { layer.AssignWMFFile(place); }));
  }
  User().Tell(Severity::Warning, "The linked metafile " + bare +
                                     " could not be opened !\n"
                                     "It is not in the original folder nor in the local folder of the map !");
}

// The file tells what its layers hold only by the texts of their legends. The special layer's may be called anything.
void NoteVariables(TVistrelMap& map) {
  for (int code = lcData; code <= lcFacade; ++code)
    if (TBaseLayerLegend* legend = map.LegendOf(code))
      legend->Variable = code == lcSpecial ? "" : Trim(legend->Title + legend->nameDataUnit);
}

// A map has the items of its set as the user has changed them. In a file that was written since, their codes may mean
// others.
void NoteSetOfSpecials(TSpeciallayerLegend& legend, const std::string& mapFile) {
  const DateTime written = FileDateTime(legend.spec_name);
  legend.fileWritten = written <= FileDateTime(mapFile) ? written : DateTime();
}

// A simulation's set that a later run has replaced is not named in the map, whose new date would tell nothing of it.
void ForgetReplacedSet(TSpeciallayerLegend& legend) {
  if (legend.spec_name.empty() || legend.IsOfPresentFile()) return;
  const bool liesBesideResults = !FilesWithExtension(FolderOf(legend.spec_name), ".QDX").empty();
  if (liesBesideResults) legend.spec_name.clear();
}

bool Refuse(const std::string& message) {
  MainWindow().SetStatus("", wmIdle);
  User().Tell(Severity::Error, message);
  return false;
}

bool Load(const Format& format, const std::string& name, bool styleOnly, TVistrelMap& map) {
  if (!FileExists(name)) return false;
  bool begun = false;
  try {
    if (!format.readHead(name)) return Refuse("This is not a valid VISTREL map!!");
    TVistrelMap trial;  // a damaged file shows here, before it has changed the open map
    if (!format.load(trial, name, true)) throw StreamReadError();
    begun = true;
    if (!format.load(map, name, styleOnly)) throw StreamReadError();
  } catch (const std::exception& failure) {
    if (begun && !styleOnly) MapFileName = NewMapFileName;
    if (begun) MainWindow().DisplayNewlyLoadedMap(!styleOnly);
    return Refuse("The map " + name + " could not be read: " + failure.what());
  }
  NoteSetOfSpecials(map.Speciallayer.legend, name);
  if (styleOnly) return true;
  NoteVariables(map);
  RelinkMetafile(map.WMFlayer, AbsolutePath(name));
  if (map.is3DMode) AnimationScript.loadanimation(CameraPathFile(name), map.Datalayer3D.Settings);
  return true;
}

}  // namespace

bool SaveMapFile(const std::string& name, TVistrelMap& map) try {
  MainWindow().SetStatus("Saving map to " + FileNameOf(name) + "...", wmBusyGeneral);
  if (map.is3DMode && !MapBitmap.isNull()) Copy3DViewToBitmap(true);
  ForgetReplacedSet(map.Speciallayer.legend);
  SaveMap(map, name, MapBitmap);
  if (map.is3DMode && AnimationScript.NrPathpoints() > 0) {
    MainWindow().SetStatus("Saving animation script...", wmBusyGeneral);
    AnimationScript.saveanimation(CameraPathFile(name));
  } else if (map.is3DMode) {
    RemoveOldCameraPath(CameraPathFile(name));
  }
  MainWindow().SetStatus("Done.", wmActionConfirmed);
  return true;
} catch (const std::exception& failure) {
  return Refuse(std::string("The map could not be saved.\n") + failure.what());
}

bool LoadMapFile(const std::string& name, bool StyleOnly, TVistrelMap& map) {
  if (!Load({ReadMapPreview, LoadMap}, name, StyleOnly, map)) return false;
  if (!StyleOnly) map.WMFlayer.Visible = map.WMFlayer.WMFpresent;  // this format doesn't keep the switch
  return true;
}

bool LoadMapOldFormat(const std::string& name, bool StyleOnly) {
  return Load({ReadOldMapPreview, LoadOldMap}, name, StyleOnly, *GlobalMap);
}

bool LoadAnyMapFile(const std::string& name, bool StyleOnly) {
  if (HasExtension(name, ".VSM")) return LoadMapOldFormat(name, StyleOnly);
  return LoadMapFile(name, StyleOnly, *GlobalMap);
}

}  // namespace quorvel
