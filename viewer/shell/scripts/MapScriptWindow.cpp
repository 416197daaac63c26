#include "viewer/shell/scripts/MapScriptWindow.h"

#include <Qsci/qscilexerpascal.h>
#include <Qsci/qsciscintilla.h>

#include "viewer/base/BusyStatus.h"
#include "viewer/shell/scripts/MapScriptHost.h"
#include "viewer/shell/scripts/QueryValueDialog.h"
#include "windows/Keyboard.h"

namespace quorvel {
namespace {

constexpr int MillisecondsBetweenEvents = 50;

// So that a script which writes on and on while nobody watches doesn't take all memory.
constexpr qsizetype MaxOutputLines = 1'000'000, MaxOutputCharacters = 50'000'000;

constexpr const char* FirstScript =
    "// ------------------------------------------\n"
    "// VISTREL MapScript\n"
    "// Esc stops a script that runs on and on.\n"
    "// ------------------------------------------\n"
    "Begin \n"
    "{Edit your code here for the main routine}\n"
    "\n\n\n\n\n"
    "end; ";

// The editor paints by itself, so it is told the theme's colours.
void TakeTheme(QsciScintilla& editor, QsciLexer& lexer) {
  const QPalette palette = QApplication::palette();
  QFont font("Liberation Mono", QApplication::font().pointSize() + 1);
  font.setStyleHint(QFont::Monospace);
  lexer.setFont(font);
  lexer.setDefaultPaper(palette.base().color());
  lexer.setPaper(palette.base().color());
  lexer.setColor(palette.text().color());
  using enum decltype(QsciLexerPascal::Keyword);
  for (const int style : {Comment, CommentParenthesis, CommentLine})
    lexer.setColor(palette.placeholderText().color(), style);
  for (const int style : {Keyword, Number, HexNumber}) lexer.setColor(palette.link().color(), style);
  for (const int style : {SingleQuotedString, UnclosedString}) lexer.setColor(palette.brightText().color(), style);
  editor.setLexer(&lexer);
  editor.setMarginsFont(font);
  font.setBold(true);
  lexer.setFont(font, Keyword);
  editor.setMarginsBackgroundColor(palette.window().color());
  editor.setMarginsForegroundColor(palette.placeholderText().color());
  editor.setFoldMarginColors(palette.base().color(), palette.base().color());
  for (unsigned marker = QsciScintilla::SC_MARKNUM_FOLDEREND; marker <= QsciScintilla::SC_MARKNUM_FOLDEROPEN;
       ++marker) {
    editor.SendScintilla(QsciScintilla::SCI_MARKERSETFORE, marker, palette.base().color());
    editor.SendScintilla(QsciScintilla::SCI_MARKERSETBACK, marker, palette.placeholderText().color());
  }
  editor.setCaretForegroundColor(palette.text().color());
  editor.setSelectionBackgroundColor(palette.midlight().color());
  editor.resetSelectionForegroundColor();
}

QsciScintilla* ScriptEditor() {
  auto* editor = Named("editor", new QsciScintilla);
  editor->setUtf8(true);
  editor->setFolding(QsciScintilla::BoxedTreeFoldStyle);
  TakeTheme(*editor, *new QsciLexerPascal(editor));
  editor->setMarginLineNumbers(1, true);
  editor->setMarginWidth(1, "0000");
  editor->setAutoIndent(true);
  editor->setTabWidth(2);
  editor->setScrollWidth(1);
  editor->setScrollWidthTracking(true);
  editor->setText(FirstScript);
  editor->setCursorPosition(6, 0);
  return editor;
}

}  // namespace

TfrmMapScript::TfrmMapScript(TfrmQuicklookup& help, QWidget* owner)
    : ToolWindow("TfrmMapScript", "VISTREL MapScript", owner), editor_(ScriptEditor()) {
  output_->setLineWrapMode(QPlainTextEdit::NoWrap);
  auto* snippets = Named("snippets", new QComboBox);
  snippets->addItems({"AnalyseMap;", "AnalyseMask(FALSE);"});
  const auto copyAll = [this] {
    output_->selectAll();
    output_->copy();
  };
  const auto insert = [=, this] {
    editor_->replaceSelectedText(snippets->currentText());
    editor_->setFocus();
  };
  QWidget* outputSide = Stack({WithRole("terminal", output_),
                               Row({Button(Command("bt_copyall", "Copy screen", "clipboard", copyAll)),
                                    Button(Command("btClear", "Clear Screen", "eraser", [this] { Clear(); }))})});
  QWidget* editorSide =
      Stack({editor_, Row({snippets, Button(Command("btInsertCode", "Insert", "plus", insert)), Spring(),
                           Button(Command("btRun", "Run script...", "play", [this] { btRunClick(); }))})});
  QAction* showHelp = Command("btHelp", "Help", "question-circle", [&help] { help.ShowScriptCommands(); });
  QSplitter* sides = Growing(Split(Qt::Horizontal, {outputSide, editorSide}));
  SetContent({sides}, {NoButton, {"Button2", "Close"}, {Button(showHelp)}}, {1100, 560});
  sides->setSizes({550, 550});
}

void TfrmMapScript::btRunClick() {
  const BusyStatus busy("Running the script. Esc stops it.");
  const QScopeGuard showRest([this] { ShowWrittenLines(); });
  sinceEvents_.start();
  RunMapScript(editor_->text().toStdString(), *this);
}

void TfrmMapScript::ShowWrittenLines() {
  if (!written_.empty()) output_->appendPlainText(std::exchange(written_, {}).join('\n'));
}

void TfrmMapScript::WriteLine(const std::string& line) {
  if (output_->blockCount() + written_.size() > MaxOutputLines ||
      outputCharacters_ + std::ssize(line) > MaxOutputCharacters)
    throw std::runtime_error("the output is full; \"Clear Screen\" or clrscr empties it");
  outputCharacters_ += std::ssize(line);
  written_ << QString::fromStdString(line);
}

void TfrmMapScript::Clear() {
  written_.clear();
  outputCharacters_ = 0;
  output_->clear();
}

float TfrmMapScript::QueryValue(const std::string& title, const std::string& description, float proposal) {
  ShowWrittenLines();
  const auto value = TdlgQueryValue::Execute(title, description, proposal);
  return value ? *value : throw std::runtime_error("Esc was pressed");
}

bool TfrmMapScript::StopRequested() {
  constexpr int manyLines = 2000;
  if (sinceEvents_.elapsed() < MillisecondsBetweenEvents && written_.size() < manyLines) return false;
  ShowWrittenLines();
  const bool stop = EscapeWasPressed();
  sinceEvents_.start();
  return stop;
}

}  // namespace quorvel
