#include "windows/process/TerminalWindow.h"

namespace quorvel {
namespace {

// For reading only: nothing interprets this text.
std::string CommandLineText(const std::string& program, const std::vector<std::string>& arguments) {
  const auto quoted = [](const std::string& word) {
    return word.empty() || word.find(' ') != std::string::npos ? '"' + word + '"' : word;
  };
  std::string text = quoted(program);
  for (const std::string& argument : arguments) text += ' ' + quoted(argument);
  return text;
}

}  // namespace

TfrmTerminal::TfrmTerminal(QWidget* owner) : ToolWindow("TfrmTerminal", "Terminal", owner) {
  SetContent({WithRole("terminal", Memo)}, {NoButton, {"btclose", "Close"}}, {840, 416});
  btclose = findChild<QPushButton*>("btclose");
}

ProcessResult TfrmTerminal::ExecTerminal(const std::string& program, const std::vector<std::string>& arguments,
                                         const std::string& folder, bool CloseOnfinished) {
  if (running_) return {false, -1, "The terminal is still running another program."};
  const QScopedValueRollback guard(running_, true);
  Memo->clear();
  btclose->setVisible(!CloseOnfinished);
  Show();
  AddLine("Running terminal...");
  AddLine(CommandLineText(program, arguments));

  const ProcessResult result =
      RunWithOutput(program, arguments, folder, [this](const std::string& text) { AppendText(Memo, text); });

  if (!result.Succeeded()) AddLine(result.failure);
  AddLine("Finished.");
  AddLine(std::string(34, '*'));
  if (CloseOnfinished && result.Succeeded())
    close();
  else
    btclose->show();
  return result;
}

void TfrmTerminal::AddLine(const std::string& line) {
  const bool lineIsOpen = !Memo->document()->lastBlock().text().isEmpty();
  AppendText(Memo, (lineIsOpen ? "\n" : "") + line + "\n");
}

}  // namespace quorvel
