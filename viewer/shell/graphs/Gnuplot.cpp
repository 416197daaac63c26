#include "viewer/shell/graphs/Gnuplot.h"

#include <QProcess>
#include <QStandardPaths>
#include <algorithm>
#include <cctype>
#include <functional>
#include <iterator>

#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "viewer/base/ViewerGlobals.h"
#include "windows/Keyboard.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

// Not one that an editor may take for the end of a line, or change: "MyScript" has been through one.
bool IsPlain(const std::string& character) {
  return std::ranges::all_of(QString::fromStdString(character).toUcs4(),
                             [](char32_t code) { return QChar::isPrint(code) && !QChar::isSpace(code); });
}

std::string Octal(std::string_view bytes) {
  std::string result;
  for (const unsigned char byte : bytes)
    result += {'\\', char('0' + byte / 64), char('0' + byte / 8 % 8), char('0' + byte % 8)};
  return result;
}

std::string Escaped(std::string_view text) {
  std::string result;
  while (!text.empty()) {
    const std::string character = FirstCharacters(text, 1);
    text.remove_prefix(character.size());
    const char c = character[0];
    if (character.size() > 1)
      result += IsPlain(character) ? character : Octal(character);
    else if (c == '\\' || c == '"' || c == '`')
      result += {'\\', c};
    else if (c == '$' && !text.empty() && std::isalpha(static_cast<unsigned char>(text[0])))
      result += Octal("$");  // a macro in here would be replaced, and its quotes would end the text
    else if (c == '\n')
      result += "\\n";
    else
      result += static_cast<unsigned char>(c) < ' ' ? ' ' : c;
  }
  return result;
}

// gnuplot runs a file name that begins with "<" as a command, and takes "$", "-" and "+" for data of its own.
std::string QuotedFileName(const std::string& path) {
  const std::string name = FileNameOf(path);
  return GnuplotText(name.find_first_of("<$-+@~") == 0 ? "./" + name : name);
}

std::string Terminal(const GnuplotRun& run) {
  const GraphFormat& format = GraphFormats[run.format];
  return std::string(format.terminal) + (!format.takesColourWord ? "" : run.colour ? " color" : " monochrome");
}

constexpr const char* BeginFileAnew = "if (GPVAL_OUTPUT ne '') { set output GPVAL_OUTPUT }";

// Also as "p x" or "rep"; but not "p = 3".
bool IsPlot(std::string_view command) {
  const auto end = std::ranges::find_if_not(command, [](unsigned char c) { return std::isalpha(c); });
  const std::string_view name(command.begin(), end);
  const auto shortens = [&](std::string_view whole, std::size_t least) {
    return name.size() >= least && whole.starts_with(name);
  };
  return !Trim(command.substr(name.size())).starts_with('=') &&
         (shortens("plot", 1) || shortens("splot", 2) || shortens("replot", 3) || shortens("refresh", 3));
}

// Of several plots into one picture.
bool ComposesPlots(const std::string& line) {
  return line.find("multiplot") != line.npos || line.find("animate") != line.npos;
}

// Not to be given again between two plots.
bool ConcernsWholeFile(const std::string& line) {
  const std::string_view command = Trim(line);
  return ComposesPlots(line) || command.starts_with("set term") || command.starts_with("set out");
}

QString GnuplotProgram() {
  const QString folder = QString::fromStdString(SysDir + "/gnuplot");
  for (const char* name : {"gnuplot", "wgnuplot"})
    if (const QString own = QStandardPaths::findExecutable(name, {folder}); !own.isEmpty()) return own;
  return "gnuplot";
}

GnuplotResult WaitFor(QProcess& process) {
  constexpr int QuietMilliseconds = 1000, PollMilliseconds = 50, MessageBytes = 1000;
  if (!process.waitForFinished(QuietMilliseconds)) User().ShowStatus("Waiting for gnuplot. Esc stops it.");
  QByteArray messages = process.readAllStandardError();
  while (process.state() != QProcess::NotRunning) {
    if (EscapeWasPressed()) {
      process.kill();
      process.waitForFinished();
      return {false, "It was stopped with Esc."};
    }
    process.waitForFinished(PollMilliseconds);
    messages = messages.right(MessageBytes) + process.readAllStandardError();
  }
  return {process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0,
          messages.right(MessageBytes).trimmed().toStdString()};
}

// With nothing to read, so that a "pause" in a script doesn't wait for ever.
GnuplotResult RunAndWait(const QString& program, const QString& argument, const QString& folder) {
  QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
  environment.insert("LC_ALL", "C.UTF-8");
  QProcess process;
  process.setProcessEnvironment(environment);
  process.setWorkingDirectory(folder);
  process.setStandardInputFile(QProcess::nullDevice());
  process.setStandardOutputFile(QProcess::nullDevice());
  process.start(program, {argument});
  if (!process.waitForStarted(-1))
    return {false, (program + " could not be started: " + process.errorString()).toStdString()};
  const GnuplotResult result = WaitFor(process);
  User().ShowStatus("");
  return result;
}

}  // namespace

std::string GnuplotText(std::string_view text) { return '"' + Escaped(text) + '"'; }

std::string PlainGnuplotTitle(std::string_view text) {
  std::string marked;
  for (const char c : text) {
    if (std::string_view("_^@&~{}\\").find(c) != std::string_view::npos) marked += '\\';
    marked += c;
  }
  return GnuplotText(marked);
}

std::string SubstituteGraphMacros(const GnuplotRun& run, std::string line) {
  // The longer names come before those that they begin with.
  const std::pair<std::string_view, std::string> macros[] = {
      {"$DATAFILE2", QuotedFileName(run.dataFiles[1])},
      {"$DATADIR2", GnuplotText(FolderOf(run.dataFiles[1]))},
      {"$OUTFILE", Escaped(run.outputFile)},
      {"$FILEEXT", GraphFormats[run.format].extension + 1},
      {"$DATAFILE", QuotedFileName(run.dataFiles[0])},
      {"$DATADIR", GnuplotText(FolderOf(run.dataFiles[0]))},
      {"$TERMINAL", Terminal(run)},
      {"$VER", "# VISTREL Graph ScriptConvert v1.3 for GNUPLot 4.0+"}};
  for (const auto& [macro, replacement] : macros)
    if (const std::size_t at = ToUpper(line).find(macro); at != std::string::npos)
      line.replace(at, macro.size(), replacement);
  return line;
}

ScriptLines LinesForFile(const ScriptLines& script, const GraphFormat& format) {
  const bool keepsAll = format.holdsPages || std::ranges::any_of(script, ComposesPlots);
  ScriptLines lines;
  std::size_t common = 0;    // the lines that the user has written above the first chart, for all of them
  std::size_t settings = 0;  // where the settings right above the present line begin
  bool begun = false, plotted = false;
  for (const std::string& line : script) {
    const std::string_view command = Trim(line);
    if (EqualsIgnoringCase(command, "$VER")) {
      if (!begun) {
        common = lines.size();
      } else if (keepsAll) {
        ScriptLines anew{"reset"};
        std::copy_if(lines.begin(), lines.begin() + common, std::back_inserter(anew), std::not_fn(ConcernsWholeFile));
        lines.insert(lines.begin() + settings, anew.begin(), anew.end());
      } else {  // the charts above aren't even run, for they may need another data file
        lines.erase(lines.begin() + common, lines.begin() + settings);
        plotted = false;
      }
      begun = true;
    }
    if (IsPlot(command)) {
      if (plotted && !keepsAll) lines.emplace_back(BeginFileAnew);
      begun = plotted = true;
    }
    lines.push_back(line);
    const bool isSetting = command.empty() || command.starts_with("set ") || command.starts_with("unset ");
    if (!isSetting) settings = lines.size();
  }
  return lines;
}

ScriptLines WriteGnuplotScript(const ScriptLines& lines, const std::string& scriptFile, const GnuplotRun& run) {
  ScriptLines script{"set terminal $Terminal", "set output \"$OUTFILE\"", "set encoding utf8"};
  // The small font of the PNG terminal knows no markup, and shows "°" as two letters.
  if (run.format == PngFormat) script.emplace_back("set termoption font \"Liberation Sans,9\"");
  const ScriptLines charts = LinesForFile(lines, GraphFormats[run.format]);
  script.insert(script.end(), charts.begin(), charts.end());
  std::string bytes;
  for (std::string& line : script) {
    line = SubstituteGraphMacros(run, line);
    bytes += line + '\n';
  }
  WriteFileBytes(scriptFile, bytes);
  return script;
}

GnuplotResult RunGnuplot(const std::string& scriptFile, const std::string& folder) {
  return RunAndWait(GnuplotProgram(), QString::fromStdString(scriptFile), QString::fromStdString(folder));
}

}  // namespace quorvel
