#include "common/system/Paths.h"
#include "common/workspace/Installation.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/shell/MainForm.h"
#include "viewer/shell/MapCommands.h"
#include "viewer/shell/dialogs/AboutBox.h"
#include "windows/Program.h"

int main(int argc, char** argv) {
  using namespace quorvel;
  constexpr int TitleBarRoom = 40;
  SetProgramVersion("4.4.4", "");
  return RunWindowProgram(argc, argv, {"VISTREL", "map"}, [] {
    const std::string mapFile = AbsolutePath(QApplication::arguments().value(1).toStdString());
    auto splash = std::make_unique<TAboutBox>(TAboutBox::Splash);
    StartViewer(GetInstallRoot(), [&](const char* step) { splash->ShowProgress(step); });
    const auto Killmap = qScopeGuard([] { GlobalMap.reset(); });

    TQuor_mainform window;
    // The desktop adds a title bar, which would push the status line off a screen that the window fills.
    const bool fillsScreen = window.height() + TitleBarRoom > window.screen()->availableSize().height();
    fillsScreen ? window.showMaximized() : window.show();
    splash.reset();
    if (!mapFile.empty()) window.OpenCommandLineMap(mapFile);
    return QApplication::exec();
  });
}
