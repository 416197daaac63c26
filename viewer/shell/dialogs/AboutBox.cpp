#include "viewer/shell/dialogs/AboutBox.h"

#include "common/workspace/Installation.h"

namespace quorvel {
namespace {

// The lines rise through a small frame, again and again, for as long as the box is open.
class ScrollingCredits : public QWidget {
 public:
  ScrollingCredits() {
    constexpr int MillisecondsPerPixel = 60;
    Named("credits", this)->setFixedHeight(4 * fontMetrics().lineSpacing());
    startTimer(MillisecondsPerPixel);
  }

 private:
  static constexpr const char* Text =
      "Windows: Qt\nScenes: OpenGL\nGraphs: gnuplot\nMovies: FFmpeg\nIcons: Bootstrap Icons\nFont: Inter";

  void timerEvent(QTimerEvent*) override {
    lines_.translate(0, -1);
    if (lines_.bottom() < 0) lines_.moveTop(height());
    update();
  }
  void paintEvent(QPaintEvent*) override {
    QPainter painter(this);
    painter.setPen(palette().color(QPalette::Shadow));
    painter.drawText(lines_, Qt::TextDontClip, Text);
  }

  QRect lines_{QPoint(), fontMetrics().size(0, Text)};
};

}  // namespace

TAboutBox::TAboutBox(Purpose purpose) : Dialog("TAboutBox", "Infos") {
  Items texts{WithRole("heading", Label("version", ("VISTREL " + GetVersionText()).c_str())),
              "The result viewer of the Quorvel suite", WithRole("note", output)};
  if (purpose == About)
    texts.insert(texts.end(), {Note("Maps, sections and scenes of simulated micro-climates, by the Quorvel team."),
                               new ScrollingCredits});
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
