// The runs of the data navigator.

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/results/extraction/CopyToMap.h"
#include "viewer/results/extraction/Extraction.h"
#include "viewer/results/extraction/MapTitleWords.h"
#include "viewer/results/import/SolarAccessImport.h"
#include "viewer/results/navigator/DataNavigator.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

struct PlaneTexts {
  const char *name, *index, *axis, *across, *upwards;
};
constexpr PlaneTexts Planes[] = {
    {"x/y", "k", "z", "X (m)", "Y (m)"}, {"x/z", "j", "y", "X (m)", "Z (m)"}, {"y/z", "i", "x", "Y (m)", "Z (m)"}};

std::string Word(TitleWord word) { return MapTitleWord(word, GlobalMap->Maplayout.language); }

// Fills layer after layer and remembers how that went. A file that can't be read is told once.
class LayerFiller {
 public:
  LayerFiller(FileSet (&sets)[2], const TExtractOptions& options) : sets_(sets), options_(options) {
    for (FileSet& set : sets) set.file.failureTold = false;
  }

  void Fill(int v, int code) {
    const bool special = code == lcSpecial || code == lcSpecial3D;
    if (options_.CompareMode && !(special && options_.DontCompareSpecials))
      Note(CompareFileSets(sets_[SetA].file, sets_[SetB].file, v, code, options_));
    else
      Note(ExtractVariable2Layer(sets_[options_.SourceIsFileB ? SetB : SetA].file, v, code, options_));
  }
  void Note(Extracted outcome) { best_ = std::max(best_, outcome); }
  bool AllReadsFailed() const { return best_ == Extracted::Failed; }

 private:
  FileSet (&sets_)[2];
  const TExtractOptions& options_;
  Extracted best_ = Extracted::Nothing;
};

void SizeMap(int columns, int rows, int layers) {
  GlobalMap->Maplayout.x_grids = MapGridsX = columns;
  GlobalMap->Maplayout.y_grids = MapGridsY = rows;
  MapGridsZ = layers;
  GlobalMap->SizeArrays();
}

void CopyTitle(const DataNavigator& navigator, const TExtractOptions& used) {
  if (!used.UseSimtitle) return;
  const std::string& observation = navigator.sets[used.Compare_inverted ? SetB : SetA].Header().Title;
  const std::string& reference = navigator.sets[used.Compare_inverted ? SetA : SetB].Header().Title;
  const std::string title = used.CompareMode ? Word(twComparison) + observation + Word(twWith) + reference
                                             : navigator.Source().Header().Title;
  GlobalMap->Maplayout.Maintitle.caption = (navigator.options.addPrefix ? navigator.options.prefix : "") + title;
}

void BeginRun(const DataNavigator& navigator, const TExtractOptions& used) {
  DropSolarAccessStyle();
  MapChanged = true;
  if (!GlobalMap->is3DMode) GlobalMap->Maplayout.subtitle.caption.clear();  // it names the last cut
  GlobalMap->is3DMode = used.ExtractType == etVolume;
  GlobalMap->Maplayout.OriginAtTop = navigator.options.originAtTop;
  CopyTitle(navigator, used);
}

void TurnArrows(const TQDXFile& header, const NavigatorOptions& options) {
  TMapNorthArrow& arrow = GlobalMap->Maplayout.NorthArrow;
  if (options.importRotation && header.ModelRotation != MissingValue) arrow.mapRotation = header.ModelRotation;

  const bool wind = options.secondaryArrow == ArrowWind;
  const float comingFrom = wind ? header.WindInflow : header.Sunposition;
  if (options.secondaryArrow == ArrowNothing || comingFrom == MissingValue) return;
  arrow.SecondaryRotation = comingFrom < 180 ? comingFrom + 180 : comingFrom - 180;
  if (options.extract.useVarnames) arrow.SecondaryText = Word(wind ? twWind : twSun);
}

std::string Subtitle(const DataNavigator& navigator, const TExtractOptions& used) {
  const bool grids = navigator.options.labelInGrids, meter = navigator.options.labelInMeter;
  const PlaneTexts& plane = Planes[navigator.cutPlane];
  const std::string level = std::string(plane.index) + "=" + IntText(used.CutLevel);
  const std::string height = std::string(plane.axis) + "=" + FixedText(navigator.CutHeight(), 4) + " m";
  if (!grids && !meter) return "";
  const std::string kind = used.ExtractType == etBirdsEye ? Word(twBirdsEye) : plane.name + Word(twCut);
  const std::string place = grids && meter ? level + " (" + height + ")" : grids ? level : height;
  return kind + " " + place + (used.ExtractType == etCutXY && used.FollowTerrain ? Word(twAboveTerrain) : "");
}

void LayOutCut(const DataNavigator& navigator, const TExtractOptions& used) {
  const TQDXFile& header = navigator.Source().Header();
  const CutPlane plane = navigator.cutPlane;
  SizeMap(plane == PlaneYZ ? header.GridsJ : header.GridsI, plane == PlaneXY ? header.GridsJ : header.GridsK,
          header.GridsK);
  TMapLayout& layout = GlobalMap->Maplayout;
  Copy2DSpacing2Map(header, used.ExtractType, layout);  // new cells need a size even when no layer is read
  layout.XAxisStyle.name = Planes[plane].across;
  layout.YAxisStyle.name = Planes[plane].upwards;
  layout.XAxisStyle.Origin = layout.YAxisStyle.Origin = 0;
  layout.subtitle.caption = Subtitle(navigator, used);
  layout.PlotArea = layout.WholeGrid();
}

void LayOutVolume(const TQDXFile& header) {
  SizeMap(header.GridsI, header.GridsJ, header.GridsK);
  GlobalMap->Maplayout3D.z_grids = header.GridsK;
  Copy3DSpacing2Map(header, GlobalMap->Maplayout, GlobalMap->Maplayout3D);
  GlobalMap->Maplayout3D.Set3DXYZBounds();
  GlobalMap->Maplayout.NorthArrow.Show = GlobalMap->Maplayout.NorthArrow.ShowSecondary = false;
}

void PickUpSpecialDefinitions(const TQDXFile& header) {
  const std::string path = ListSLDXFiles(FolderOf(header.DataFilename));
  if (path.empty()) return;
  SimSLDXFile = path;
  SimSLDXName = WithExtension(FileNameOf(path), "");
}

}  // namespace

TExtractOptions DataNavigator::RunOptions(std::uint8_t extractType, bool compare) const {
  TExtractOptions used = options.extract;
  used.ExtractType = extractType;
  used.CutLevel = CutLevel();
  used.CompareMode = compare;
  used.SourceIsFileB = source_ == SetB;
  used.Compare_percentLimit = ReadFloat(options.percentLimit);
  if (extractType == etVolume) used.FollowTerrain = false;
  return used;
}

void DataNavigator::RecordRun(tExtractAction action, const TExtractOptions& used) {
  lastAction_ = action;
  tExtractConnection& link = ExtractConnection;
  link.LastActionDone = options.storeLink ? action : acNothing;
  if (!options.storeLink) return;
  link.FilenameA = sets[SetA].Header().InfoFilename;
  if (used.CompareMode || used.SourceIsFileB) link.FilenameB = sets[SetB].Header().InfoFilename;
  link.SimFileContent = Source().Header().fileContent;
  link.UsedExtractOptions = used;
  link.isAlive = true;
}

void DataNavigator::Create2D(bool compare) {
  if (!CanExtract() || (compare && !SetsAreComparable())) return;
  GlobalMap->Datalayer.Legend.classifieddata = false;
  if (Source().HoldsFacades())
    return User().Tell(Severity::Error, "Reading Facade-Data to a 2D map is not implemented yet!");

  const TExtractType types[] = {options.extract.BirdEyeMode ? etBirdsEye : etCutXY, etCutXZ, etCutYZ};
  const TExtractOptions used = RunOptions(types[cutPlane], compare);
  {
    const BusyStatus busy("Extracting Data...");
    BeginRun(*this, used);
    TurnArrows(Source().Header(), options);
    LayOutCut(*this, used);

    LayerFiller layers(sets, used);
    layers.Fill(variables.data, lcData);
    layers.Fill(variables.special, lcSpecial);
    layers.Fill(cutPlane == PlaneYZ ? variables.vectorY : variables.vectorX, lcVectorX);
    layers.Fill(cutPlane == PlaneXY ? variables.vectorY : variables.vectorZ, lcVectorY);
    layers.Fill(variables.contour, lcContour);
    layers.Fill(variables.symbol, lcSymbol);
    if (!layers.AllReadsFailed()) RecordRun(compare ? acCompare2D : acExtract2D, used);
    PickUpSpecialDefinitions(sets[SetA].Header());
  }
  OnChange();
  MainWindow().DisplayExtractedMap(true);
}

void DataNavigator::Create3D(bool compare) {
  if (!CanExtract() || (compare && !SetsAreComparable())) return;
  const TExtractOptions used = RunOptions(etVolume, compare);
  {
    const BusyStatus busy("Extracting Data...");
    BeginRun(*this, used);
    LayOutVolume(Source().Header());

    LayerFiller layers(sets, used);
    const bool facades = Source().HoldsFacades();
    if (facades) {
      layers.Fill(variables.facade, lcFacade);
      if (compare || variables.special > 0) layers.Note(ReadSpecial3DFromDatafile(sets[compare ? SetA : source_].file));
    } else {
      layers.Fill(variables.data, lcData3D);
      layers.Fill(variables.special, lcSpecial3D);
      layers.Fill(variables.vectorX, lcParticleX);
      layers.Fill(variables.vectorY, lcParticleY);
      layers.Fill(variables.vectorZ, lcParticleZ);
      layers.Fill(variables.contour, lcIsoSurface);
    }
    const tExtractAction actions[2][2] = {{acExtract3D, acCompare3D}, {acExtractFacade3D, acCompareFacade3D}};
    if (!layers.AllReadsFailed()) RecordRun(actions[facades][compare], used);

    if (used.ResetViewPort) {
      GlobalMap->Datalayer3D.SetFullViewport();
      GlobalMap->IsoSurfaceLayer3D.SetFullViewport();
    }
    PickUpSpecialDefinitions(sets[SetA].Header());
    if (GlobalMap->TubeLayer3D.Visible) GlobalMap->TubeLayer3D.GenerateTubes();
  }
  OnChange();
  MainWindow().DisplayExtractedMap(false);
}

}  // namespace quorvel
