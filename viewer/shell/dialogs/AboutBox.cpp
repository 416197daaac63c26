#include "viewer/shell/dialogs/AboutBox.h"

#include "common/workspace/Installation.h"

namespace quorvel {
namespace {

// The lines rise through a small frame, again and again, for as long as the box is open.
QWidget* ScrollingCredits() {
  constexpr int FrameHeight = 64, MillisecondsPerPixel = 60;
  auto* frame = Named("credits", new QWidget);
  frame->setFixedHeight(FrameHeight);
  auto* lines = WithRole("note",
                         "Windows: Qt\nScenes: OpenGL\nGraphs: gnuplot\nMovies: FFmpeg\n"
                         "Icons: Bootstrap Icons\nFont: Inter");
  lines->setParent(frame);
  auto* timer = new QTimer(frame);
  QObject::connect(timer, &QTimer::timeout, lines,
                   [lines] { lines->move(0, lines->geometry().bottom() > 0 ? lines->y() - 1 : FrameHeight); });
  timer->start(MillisecondsPerPixel);
  return frame;
}

}  // namespace

TAboutBox::TAboutBox(Purpose purpose) : Dialog("TAboutBox", "Infos") {
  Items texts{WithRole("heading", Label("version", ("VISTREL " + GetVersionText()).c_str())),
              "The result viewer of the Quorvel suite", WithRole("note", output)};
  if (purpose == About)
    texts.insert(texts.end(), {Note("Maps, sections and scenes of simulated micro-climates, by the Quorvel team."),
                               ScrollingCredits()});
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
