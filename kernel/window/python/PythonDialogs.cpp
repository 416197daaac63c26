#include "kernel/window/python/PythonDialogs.h"

#include "windows/Form.h"

namespace quorvel {
namespace {

std::string Rule(int length) { return std::string(length, '-') + "\n"; }

std::string Introduction(const TPythonVersion& python) {
  const std::string kind = std::string(python.IsAnaconda ? " Anaconda Distribution " : "") +
                           (python.IsVirtualEnvironment ? ", Virtual Environment" : "");
  return Rule(87) + "Python Version " + python.Version + " " + kind + "\nPython Environment: " + python.InstallPath +
         "\n" + Rule(87);
}

QWidget* Explanation() {
  auto* panel =
      Stack({WithRole("heading", "Run PIP"),
             Note("PIP is the general-purpose installer for  Python.  \n\n"
                  "This Interface links you to the Python Version used in Quorvel. \n\n"
                  "You can issue commands for PIP here and they will adress (mosty likely) the correct Python "
                  "installation.  \n\n"
                  "Depending on your Python distribution, further settings might be needed.")});
  panel->setFixedWidth(200);
  return panel;
}

}  // namespace

int TDlgSelectPython::SelectDistribution(const std::vector<TPythonVersion>& distributions) {
  auto* list = Named("Distributions", new QComboBox);
  for (const TPythonVersion& python : distributions)
    list->addItem(
        ("Version " + python.SysVersion + (python.IsAnaconda ? " (Anaconda)" : "") + "  at " + python.InstallPath)
            .c_str());
  list->setPlaceholderText("<Please select a distribution>");
  Dialog dialog("TDlgSelectPython", "Select Python Distribution");
  dialog.setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint);
  dialog.SetContent({Stack({WithRole("strong", "Please select the working Python Distribution for Quorvel "),
                            Note("If there are several Python distributions available on your computer, please choose "
                                 "the distribution to link with Quorvel "),
                            "Installed Python Distributions:", list})},
                    {"Select", NoButton});
  dialog.Run();
  return list->currentIndex();
}

void TdlgRunPip::Execute_PIPShell(const TPythonVersion& localPythonEnv) {
  auto* output = TextView("Output");
  const auto write = [=](const std::string& text) { AppendText(output, text); };
  auto* command = Named("Command", new QLineEdit);
  command->setPlaceholderText("<Enter PIP comand>");
  QAction* run = Command("Run", "Run", "play", [&] {
    const std::string words = command->text().toStdString();
    run->setEnabled(false);
    write("> (pip) " + words + "\n\n");
    RunPip(localPythonEnv, words, write);
    write("\n" + Rule(62) + "Ready.\n" + Rule(62));
    run->setEnabled(true);
  });
  QObject::connect(command, &QLineEdit::returnPressed, run, &QAction::trigger);

  Dialog dialog("TdlgRunPip", "Run PIP");
  dialog.SetContent({Row({Stack({WithRole("terminal", output), Row({command, Button(run)})}), Explanation()})},
                    {NoButton, "Exit"}, {900, 480});
  dialog.OnReject = [=] { return run->isEnabled(); };  // an installation is not left half done
  write(Introduction(localPythonEnv));
  command->setFocus();
  dialog.Run();
}

}  // namespace quorvel
