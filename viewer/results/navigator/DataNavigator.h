#pragma once

#include <functional>
#include <string>
#include <vector>

#include "viewer/document/ExtractConnection.h"
#include "viewer/results/filemap/Datafilemap.h"
#include "viewer/results/files/QDXFileSeries.h"
#include "viewer/results/files/QuorvelDatafile.h"

namespace quorvel {

enum FileSetID { SetA, SetB };
enum NavigatorPage { PageFilesA, Page2D, Page3D, PageOptions, PageFilesB };
enum CutPlane { PlaneXY, PlaneXZ, PlaneYZ };
enum SecondaryArrow { ArrowNothing, ArrowWind, ArrowSun };

// A result and the other times of its simulation and topic.
struct FileSet {
  TQuorvelDatafile file;
  TQDXFileSeries series;

  const TQDXFile& Header() const { return file.associatedQDXFile; }
  bool HoldsFacades() const { return Header().filetype == 3; }
  std::string TimeAndRun() const { return Header().simdate + " " + Header().simtime + " " + Header().SimGUID; }
};

// The variable of each layer, counted from 1; 0 leaves the layer unchanged.
struct VariableAssignment {
  int data = 0, special = 0, vectorX = 0, vectorY = 0, vectorZ = 0, contour = 0, symbol = 0, facade = 0;
};

// The entries that the user chooses these from.
struct VariableLists {
  TQDXFile header;  // of the file that they come from
  bool defaultsTaken = false;
  std::vector<std::string> plain{"<unchanged>"}, special{"<unchanged>"}, facade{"<unchanged>"};
};

struct NavigatorOptions {
  // The switches of an extraction; a run adds type, level, source and limit.
  TExtractOptions extract{
      .useVarnames = true, .UseSimtitle = true, .ResetViewPort = true, .ConvertToC = true, .DontCompareSpecials = true};
  std::string percentLimit = "0.01";
  bool useDefaultVariables = true;
  bool originAtTop = false;
  bool storeLink = true;
  bool labelInGrids = true, labelInMeter = true;  // the cut's level in the subtitle
  bool addPrefix = true;
  std::string prefix = "%N: ";
  bool importRotation = true;
  SecondaryArrow secondaryArrow = ArrowNothing;
};

// The state of the data navigator: two sets of result files, and how they become the map. TDataassistent shows it.
class DataNavigator {
 public:
  FileSet sets[2];
  Tdatafilemap fileMap;  // of the set in view
  VariableLists lists;
  VariableAssignment variables;
  NavigatorOptions options;
  CutPlane cutPlane = PlaneXY;
  int cutLevel = 0;  // as typed; CutLevel() is what counts
  std::function<void()> OnChange = [] {};

  void ShowPage(NavigatorPage page);
  NavigatorPage Page() const { return page_; }
  FileSetID SetInView() const { return inView_; }  // of the files page shown last

  void SelectSource(FileSetID set);  // set B only when it is comparable
  FileSetID SourceID() const { return source_; }
  const FileSet& Source() const { return sets[source_]; }

  void SelectFile();                                  // asks the user for one
  bool LoadResultFiles(const std::string& filename);  // into the set in view
  // A double-click in the file map: loads the file of the slot and repeats the last extraction with it.
  void StepTo(TtimeSlice slice);
  // After a map was opened: takes files, variables and options from its link and its legends. Extracts nothing.
  void RestoreLastAction();
  void ClearLastAction();
  tExtractAction LastAction() const { return lastAction_; }

  bool SetsAreComparable() const;
  bool CanExtract() const { return sets[SetA].file.IsLoaded() && Source().file.IsLoaded(); }
  bool HasLayers() const { return sets[SetA].Header().GridsK > 1; }
  bool RepeatsExtraction() const;  // at a double-click

  int CutMaximum() const;
  int CutLevel() const;
  double CutHeight() const;  // m, the centre of the cut's cells along its axis

  // The runs: the chosen variables become the map.
  void Create2D(bool compare);
  void Create3D(bool compare);

  std::string HelpPage() const;  // its path on the documentation's site

 private:
  bool OpenResultFile(TQDXFile& header, const std::string& filename);
  void FillVariableLists();
  void KeepChoices();  // where the file of set A has the variables of the lists
  void ChooseDefaultVariables();
  void ForgetFiles();
  void TakeOptions(const TExtractOptions& used);
  void ChooseVariablesOfMap();
  bool ShowsObjects(int v);
  int VariableOfMap(int code);
  int VariableWithValuesOf(int code, const std::vector<int>& candidates);
  const std::vector<float>& CutSpacings() const;
  // Reads anew what a run has written since; false when the user must choose the variables again.
  bool RenewChangedFiles();
  bool FilesAreReady(bool compare);  // for a run; what keeps them from it has been told
  TExtractOptions RunOptions(std::uint8_t extractType, bool compare) const;
  void RecordRun(tExtractAction action, const TExtractOptions& used);

  NavigatorPage page_ = PageFilesA;
  FileSetID inView_ = SetA, source_ = SetA;
  tExtractAction lastAction_ = acNothing;
};

// The one navigator of the program, made at its first use.
DataNavigator& Navigator();

// The special-layer definition file beside a data file: the one of its own simulation, else the first; empty without.
std::string ListSLDXFiles(const std::string& dataFile);

}  // namespace quorvel
