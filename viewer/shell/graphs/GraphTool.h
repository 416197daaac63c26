#pragma once

#include <optional>
#include <string>

#include "viewer/shell/graphs/Graph.h"
#include "viewer/shell/graphs/PlotBuilder.h"
#include "viewer/shell/graphs/ScriptLibrary.h"

namespace quorvel {

// The state of the graph window and all that the user can do with it. File errors raise.
class GraphTool {
 public:
  GraphTool();

  // Data files; the slots are 0 and 1.
  void OpenDataFile(int slot);
  void ShowInSheet(int slot);
  std::string FileTypeText() const;

  // The sheet: rows and variables count from 1. It shows which points the variable's settings leave out.
  std::string SheetText(int row, int variable) const;

  // The selected variable.
  bool HasVariable() const { return selectedVariable > 0; }
  tSeriesSettings& Series() { return graph.series[HasVariable() ? selectedVariable - 1 : 0]; }
  void SetThinning(int skipCount, int pointInterval);
  void UseThinningForAll();
  void FindInterval();
  void RenameVariable();
  void ExtractVariableToFile();

  void AddToMyScript(ScriptExtent extent);
  void TakeFromLibrary(const std::optional<std::string>& name, bool replace);
  ScriptLines MyScriptLines() const;

  void PreviewPlot();
  void PreviewMyScript();

  void SetFormat(int position);
  void ChooseGraphicsFile();
  void MakeGraphicsFile();

  Graph graph;
  int sheetSlot = 0;
  GraphFileType fileType = GraphFileType::None;  // of the file opened last
  int selectedVariable = 0;                      // 0 is none
  std::string myScript, generatedScript;
  std::string picture;  // the bytes of the last preview, a PNG; empty when it has failed
  std::string outputName = "VistrelGraph.eps";
  int format = 0;  // in GraphFormats
  bool colour = true;
  ScriptLibrary library;

 private:
  void LoadDataFile(const std::string& path);
  void TakeDefaultsOf(GraphFileType type);
  void AppendToMyScript(const ScriptLines& lines);
  std::string WorkingFolder() const;
  bool plotScript(const ScriptLines& lines, int outputFormat, bool inColour, const std::string& outputFile);
  void Preview(const ScriptLines& lines, bool inColour);

  std::string lastDataFolder_;
};

}  // namespace quorvel
