#include "viewer/shell/MapCommands.h"

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/MapBitmap.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/base/ViewerSettings.h"
#include "viewer/document/files/MapFiles.h"
#include "viewer/document/files/MapIndex.h"
#include "viewer/results/extraction/Extraction.h"
#include "viewer/results/navigator/DataNavigator.h"
#include "viewer/scene3d/render/BitmapRender.h"
#include "viewer/scene3d/render/SceneView.h"
#include "viewer/shell/manager/MapManagerDialog.h"
#include "viewer/shell/manager/NewMap.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

// What the user has typed into the map control counts, also without "Update".
void TakeTypedSettings() {
  MainWindow().CopyGUItoSettings();
  MainWindow().CopyGUITo3DSettings();
}

bool SaveMapTo(const std::string& file) {
  TakeTypedSettings();
  MainWindow().Redrawmap();  // for the preview
  if (!SaveMapFile(file, *GlobalMap)) return false;
  MapChanged = false;
  return true;
}

void NameMap(const std::string& file) {
  MapFileName = ExistingPath(file);
  MapsDir = FolderOf(file);
  ApplyFigureNumberFromIndex();
  MainWindow().UpdateMapGUIElements();
  MainWindow().Redrawmap();  // its texts may name the file
}

// A 3D map keeps its scenes beside it, where those of an old map, or a list that the user has saved, may lie. Whoever
// replaces a map has said so already.
bool MayReplaceScenes(const std::string& mapFile) {
  return !GlobalMap->is3DMode || FileExists(mapFile) || MayReplace(ExistingPath(WithExtension(mapFile, ".ANIX")));
}

// The map's name where a dialog can propose it.
std::string MapFileInFolder() { return PathInFolder(MapsDir, MapFileName); }

// By its legend's title: a variable of the file in set A, or the one that a run has filled the layer with.
bool IsNamedAfterVariable(int code) {
  const TBaseLayerLegend& legend = *GlobalMap->LegendOf(code);
  const std::string_view title = Trim(legend.Title);
  const bool isFromRun = ExtractConnection.LayerTimes.contains(code) && !ExtractConnection.LayerTimes[code].empty();
  return !VariablesInTitle(Navigator().sets[SetA].Header(), title).empty() ||
         (isFromRun && !title.empty() && legend.Variable.starts_with(title));
}

}  // namespace

void StartViewer(const std::string& installRoot, const std::function<void(const char* step)>& progress) {
  SetViewerHome(installRoot);
  if (!FolderExists(SysDir))
    throw std::runtime_error("I cannot find my home folder >" + SysDir +
                             "<.\nWhat have you done to me?\nWithout a home folder I cannot run....");
  progress("Creating memory structure....");
  GlobalMap.reset();
  MapGridsX = MapGridsY = MapGridsZ = 1;
  GlobalMap = std::make_unique<TVistrelMap>();
  ZoomFactor = StartZoomFactor;

  progress("Loading Colors....");
  GlobalMap->ReadDefaultPalettes();
  progress("Loading Settings....");
  LoadGlobalSettings();
  SetStereoGlassColors(GlobalSettings.LeftGlassColor, GlobalSettings.RightGlassColor);
  progress(" ");
}

SaveQueryResult SaveQuery() {
  Attempt(TakeTypedSettings);
  if (!MapChanged) return Unchanged;
  const Answer answer =
      User().Ask("The recent map has been changed !\nDo you want to save changes ?", Answers::YesNoCancel);
  bool goOn = answer == Answer::No;
  if (answer == Answer::Yes) Attempt([&] { goOn = savemapClick(); });
  return goOn ? GoOn : Cancelled;
}

bool savemapClick() {
  if (MapFileName == NewMapFileName) return savemapasDlg();
  // An old map gets a new file, in whose place another map may lie.
  const std::string open = ExistingPath(MapFileName);
  const std::string file = HasExtension(open, ".VSMX") ? open : ExistingPath(WithExtension(open, ".VSMX"));
  if (!MayWriteInstead(open, file) || !SaveMapTo(file)) return false;
  if (file != open) NameMap(file);
  return true;
}

bool savemapasDlg() {
  const auto chosen = User().ChooseFile({.purpose = FilePrompt::Save,
                                         .title = "Save VISTREL Map as...",
                                         .filter = "VISTREL Maps (*.VSMX)",
                                         .start = WithExtension(MapFileInFolder(), ".VSMX")});
  if (!chosen || chosen->empty()) return false;
  const std::string file = ExtensionOf(*chosen) == ".VSMX" ? *chosen : WithExtension(*chosen, ".vsmx");
  if (!MayWriteInstead(*chosen, file) || !MayReplaceScenes(file) || !SaveMapTo(file)) return false;
  NameMap(file);
  return true;
}

void NewMap() {
  if (SaveQuery() == Cancelled) return;
  if (TDlgNewVSMMap::Execute() == TDlgNewVSMMap::NothingCreated) return;
  MapChanged = false;
  MainWindow().DisplayNewlyLoadedMap(false);
}

void OpenMap() {
  if (SaveQuery() == Cancelled) return;
  if (TDataOpenDlg::Execute() >= 0) MainWindow().DisplayNewlyLoadedMap(true);
}

void LoadFileParam(const std::string& filename) {
  const std::string extension = ToUpper(ExtensionOf(filename));
  if (extension != ".VSMX" && extension != ".VSM") return;
  if (!FileExists(filename)) throw std::runtime_error("There is no file " + filename + ".");
  {
    const BusyStatus busy("Getting map " + FileNameOf(filename));
    if (!LoadAnyMapFile(filename, false)) return;
  }
  MapFileName = filename;
  MapChanged = false;
  ApplyFigureNumberFromIndex();
  Navigator().RestoreLastAction();
  MainWindow().DisplayNewlyLoadedMap(true);
}

void ExportMap() {
  constexpr std::array Extensions{".WMF", ".BMP", ".EMF"};
  const std::string name = FileNameOf(MapFileName);
  int kind = 0;
  const auto chosen =
      User().ChooseFile({.purpose = FilePrompt::Save,
                         .title = "Export Map to BMP, EMF or WMF",
                         .filter = "As Metafile (*.WMF);;As Bitmap (*.BMP);;As Enhanced Metafile (*.EMF)",
                         .start = FolderOf(MapFileInFolder()) + "/" + name.substr(0, name.find('.')),
                         .filterIndex = &kind});
  if (!chosen || chosen->empty()) return;
  const std::string extension = Extensions.at(kind);
  const std::string file = EqualsIgnoringCase(ExtensionOf(*chosen), extension) ? *chosen : *chosen + extension;
  if (!MayWriteInstead(*chosen, file)) return;

  BusyStatus busy("Exporting map to " + FileNameOf(file) + "...");
  if (extension == ".BMP")
    SaveBitmap(PictureOfMap(), file);
  else
    GlobalMap->maptoWMF(file);
  MainWindow().Redrawmap();
  busy.EndWith("Done.");
}

QImage PictureOfMap() {
  MainWindow().Redrawmap();
  if (GlobalMap->is3DMode) Copy3DViewToBitmap(true);
  return MapBitmap;
}

void ClearMapLayer(TBaseMaplayer& layer) {
  TSymbollayer& symbols = GlobalMap->Symbollayer;
  layer.ClearLayer();
  if (&layer == &symbols) symbols.Data.Fill(symbols.legend.NoDataID);  // 0 % has a circle
  for (int code = lcData; code <= lcSymbol; ++code)  // else the next hour would bring it back into a reopened map
    if (GlobalMap->Grid2D(code) == &layer.Data && IsNamedAfterVariable(code)) GlobalMap->LegendOf(code)->ForgetTitle();
  MapChanged = true;
  MainWindow().Redrawmap();
  MainWindow().UpdateMapGUIElements();  // the helper data go with the data layer
}

}  // namespace quorvel
