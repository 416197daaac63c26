#include "viewer/results/navigator/DataNavigator.h"

#include <algorithm>
#include <numeric>

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/extraction/CopyToMap.h"
#include "viewer/results/extraction/Extraction.h"
#include "viewer/results/extraction/MapTitleWords.h"
#include "viewer/results/files/ExtractProgress.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

std::string& FolderOfSet(FileSetID set) { return set == SetA ? DataDir1 : DataDir2; }

// Two topics may well hold equally many variables.
bool HoldSameTopic(const TQDXFile& a, const TQDXFile& b) {
  return a.numberVars > 0 && a.fileContent == b.fileContent && a.filetype == b.filetype;
}

// What a saved arrow of that label has followed. With one of the user's own it keeps its direction.
SecondaryArrow FollowedBy(const std::string& label) {
  const auto isCalled = [&](TitleWord word) { return std::ranges::count(MapTitleWords[word], label) > 0; };
  return isCalled(twWind) ? ArrowWind : isCalled(twSun) ? ArrowSun : ArrowNothing;
}

}  // namespace

DataNavigator& Navigator() {
  static DataNavigator navigator;
  return navigator;
}

void DataNavigator::ShowPage(NavigatorPage page) {
  page_ = page;
  if (page == PageFilesA || page == PageFilesB) inView_ = page == PageFilesA ? SetA : SetB;
  fileMap.ShowSeries(sets[inView_].series, sets[inView_].Header().InfoFilename);
  OnChange();
}

void DataNavigator::SelectSource(FileSetID set) {
  source_ = SetsAreComparable() ? set : SetA;
  OnChange();
}

bool DataNavigator::SetsAreComparable() const {
  const TQDXFile &a = sets[SetA].Header(), &b = sets[SetB].Header();
  return sets[SetA].file.IsLoaded() && sets[SetB].file.IsLoaded() && a.fileContent == b.fileContent &&
         HaveSameCells(a, b) && a.DataPerVariable == b.DataPerVariable;
}

void DataNavigator::SelectFile() {
  const std::string folder = FolderOfSet(inView_) == HomeDir ? DataDir1 : FolderOfSet(inView_);  // a first B is near A
  const auto filename = User().ChooseFile(
      {.title = "Open enhanced data file...", .filter = "Result files (*.QDX *.QDI *.qdx *.qdi)", .start = folder});
  if (!filename) return;
  const BusyStatus busy("Analysing data...");
  const bool isOfMap = inView_ == SetA && GetConnectionState() == 1;  // whose results were missing
  if (!LoadResultFiles(*filename) || !isOfMap) return;
  const VariableAssignment& v = variables;
  if (v.data || v.contour || v.symbol || v.facade) return;  // the user has chosen
  ChooseVariablesOfMap();
  OnChange();
}

bool DataNavigator::OpenResultFile(TQDXFile& header, const std::string& filename) {
  if (ReadResultHeader(header, filename)) return true;
  const std::string kind = HasExtension(filename, ".QDI") ? "QDI" : "QDX";
  User().Tell(Severity::Error, "Could not open " + kind + "/QDT file " + filename + " !");
  return false;
}

bool DataNavigator::LoadResultFiles(const std::string& filename) {
  BusyStatus busy("Getting simulation data...");
  ShowExtractStatus("Reading files...");
  FileSet& set = sets[inView_];
  const bool opened = OpenResultFile(set.file.associatedQDXFile, filename);
  ShowExtractStatus("Extracting DEM...");
  set.file.GetDEMDelta();
  ShowExtractStatus("");

  if (opened) {
    FolderOfSet(inView_) = FolderOf(filename);
    set.series.ReadSeriesOf(set.Header());
    if (!SetsAreComparable()) source_ = SetA;
    if (!SetsAreComparable() && IsComparison(lastAction_)) lastAction_ = acNothing;
    FillVariableLists();
    if (!HasLayers()) cutPlane = PlaneXY;
    cutLevel = CutLevel();
    busy.EndWith("Done.");
  }
  ShowPage(page_);
  return opened;
}

void DataNavigator::FillVariableLists() {
  const TQDXFile& header = sets[SetA].Header();
  VariableLists fresh{.header = header};
  KeepChoices();
  if (sets[SetA].HoldsFacades()) {
    fresh.facade.insert(fresh.facade.end(), header.nameVars.begin(), header.nameVars.end());
    fresh.special.push_back("Objects (from Facade File)");
  } else {
    for (int v = 0; v < header.numberVars; ++v)
      fresh.plain.push_back(header.nameVars[v] + " (" + header.UnitVars[v] + ")");
    fresh.special = fresh.plain;
    if (options.useDefaultVariables) ChooseDefaultVariables();
    fresh.defaultsTaken = options.useDefaultVariables;
    const float direction = options.secondaryArrow == ArrowWind ? header.WindInflow : header.Sunposition;
    if (direction == MissingValue) options.secondaryArrow = ArrowNothing;
  }
  lists = fresh;
}

void DataNavigator::KeepChoices() {
  const TQDXFile& header = sets[SetA].Header();
  if (!HoldSameTopic(lists.header, header)) {
    variables = {.special = sets[SetA].HoldsFacades() ? 1 : 0};
    lists = {};
    return;
  }
  VariableAssignment& v = variables;
  const bool facades = sets[SetA].HoldsFacades();  // whose special layer is no variable
  for (int* choice :
       {&v.data, facades ? &v.facade : &v.special, &v.vectorX, &v.vectorY, &v.vectorZ, &v.contour, &v.symbol}) {
    *choice = SameVariable(lists.header, *choice, header);
    if (*choice > header.numberVars) *choice = 0;
  }
}

// What the user could have chosen in the file before is left to him.
void DataNavigator::ChooseDefaultVariables() {
  const auto choose = [&](int& choice, const std::vector<std::string>& words) {
    const bool hadIt = lists.defaultsTaken && LastVariableNamed(lists.header, words);
    if (const int v = LastVariableNamed(sets[SetA].Header(), words); v && !hadIt) choice = v;
  };
  choose(variables.special, {"Classed LAD", "Objects", "Buildings (Flag)"});
  choose(variables.vectorX, {"flow u"});
  choose(variables.vectorY, {"flow v"});
  choose(variables.vectorZ, {"flow w"});
}

bool DataNavigator::RepeatsExtraction() const {
  return lastAction_ != acNothing && !IsComparison(lastAction_) && inView_ == source_;
}

void DataNavigator::StepTo(TtimeSlice slice) {
  const std::string filename = fileMap.GetFilenamebyTimeID(slice);
  if (filename.empty() || !LoadResultFiles(filename) || !RepeatsExtraction()) return;
  if (lastAction_ == acExtract2D)
    Create2D(false);
  else
    Create3D(false);
}

void DataNavigator::ClearLastAction() {
  lastAction_ = acNothing;
  OnChange();
}

void DataNavigator::ForgetFiles() {
  for (FileSet& set : sets) set = {};
  lists = {};
  variables = {};
  source_ = SetA;
  lastAction_ = acNothing;
  ShowPage(PageFilesA);
}

void DataNavigator::TakeOptions(const TExtractOptions& used) {
  TExtractOptions& switches = options.extract;
  switches.useVarnames |= used.useVarnames;
  switches.UseSimtitle |= used.UseSimtitle;
  switches.ConvertToC |= used.ConvertToC;
  switches.ConvertToF |= used.ConvertToF;
  switches.FollowTerrain = used.FollowTerrain;
  if (used.ExtractType == etCutXY || used.ExtractType == etBirdsEye)
    switches.BirdEyeMode = used.ExtractType == etBirdsEye;
  switches.Compare_percent = used.Compare_percent;
  switches.Compare_inverted = used.Compare_inverted;
  options.percentLimit = FixedText(used.Compare_percentLimit, 2);
  if (used.ExtractType != etVolume)
    cutPlane = used.ExtractType == etCutXZ ? PlaneXZ : used.ExtractType == etCutYZ ? PlaneYZ : PlaneXY;
  cutLevel = used.CutLevel;
}

void DataNavigator::RestoreLastAction() {
  // Scenes of earlier versions have turned off the arrows, which only plans show.
  TMapNorthArrow& arrow = GlobalMap->Maplayout.NorthArrow;
  if (GlobalMap->is3DMode && !arrow.IsShown()) arrow.Show = true;
  if (ExtractConnection.LastActionDone != acNothing || arrow.SecondaryText != TMapNorthArrow().SecondaryText)
    options.secondaryArrow = FollowedBy(arrow.SecondaryText);  // else the user's choice is for this map, too
  CheckExtractConnection(ExtractConnection);
  ExtractConnection.SpecialsAreClasses =
      EqualsIgnoringCase(FileNameOf(GlobalMap->Speciallayer.legend.spec_name), "PETClasses.sldx");
  const tExtractConnection link = ExtractConnection;
  const TExtractOptions& used = link.UsedExtractOptions;
  const bool is3D = GlobalMap->is3DMode;
  for (int code = is3D ? lcData3D : lcData; code <= (is3D ? lcFacade : lcSymbol); ++code)
    ExtractConnection.LayerTimes[code] = "";
  if (link.LastActionDone == acNothing) return;

  ExtractConnection.Cells.plane = CellsOfCut({}, used.ExtractType).plane;
  if (!link.isAlive) {
    ForgetFiles();  // another project's must not continue this map
    return TakeOptions(used);
  }

  lists = {};  // the choices belong to the map before
  variables = {};
  ShowPage(PageFilesA);
  LoadResultFiles(link.FilenameA);
  if (used.SourceIsFileB || IsComparison(link.LastActionDone)) {
    ShowPage(PageFilesB);
    LoadResultFiles(link.FilenameB);
  }

  TakeOptions(used);
  ChooseVariablesOfMap();
  lastAction_ = IsComparison(link.LastActionDone) && !SetsAreComparable() ? acNothing : link.LastActionDone;
  SelectSource(used.SourceIsFileB ? SetB : SetA);

  const TQDXFile& shown = sets[used.SourceIsFileB ? SetB : SetA].Header();
  ExtractConnection.CellSizes = CellSizesOf(shown);
  const tCutCells whole = CellsOfCut(shown, used.ExtractType);
  if (MapGridsX == whole.columns && MapGridsY == whole.rows) ExtractConnection.Cells = whole;
}

const std::vector<float>& DataNavigator::CutSpacings() const {
  const TQDXFile& header = Source().Header();
  return cutPlane == PlaneXY ? header.sizedz : cutPlane == PlaneXZ ? header.sizedy : header.sizedx;
}

int DataNavigator::CutMaximum() const { return std::max(0, static_cast<int>(CutSpacings().size()) - 1); }

int DataNavigator::CutLevel() const { return std::clamp(cutLevel, 0, CutMaximum()); }

double DataNavigator::CutHeight() const {
  const std::vector<float>& spacings = CutSpacings();
  if (spacings.empty()) return 0;
  return std::accumulate(spacings.begin(), spacings.begin() + CutLevel(), spacings[CutLevel()] / 2.0);
}

std::string DataNavigator::HelpPage() const {
  const FileSet& set = page_ == PageFilesA || page_ == PageFilesB ? sets[inView_] : Source();
  if (!set.file.IsLoaded()) return "help/output/start";
  return set.Header().fileContent == fcAtmosphere ? "help/output/atmosphere" : "help/output";
}

std::string ListSLDXFiles(const std::string& dataFile) {
  const std::vector<std::string> files = FilesWithExtension(FolderOf(dataFile), ".SLDX");
  const auto sharedName = [&](const std::string& file) {  // "Park_" of "Park_Surfaces.SLDX"
    const std::string name = FileNameOf(file), base = name.substr(0, name.rfind('_') + 1);
    return FileNameOf(dataFile).starts_with(base) ? base.size() : 0;
  };
  return files.empty() ? "" : *std::ranges::max_element(files, {}, sharedName);
}

}  // namespace quorvel
