#include "viewer/results/navigator/NavigatorTexts.h"

#include "common/system/Paths.h"
#include "common/text/Numbers.h"

namespace quorvel {

std::string FileText(const FileSet& set, const std::string& withoutFile) {
  return set.file.IsLoaded() ? FileNameOf(set.Header().InfoFilename) : withoutFile;
}

std::string GridText(const FileSet& set) {
  if (!set.file.IsLoaded()) return "";
  const TQDXFile& header = set.Header();
  return IntText(header.GridsI) + " x " + IntText(header.GridsJ) + " x " + IntText(header.GridsK) + " grids";
}

std::string ContentText(tSimFileContent content) {
  constexpr const char* texts[] = {
      "File type: Unknown Data",    "File type: Atmosphere Data",     "File type: Surface Data",
      "File type: Soil Data",       "File type: Pollutant Data",      "File type: Rudida Data",
      "File type: Vegetation data", "File type: Facade Data",         "File type: Zovid Iredid",
      "File type: Facade Data ",    "File type: Zovid Iredid Facade", "File type: Radiation Data",
      "File type: ZadiRuzev"};
  return content < std::ssize(texts) ? texts[content] : "?? Data type not decodable";
}

std::string DoubleClickText(const DataNavigator& navigator) {
  const tExtractAction action = navigator.LastAction();
  if (IsComparison(action) && navigator.SetsAreComparable()) return "Double-Click: Get file";
  if (!navigator.RepeatsExtraction()) return "Double-Click: (no action)";
  if (action == acExtract2D) return "Double-Click: Extract 2D cut";
  return action == acExtract3D ? "Double-Click: Extract 3D" : "Double-Click: Extract 3D Facade";
}

std::string ComparisonText(const TExtractOptions& options) {
  return std::string(options.Compare_percent ? "Compare Percentual " : "Compare Absolute ") +
         (options.Compare_inverted ? "B with Ref A" : "A with Ref B");
}

std::string WhyNotComparable(const DataNavigator& navigator) {
  const FileSet &a = navigator.sets[SetA], &b = navigator.sets[SetB];
  if (!a.file.IsLoaded() || !b.file.IsLoaded() || navigator.SetsAreComparable()) return "";
  if (a.Header().fileContent != b.Header().fileContent) return "File Sets A and B hold different topics.";
  return GridText(a) != GridText(b) ? "File Sets A and B have different numbers of cells."
                                    : "The cells of File Sets A and B have different sizes.";
}

std::string ComparedFileText(const DataNavigator& navigator, bool reference) {
  const FileSetID set = reference == navigator.options.extract.Compare_inverted ? SetA : SetB;
  return navigator.SetsAreComparable() ? FileText(navigator.sets[set], "") : "";
}

}  // namespace quorvel
