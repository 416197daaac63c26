#include "viewer/shell/scripts/QuickLookupWindow.h"

namespace quorvel {
namespace {

constexpr int ScriptCommandsPage = 1;

constexpr const char* TextMacros =
    "The following text macros are available in VISTREL:\n"
    "\n"
    "Macro    Inserts\n"
    "--------------------------------------------------------------------\n"
    "%c       Copyright Notice\n"
    "%v       VISTREL Version Number\n"
    "\n"
    "%d       Date (e.g. of printing)\n"
    "%t       Time\n"
    "%D       Date and Time\n"
    "%f       Filename of map (without folder name)\n"
    "%F       Filename of map (complete path)\n"
    "%n       Figure number\n"
    "%N       Figure number including \"Figure\" (or equivalent in other language)\n"
    "\n"
    "%LD      Name of data layer legend (2D)\n"
    "\n"
    "\n"
    "Enter \"\\\" to insert a hard line break in title and subtitle of map";

constexpr const char* ScriptCommands =
    "-- Layer Names ---\n"
    "\n"
    "Layer names are -like all commands- not case sensitive and must be given in '..'\n"
    "\n"
    "'Data2D'\n"
    "'Special2D'\n"
    "'VectorX'\n"
    "'VectorY'\n"
    "'Contour2D'\n"
    "'Symbol2D'\n"
    "\n"
    "\n"
    "--Analyse Commands---\n"
    "\n"
    "AnalyseMap;                : Basic Structure Info of map\n"
    "AnalyseMask(False/True);   : Analyse map only in mask (false) \n"
    "                           : or everywhere except mask\n"
    "ListSpecials;              : Generate a list of all specals stored \n"
    "\n"
    "-- Output Commands---\n"
    "Clrscr;                    : Clear terminal window\n"
    "Writeln(Text);             : Writeout text\n"
    "\n"
    "\n"
    "-- Gerneral VISTREL commands ---\n"
    "Redraw;                    : Redraw Map\n"
    "\n"
    "SetMask(i,j);              : Set marker mask on i,j\n"
    "UnsetMask(i,j);            : Clear marker on i,j\n"
    "\n"
    "mapdata('layer_name',i,j)  : Read/ Write 2D data at i,j \n"
    "                             To specify layer, see \n"
    "                             alyernamesat the top \n"
    "\n"
    "\n"
    "-- Map Variables\n"
    "\n"
    "map_xgrids                 : Number x grids\n"
    "map_ygrids                 : Number y grids ";

QWidget* HelpPage(const char* name, const char* text) {
  auto* page = TextView(name, text);
  page->setLineWrapMode(QPlainTextEdit::NoWrap);
  return Padded(WithRole("code", page));
}

}  // namespace

TfrmQuicklookup::TfrmQuicklookup(QWidget* owner)
    : ToolWindow("TfrmQuicklookup", "VISTREL Quick Lookup", owner),
      pages_(Tabs("pages", {{"Text Macros", HelpPage("textMacros", TextMacros)},
                            {"ScriptCommands", HelpPage("scriptCommands", ScriptCommands)}})) {
  // Above the viewer only: on top of all windows it would hide the prompts and messages that lock it.
  pages_->setCurrentIndex(ScriptCommandsPage);
  SetContent({pages_}, {NoButton, NoButton}, {680, 480});
}

void TfrmQuicklookup::ShowScriptCommands() {
  pages_->setCurrentIndex(ScriptCommandsPage);
  Show();
}

}  // namespace quorvel
