#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace quorvel {

using ScriptLines = std::vector<std::string>;

struct GraphFormat {
  const char* entry;   // in the list of formats
  const char* filter;  // in the file dialog
  const char* extension;
  const char* terminal;
  bool takesColourWord = false;
  bool holdsPages = false;  // a page for each plot; the others hold one picture
};

inline constexpr std::array<GraphFormat, 6> GraphFormats{{
    {"Enhanced PS (.eps)", "Enhanced Postscript (*.eps)", ".eps", "postscript eps enhanced", true},
    {"Simple PS (.ps)", "Postscript (*.ps)", ".ps", "postscript enhanced", true, true},
    {"(GIF)", "GIF (*.gif)", ".gif", "gif"},
    {"PNG", "PNG (*.png)", ".png", "png enhanced small size 800,600"},
    {"LaTeX eps fig", "LaTex EPS (*.eps)", ".eps", "epslatex"},
    {"SVG", "SVG for Web (*.svg)", ".svg", "svg size 800,600 dynamic"},
}};
inline constexpr int GifFormat = 2, PngFormat = 3, LatexFormat = 4;

// What the macros of a script stand for. The paths are absolute.
struct GnuplotRun {
  std::array<std::string, 2> dataFiles;
  std::string outputFile;
  int format = PngFormat;
  bool colour = true;
};

// The text in double quotes, so that neither gnuplot nor the macros take any of it for a command.
std::string GnuplotText(std::string_view text);

// The same for a title that shows "_", "^" and the like as they are; elsewhere they are gnuplot's markup.
std::string PlainGnuplotTitle(std::string_view text);

// Replaces the first "$DATAFILE", "$DATADIR", "$OUTFILE", ... of the line, in any letter case.
std::string SubstituteGraphMacros(const GnuplotRun& run, std::string line);

// The lines that draw the charts of a script into one file. A line "$VER" begins a chart that brings all its settings,
// so nothing is left of those of the chart above it. A file that holds one picture gets the plot that was added last.
ScriptLines LinesForFile(const ScriptLines& script, const GraphFormat& format);

// Writes the lines for terminal, output and encoding and then those of the charts, with their macros replaced. Returns
// what it wrote.
ScriptLines WriteGnuplotScript(const ScriptLines& lines, const std::string& scriptFile, const GnuplotRun& run);

struct GnuplotResult {
  bool succeeded;
  std::string messages;
};

// Runs the installation's gnuplot, or else that of the search path, in a folder, and waits for its end. When that
// takes long, the user can end it with Esc.
GnuplotResult RunGnuplot(const std::string& scriptFile, const std::string& folder);

}  // namespace quorvel
