#pragma once

#include "viewer/shell/scripts/QuickLookupWindow.h"
#include "viewer/shell/scripts/ScriptTerminal.h"
#include "windows/Dialog.h"

class QsciScintilla;

namespace quorvel {

// An editor for map scripts, beside what they write.
class TfrmMapScript : public ToolWindow, private ScriptTerminal {
 public:
  explicit TfrmMapScript(TfrmQuicklookup& help, QWidget* owner = nullptr);

 private:
  void btRunClick();
  void ShowWrittenLines();

  void WriteLine(const std::string& line) override;
  void Clear() override;
  float QueryValue(const std::string& title, const std::string& description, float proposal) override;
  bool StopRequested() override;

  QsciScintilla* editor_;
  QPlainTextEdit* output_ = TextView("output");
  QStringList written_;  // not shown yet: a line at a time would take longer than the script
  qsizetype outputCharacters_ = 0;
  QElapsedTimer sinceEvents_;
};

}  // namespace quorvel
