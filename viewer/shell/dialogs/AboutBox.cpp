#include "viewer/shell/dialogs/AboutBox.h"

#include "common/workspace/Installation.h"

namespace quorvel {

TAboutBox::TAboutBox(Purpose purpose) : Dialog("TAboutBox", "Infos") {
  Items texts{WithRole("heading", Label("version", ("VISTREL " + GetVersionText()).c_str())),
              "The result viewer of the Quorvel suite", WithRole("note", output)};
  if (purpose == About)
    texts.push_back(
        Named("credits", Note("Maps, sections and scenes of simulated micro-climates, by the Quorvel team.\n\n"
                              "Built with Qt and OpenGL. Icons: Bootstrap Icons. Font: Inter. "
                              "Graphs are drawn by gnuplot, movies are encoded by FFmpeg.")));
  SetContent({Row({Picture("map", 64), Stack(texts)})}, {.ok = purpose == About ? "OK" : NoButton, .cancel = NoButton});
  if (purpose == Splash) setWindowFlags(Qt::SplashScreen);
}

void TAboutBox::ShowProgress(const char* step) {
  output->setText(step);
  show();
  QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void TAboutBox::ShowBox() { TAboutBox(About).Run(); }

}  // namespace quorvel
