#include "kernel/window/KernelWindow.h"

#include "common/system/Paths.h"
#include "common/workspace/Installation.h"
#include "kernel/model/RunInfo.h"
#include "windows/Captions.h"
#include "windows/WebPages.h"

namespace quorvel {

Tgui::Tgui()
    : session_({.show = [this](const tRunReport& report) { Show(report); },
                .clearLog = [this] { tasks->Clear(); },
                .refresh = [this] { Refresh(); }}) {
  setObjectName("Tgui");
  smoothPg_esti->setTextVisible(false);
  auto* layout = new QVBoxLayout(this);
  layout->addWidget(Head());
  layout->addWidget(Commands());
  layout->addWidget(tasks, 1);
  layout->addWidget(smoothPg_esti);
  layout->addWidget(Row({Label("lbl_estiStatic", "Simulation will finish around:"), WithRole("strong", lbl_esti),
                         Spring(), WithRole("note", Label("l_versionID", BuildNumberText.c_str()))}));
  resize(980, 760);
  Refresh();
}

QWidget* Tgui::Head() {
  auto* help = IconButton(Command("Image2", "Online help", "question-circle", [] { OpenHelpPage("help"); }));
  help->setAutoRaise(true);
  auto* debugWarning = Label("l_debugwarning", "RUNNING DEBUG-MODE");
  auto* lines = Widening(Stack({WithRole("heading", header2), header3, WithRole("note", header)}));
  auto* head = Row({Picture("cpu", 48), lines, WithRole("error", debugWarning), help});
  debugWarning->hide();
  return head;
}

QWidget* Tgui::Commands() {
  cb_Project->setPlaceholderText("<Please select a project>");
  cb_Project->setMinimumWidth(240);
  connect(cb_Project, &QComboBox::currentIndexChanged, this, [this](int index) {
    if (index != session_.ProjectIndex()) session_.ChooseProject(index);
  });
  btLoadSim = Command("btLoadSim", "Load Simulation...", "folder2-open", [this] { session_.LoadSimulation(); });
  btCheck = Command("btCheck", "Check Simulation", "check2-circle", [this] { session_.CheckSimulation(); });
  btRun = Command("btRun", "Run Simulation", "play", [this] { session_.RunSimulation(); });
  return Group("Select Quorvel project:", {{cb_Project, Button(btLoadSim), Button(btCheck), Button(btRun)}});
}

void Tgui::ShowProjects() {
  const QSignalBlocker quiet(cb_Project);
  cb_Project->clear();
  for (int index = 0; index < GetWorkspace().Count(); ++index)
    cb_Project->addItem(GetWorkspace().GetProject(index)->Name().c_str());
  cb_Project->setCurrentIndex(session_.ProjectIndex());
}

void Tgui::Show(const tRunReport& report) {
  const QString text = QString::fromStdString(report.text);
  switch (report.kind) {
    case tRunReport::Line:
      return tasks->GuiAction(report.text, static_cast<tFontType>(report.number));
    case tRunReport::Header1:
      return header->setText(text);
    case tRunReport::Header2:
      return header2->setText(text.isEmpty() ? ProductBanner.c_str() : text);
    case tRunReport::Header3:
      return header3->setText(text);
    case tRunReport::Estimate:
      return lbl_esti->setText(text);
    case tRunReport::Progress:
      return smoothPg_esti->setValue(std::min(report.number, smoothPg_esti->maximum()));
    case tRunReport::ProgressMaximum:
      smoothPg_esti->setMaximum(std::max(1, report.number));
      return smoothPg_esti->setValue(0);
  }
}

void Tgui::Refresh() {
  const std::string fileName = FileNameOf(session_.SimulationFile());
  const bool idle = !session_.Busy();
  setWindowTitle((fileName.empty() ? "Quorvel V4 " + SimName : "Quorvel: " + fileName).c_str());
  ShowProjects();
  cb_Project->setEnabled(idle);
  btLoadSim->setEnabled(idle && session_.ProjectIndex() >= 0);
  for (const auto& [command, verb] : {std::pair(btCheck, "Check"), std::pair(btRun, "Run")}) {
    SetCaption(command, verb + (fileName.empty() ? " Simulation" : " \"" + fileName + "\""));
    command->setEnabled(idle && !fileName.empty());
  }
}

void Tgui::closeEvent(QCloseEvent* event) { event->setAccepted(session_.MayClose()); }

}  // namespace quorvel
