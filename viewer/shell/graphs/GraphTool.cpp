#include "viewer/shell/graphs/GraphTool.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "common/system/Host.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/base/WholePicture.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

namespace fs = std::filesystem;

std::string ProgramFolder() { return FolderOf(ProgramFile()); }

std::string TextOf(const ScriptLines& lines) {
  std::string text;
  for (const std::string& line : lines) text += line + '\n';
  return text;
}

// The head of a series file, then every interval-th line of those behind the skipped ones, byte for byte.
std::string ThinnedOut(std::string_view bytes, int headLines, int skip, int interval) {
  const long first = headLines + (skip > 1 ? skip : 0);
  std::string result;
  for (long line = 0; !bytes.empty(); ++line) {
    const std::size_t length = std::min(bytes.find('\n'), bytes.size() - 1) + 1;
    if (line < headLines || (line >= first && (line - first) % interval == 0)) result += bytes.substr(0, length);
    bytes.remove_prefix(length);
  }
  return result;
}

bool HasContent(const std::string& path) {
  std::error_code missing;
  return !fs::is_empty(path, missing) && !missing;
}

std::string ReasonOf(const GnuplotResult& withoutOutput, const std::string& folder) {
  std::error_code unknown;
  if (fs::space(folder, unknown).available == 0) return "The disk is full.";
  if (!withoutOutput.messages.empty()) return withoutOutput.messages;
  if (!withoutOutput.succeeded) return "It has ended before it was done.";
  return "Nothing was plotted. Tick a variable on the page \"Data Selection\"; MyScript needs a plot command.";
}

}  // namespace

GraphTool::GraphTool() : library(ProgramFolder() + "/scriptlib") {}

void GraphTool::LoadDataFile(const std::string& path) {
  const GraphFileType type = GraphFileTypeOf(path);
  const bool receptor = type == GraphFileType::TimeSeries || type == GraphFileType::Snapshot;
  graph.table = receptor ? Read1DDataFile(path) : ReadInflowProfileFile(path);
  selectedVariable = graph.table.names.empty() ? 0 : 1;
  for (int& variable : graph.independentVariables)
    if (variable > std::ssize(graph.table.names)) variable = 0;
  if (graph.table.truncated)
    User().Tell(Severity::Information, "The sheet holds " + IntText(MaxGraphVariables) + " columns and " +
                                           IntText(MaxGraphRows) + " rows. The rest of " + FileNameOf(path) +
                                           " is not shown; plots are made from the file itself.");
}

void GraphTool::TakeDefaultsOf(GraphFileType type) {
  fileType = type;
  if (type == GraphFileType::General) return;
  const int variable = type == GraphFileType::Snapshot ? 4 : 1;
  graph.independentVariables[0] = variable <= std::ssize(graph.table.names) ? variable : 0;
  graph.dateTimeAxis = type == GraphFileType::TimeSeries;
  graph.independentAxis = graph.dateTimeAxis ? Graph::X : Graph::Y;
  graph.optimiseDateLabels = true;
}

void GraphTool::OpenDataFile(int slot) {
  const auto path =
      User().ChooseFile({.title = "Open Data File...",
                         .filter = "Any file (no format pre-selection) (*);;Receptor \"Snapshot\" File (*.1DR);;"
                                   "Receptor Time Series (*.1DT);;Inflow File (*.1D)",
                         .start = lastDataFolder_.empty() ? DataDir1 : lastDataFolder_});
  if (!path || path->empty()) return;
  if (slot == sheetSlot) LoadDataFile(*path);
  graph.dataFiles[slot] = *path;
  if (slot == 0) lastDataFolder_ = FolderOf(*path);
  TakeDefaultsOf(GraphFileTypeOf(*path));
}

void GraphTool::ShowInSheet(int slot) {
  if (!graph.dataFiles[slot].empty()) LoadDataFile(graph.dataFiles[slot]);
  sheetSlot = slot;
}

std::string GraphTool::FileTypeText() const {
  switch (fileType) {
    case GraphFileType::None:
      return "<no file>";
    case GraphFileType::TimeSeries:
      return "File Type: Receptor Time Series";
    case GraphFileType::Snapshot:
      return "File Type: Receptor Snapshot";
    case GraphFileType::InflowProfile:
      return "File Type: Inflow Profile";
    case GraphFileType::General:
      break;
  }
  return "File Type: General Data file";
}

std::string GraphTool::SheetText(int row, int variable) const {
  if (row > std::ssize(graph.table.rows)) return "";
  const tSeriesSettings& series = graph.series[variable - 1];
  const int behindSkipped = row - 1 - series.skipCount;
  if (behindSkipped < 0) return "---";
  if (series.pointInterval > 1 && behindSkipped % series.pointInterval != 0) return "  .  ";
  return graph.table.Cell(row, variable);
}

void GraphTool::SetThinning(int skipCount, int pointInterval) {
  Series().skipCount = skipCount;
  Series().pointInterval = skipCount > 0 && pointInterval == 0 ? 1 : pointInterval;  // gnuplot refuses "every 0::n"
}

void GraphTool::UseThinningForAll() {
  const tSeriesSettings chosen = Series();
  for (tSeriesSettings& series : graph.series) {
    series.skipCount = chosen.skipCount;
    series.pointInterval = chosen.pointInterval;
  }
}

// The rows with the time of the first one are the levels of a receptor. The sheet may hide some of them.
void GraphTool::FindInterval() {
  const std::string reference = graph.table.Cell(1, 2);
  for (int row = 2; row <= std::ssize(graph.table.rows) + 1; ++row)
    if (graph.table.Cell(row, 2) != reference) return SetThinning(Series().skipCount, row - 1);
}

void GraphTool::RenameVariable() {
  if (!HasVariable()) return;
  std::string& name = graph.table.names[selectedVariable - 1];
  name = User().AskText("Enter new name for variable series", name, "").value_or(name);
}

void GraphTool::ExtractVariableToFile() {
  if (!HasVariable())
    return User().Tell(Severity::Error,
                       "You must select a variable first to define \n"
                       "the first data and the data interval for the output file");
  const std::string source = graph.dataFiles[sheetSlot], name = FileNameOf(source);
  const auto target = User().ChooseFile(
      {.purpose = FilePrompt::Save, .title = "Save " + name + " as...", .start = FolderOf(source) + "/$" + name});
  if (!target) return;
  if (IsSameFile(source, *target))
    return User().Tell(Severity::Error, "The extract can't replace its own source. Please choose another name.");
  const auto bytes = ReadFileBytes(source);
  if (!bytes) throw std::runtime_error("Cannot read the file " + source);
  WriteFileBytes(*target, ThinnedOut(*bytes, GraphFileTypeOf(source) == GraphFileType::InflowProfile ? 1 : 2,
                                     Series().skipCount, std::max(Series().pointInterval, 1)));
}

void GraphTool::AppendToMyScript(const ScriptLines& lines) {
  if (!myScript.empty() && !myScript.ends_with('\n')) myScript += '\n';
  myScript += TextOf(lines);
}

void GraphTool::AddToMyScript(ScriptExtent extent) {
  if (ScriptLines lines; BuildGnuplotScript(graph, lines, FileReferences::Macros, extent)) AppendToMyScript(lines);
}

void GraphTool::TakeFromLibrary(const std::optional<std::string>& name, bool replace) {
  const auto lines = library.Load(name);
  if (!lines) return;
  if (replace) myScript.clear();
  AppendToMyScript(*lines);
}

ScriptLines GraphTool::MyScriptLines() const {
  ScriptLines lines;
  for (std::string_view rest = myScript; !rest.empty();) lines.emplace_back(TakeLine(rest));
  return lines;
}

std::string GraphTool::WorkingFolder() const { return lastDataFolder_.empty() ? ProgramFolder() : lastDataFolder_; }

// False, after a message, unless this run has made the output file.
bool GraphTool::plotScript(const ScriptLines& lines, int outputFormat, bool inColour, const std::string& outputFile) {
  const std::string scriptFile = ProgramFolder() + "/user_new.plt";
  OutputFolder output(outputFile);
  const auto withFinalNames = [&](const std::string& text) {
    return ReplaceAll(text, "/" + FileNameOf(output.Path()), "");
  };
  ScriptLines redirected = lines;  // those of a script that was generated before name the file themselves
  for (std::string& line : redirected) line = ReplaceAll(line, GnuplotText(outputFile), GnuplotText(output.File()));
  generatedScript = withFinalNames(
      TextOf(WriteGnuplotScript(redirected, scriptFile, {graph.dataFiles, output.File(), outputFormat, inColour})));
  const GnuplotResult result = RunGnuplot(scriptFile, WorkingFolder());
  if (!result.succeeded || !HasContent(output.File())) {
    User().Tell(Severity::Error,
                "Seems that GNUPlot has not produced an output ?!\n\n" + ReasonOf(result, output.Path()));
    return false;
  }
  for (const std::string& file : output.Files()) {
    RequireWholePicture(file);
    if (HasExtension(file, ".tex")) WriteFileBytes(file, withFinalNames(*ReadFileBytes(file)));  // names its picture
  }
  output.Finish();
  return true;
}

void GraphTool::Preview(const ScriptLines& lines, bool inColour) {
  const std::string folder = SysDir + "/temp_pics", file = folder + "/tmp.png";
  picture.clear();
  CreateFolder(folder);
  fs::remove(file);
  if (plotScript(lines, PngFormat, inColour, file)) picture = ReadFileBytes(file).value_or("");
}

void GraphTool::PreviewPlot() {
  if (ScriptLines lines; BuildGnuplotScript(graph, lines, FileReferences::RealPaths, ScriptExtent::FullSettings))
    Preview(lines, true);
}

void GraphTool::PreviewMyScript() { Preview(MyScriptLines(), colour); }

void GraphTool::SetFormat(int position) {
  format = position;
  outputName = WithExtension(outputName, GraphFormats[format].extension);
}

void GraphTool::ChooseGraphicsFile() {
  std::string filter;
  for (const GraphFormat& entry : GraphFormats) filter += (filter.empty() ? "" : ";;") + std::string(entry.filter);
  int offered = format;
  const std::string proposal = WithExtension(outputName, GraphFormats[format].extension);
  const auto chosen = User().ChooseFile({.purpose = FilePrompt::Save,
                                         .title = "Selt name and type of outputfile",
                                         .filter = filter,
                                         .extension = GraphFormats[format].extension + 1,
                                         .start = PathInFolder(WorkingFolder(), proposal),
                                         .filterIndex = &offered,
                                         .asksToReplace = false});
  if (!chosen) return;
  outputName = *chosen;
  format = offered;  // or another file than the chosen one would be written
}

void GraphTool::MakeGraphicsFile() {
  if (FileNameOf(outputName).empty() || FileNameOf(outputName).starts_with('.'))
    return User().Tell(Severity::Error, "Please enter a name for the graphics file.");
  if (format == GifFormat)
    User().Tell(Severity::Warning,
                "The GIF format is only supported by GNUPLOT Versions below 4.0\n"
                "VISTREL assumes that GNUPLOT 4.0 is used, hence no \n"
                "GIFs can be produced. You can install an older Version of \n"
                "GNUPLOT to create GIF files, but the new features will not \n"
                "work then (see www.gnuplot.info)");
  const std::string file = PathInFolder(WorkingFolder(), WithExtension(outputName, GraphFormats[format].extension));
  if (MayReplace(file)) plotScript(MyScriptLines(), format, colour, file);
}

}  // namespace quorvel
