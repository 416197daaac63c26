#include "common/system/Paths.h"
#include "common/workspace/Installation.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/shell/MainForm.h"
#include "viewer/shell/MapCommands.h"
#include "viewer/shell/dialogs/AboutBox.h"
#include "windows/Program.h"

int main(int argc, char** argv) {
  using namespace quorvel;
  SetProgramVersion("4.4.4", "");
  return RunWindowProgram(argc, argv, {"VISTREL", "map"}, [] {
    const std::string mapFile = AbsolutePath(QApplication::arguments().value(1).toStdString());
    auto splash = std::make_unique<TAboutBox>(TAboutBox::Splash);
    StartViewer(GetInstallRoot(), [&](const char* step) { splash->ShowProgress(step); });
    const auto Killmap = qScopeGuard([] { GlobalMap.reset(); });

    TQuor_mainform window;
    window.show();
    splash.reset();
    if (!mapFile.empty()) window.OpenCommandLineMap(mapFile);
    return QApplication::exec();
  });
}
