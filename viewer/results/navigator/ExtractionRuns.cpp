// The runs of the data navigator.

#include <utility>

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/TypedNumbers.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/results/extraction/CopyToMap.h"
#include "viewer/results/extraction/Extraction.h"
#include "viewer/results/extraction/MapTitleWords.h"
#include "viewer/results/import/DataImport.h"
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

// As the lists of variables are labelled.
std::string LayerName(int code) {
  constexpr const char* names2D[] = {"Data", "Special", "Vector", "Vector", "Contour", "Symbol"};
  constexpr const char* names3D[] = {"Data", "Vector", "Vector", "Vector", "Special", "Iso-3D"};
  return code == lcFacade ? "Facades" : code >= lcData3D ? names3D[code - lcData3D] : names2D[code - lcData];
}

// Fills layer after layer and remembers how that went. A file that can't be read is told once.
class LayerFiller {
 public:
  LayerFiller(FileSet (&sets)[2], const TExtractOptions& options) : sets_(sets), options_(options) {}

  void Fill(int v, int code) {
    const bool special = code == lcSpecial || code == lcSpecial3D;
    if (options_.CompareMode && !(special && options_.DontCompareSpecials))
      Note(CompareFileSets(sets_[SetA].file, sets_[SetB].file, v, code, options_), code);
    else
      Note(ExtractVariable2Layer(Source().file, SameVariable(sets_[SetA].Header(), v, Source().Header()), code,
                                 options_),
           code);
  }
  void Note(Extracted outcome, int code) {
    best_ = std::max(best_, outcome);
    if (outcome == Extracted::Done) ExtractConnection.LayerTimes[code] = Source().TimeAndRun();
  }
  bool AllReadsFailed() const { return best_ == Extracted::Failed; }

  // Names the layers in which the map still shows another time or simulation than this run's, or an unknown one.
  std::string LeftAsTheyWere() const {
    std::string names;
    for (const auto& [code, time] : ExtractConnection.LayerTimes) {
      const bool in3D = code >= lcData3D;
      if (in3D != GlobalMap->is3DMode || time == Source().TimeAndRun() || !GlobalMap->IsFilled(code)) continue;
      const std::string name = LayerName(code);
      if (!names.ends_with(name)) names += (names.empty() ? "" : ", ") + name;  // wind has several components
    }
    return names.empty() ? "" : "Left as they were: " + names + ".";
  }

 private:
  FileSet& Source() const { return sets_[options_.SourceIsFileB ? SetB : SetA]; }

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
  DropImportNote();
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
  const FileSet& shown = used.CompareMode ? navigator.sets[SetA] : navigator.Source();
  const bool aboveTerrain = used.ExtractType == etCutXY && used.FollowTerrain && shown.file.HasTerrain;
  return kind + " " + place + (aboveTerrain ? Word(twAboveTerrain) : "");
}

// Layers that the run leaves alone would lie in the wrong place when they belong to another cut. False when these cells
// are new to the map.
bool TakeCells(const tCutCells& cells, int layers) {
  tCutCells& shown = ExtractConnection.Cells;
  const bool samePlane = shown.plane == etNone || shown.plane == cells.plane;
  const bool sameCells = samePlane && MapGridsX == cells.columns && MapGridsY == cells.rows;
  SizeMap(cells.columns, cells.rows, layers);
  shown = cells;
  if (sameCells) return true;
  GlobalMap->Clear2DData();
  for (const int code : {lcData, lcSymbol}) GlobalMap->Grid2D(code)->Fill(GlobalMap->LegendOf(code)->NoDataID);
  return false;
}

// Those that Frondel has made of the data that are now replaced.
void DropClasses() {
  if (!std::exchange(ExtractConnection.SpecialsAreClasses, false)) return;
  Field2<float>& codes = GlobalMap->Speciallayer.Data;
  for (int i = 0; i < codes.SizeI(); ++i)
    for (int j = 0; j < codes.SizeJ(); ++j)
      if (IsPETClassCode(codes(i, j))) codes(i, j) = 0;
}

void LayOutCut(const DataNavigator& navigator, const TExtractOptions& used) {
  const TQDXFile& header = navigator.Source().Header();
  const CutPlane plane = navigator.cutPlane;
  const bool sameCells = TakeCells(CellsOfCut(header, used.ExtractType), header.GridsK);
  TMapLayout& layout = GlobalMap->Maplayout;
  Copy2DSpacing2Map(header, used.ExtractType, layout);  // new cells need a size even when no layer is read
  if (!sameCells) layout.RenewUserLabels();
  layout.XAxisStyle.name = Planes[plane].across;
  layout.YAxisStyle.name = Planes[plane].upwards;
  layout.XAxisStyle.Origin = layout.YAxisStyle.Origin = 0;
  layout.subtitle.caption = Subtitle(navigator, used);
  layout.PlotArea = layout.WholeGrid();
}

void SetFullViewports() {
  GlobalMap->Datalayer3D.SetFullViewport();
  GlobalMap->IsoSurfaceLayer3D.SetFullViewport();
}

void LayOutVolume(const TQDXFile& header) {
  const Field3<float>& before = GlobalMap->Datalayer3D.Data;  // of the last scene, whatever plans have come since
  const bool sameCells =
      before.SizeI() == header.GridsI + 1 && before.SizeJ() == header.GridsJ + 1 && before.SizeK() == header.GridsK + 1;
  if (MapGridsX != header.GridsI || MapGridsY != header.GridsJ) ExtractConnection.Cells.plane = etVolume;
  SizeMap(header.GridsI, header.GridsJ, header.GridsK);
  GlobalMap->Maplayout3D.z_grids = header.GridsK;
  Copy3DSpacing2Map(header, GlobalMap->Maplayout, GlobalMap->Maplayout3D);
  GlobalMap->Maplayout3D.Set3DXYZBounds();
  if (sameCells) return;
  GlobalMap->Clear3DData();
  TParticlelayer3D& particles = GlobalMap->Particle3D;
  particles.ParticleArealimit.z2 = header.GridsK;
  particles.StartFrom(particles.InsertLocation);
  SetFullViewports();
}

// The names of a special layer lie beside the file that it has been read from.
void PickUpSpecialDefinitions(int code, bool isRead, const TQDXFile& header) {
  if (!isRead && GlobalMap->IsFilled(code)) return;
  SimSLDXFile = ListSLDXFiles(header.DataFilename);
  SimSLDXName = WithExtension(FileNameOf(SimSLDXFile), "");
}

}  // namespace

TExtractOptions DataNavigator::RunOptions(std::uint8_t extractType, bool compare) const {
  TExtractOptions used = options.extract;
  used.ExtractType = extractType;
  used.CutLevel = CutLevel();
  used.CompareMode = compare;
  used.SourceIsFileB = source_ == SetB;
  used.Compare_percentLimit = TypedFloat(options.percentLimit);
  if (extractType == etVolume) used.FollowTerrain = false;
  return used;
}

void DataNavigator::RecordRun(tExtractAction action, const TExtractOptions& used) {
  lastAction_ = action;
  tExtractConnection& link = ExtractConnection;
  link.LastActionDone = options.storeLink ? action : acNothing;
  if (!options.storeLink) return;
  link.FilenameA = sets[SetA].Header().InfoFilename;
  link.FilenameB = used.CompareMode || used.SourceIsFileB ? sets[SetB].Header().InfoFilename : "";
  link.SimFileContent = Source().Header().fileContent;
  link.UsedExtractOptions = used;
  link.CellSizes = CellSizesOf(Source().Header());
  link.isAlive = true;
}

bool DataNavigator::RenewChangedFiles() {
  const FileSetID inView = inView_;
  const VariableLists chosenFrom = lists;
  for (const FileSetID set : {SetA, SetB}) {
    if (!sets[set].file.HasChanged()) continue;
    inView_ = set;
    LoadResultFiles(std::string(sets[set].Header().InfoFilename));
  }
  inView_ = inView;
  if (lists.plain == chosenFrom.plain && lists.facade == chosenFrom.facade) return true;
  User().Tell(Severity::Warning, "The result files have changed and hold other variables now. Please choose anew.");
  return false;
}

bool DataNavigator::FilesAreReady(bool compare) {
  if (!RenewChangedFiles() || !CanExtract() || (compare && !SetsAreComparable())) return false;
  for (FileSet& set : sets) set.file.failureTold = false;
  if (compare) return sets[SetA].file.FitsItsHeader() && sets[SetB].file.FitsItsHeader();
  return sets[source_].file.FitsItsHeader();
}

void DataNavigator::Create2D(bool compare) {
  if (!FilesAreReady(compare)) return;
  GlobalMap->Datalayer.Legend.classifieddata = false;
  if (Source().HoldsFacades())
    return User().Tell(Severity::Error, "Reading Facade-Data to a 2D map is not implemented yet!");

  const TExtractType types[] = {options.extract.BirdEyeMode ? etBirdsEye : etCutXY, etCutXZ, etCutYZ};
  const TExtractOptions used = RunOptions(types[cutPlane], compare);
  std::string left;
  {
    const BusyStatus busy("Extracting Data...");
    BeginRun(*this, used);
    TurnArrows(Source().Header(), options);
    LayOutCut(*this, used);

    if (variables.data > 0 || variables.special > 0) DropClasses();
    LayerFiller layers(sets, used);
    layers.Fill(variables.data, lcData);
    layers.Fill(variables.special, lcSpecial);
    layers.Fill(cutPlane == PlaneYZ ? variables.vectorY : variables.vectorX, lcVectorX);
    layers.Fill(cutPlane == PlaneXY ? variables.vectorY : variables.vectorZ, lcVectorY);
    layers.Fill(variables.contour, lcContour);
    layers.Fill(variables.symbol, lcSymbol);
    if (!layers.AllReadsFailed()) RecordRun(compare ? acCompare2D : acExtract2D, used);
    left = layers.LeftAsTheyWere();
    PickUpSpecialDefinitions(lcSpecial, variables.special > 0, Source().Header());
  }
  OnChange();
  MainWindow().DisplayExtractedMap(true, left);
}

void DataNavigator::Create3D(bool compare) {
  if (!FilesAreReady(compare)) return;
  const TExtractOptions used = RunOptions(etVolume, compare);
  std::string left;
  {
    const BusyStatus busy("Extracting Data...");
    BeginRun(*this, used);
    LayOutVolume(Source().Header());

    LayerFiller layers(sets, used);
    const bool facades = Source().HoldsFacades(), withSpecials = variables.special > 0 || (facades && compare);
    FileSet& ofSpecials = sets[facades && compare ? SetA : source_];
    if (facades) {
      layers.Fill(variables.facade, lcFacade);
      if (withSpecials) layers.Note(ReadSpecial3DFromDatafile(ofSpecials.file), lcSpecial3D);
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
    left = layers.LeftAsTheyWere();

    if (used.ResetViewPort) SetFullViewports();
    PickUpSpecialDefinitions(lcSpecial3D, withSpecials, ofSpecials.Header());
    GlobalMap->TubeLayer3D.FreeTubes();
    if (GlobalMap->TubeLayer3D.Visible) GlobalMap->TubeLayer3D.GenerateTubes();
  }
  OnChange();
  MainWindow().DisplayExtractedMap(false, left);
}

}  // namespace quorvel
