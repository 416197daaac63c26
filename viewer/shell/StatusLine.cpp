#include "viewer/shell/StatusLine.h"

#include "windows/Layout.h"
#include "windows/Theme.h"

namespace quorvel {
namespace {

constexpr std::array ModeIcons{"cursor", "info-circle", "geo-alt", "pencil", "grid-3x3", "hourglass-split", "check2"};

}  // namespace

StatusLine::StatusLine(QWidget* window) : QStatusBar(window) {
  setObjectName("StatusBar");
  icon_->setContentsMargins(10, 0, 0, 0);
  text_->setTextFormat(Qt::PlainText);
  text_->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);  // a long text never widens the window
  // A message would cover ordinary widgets, so both are permanent ones and the label repeats the message.
  addPermanentWidget(icon_);
  addPermanentWidget(WithRole("note", Named("statusText", text_)), 1);
  connect(this, &QStatusBar::messageChanged, text_, &QLabel::setText);
  SetMode(wmIdle);
}

void StatusLine::SetStatus(const std::string& msg, tworkingmode mode) {
  SetMode(mode);
  if (mode == wmBusyGeneral && !QApplication::overrideCursor()) QApplication::setOverrideCursor(Qt::WaitCursor);
  if (mode == wmIdle || mode == wmShowHint || mode == wmActionConfirmed) QApplication::restoreOverrideCursor();
  postStatus(msg);
}

// No other event is handled meanwhile: a click or a timer would meet the half-changed data of the work in progress.
void StatusLine::postStatus(const std::string& msg) {
  showMessage(QString::fromStdString(msg));
  repaint();
}

void StatusLine::showhint(const QString& hint) {
  SetMode(hint.isEmpty() ? wmIdle : wmShowHint);
  showMessage(hint);
}

void StatusLine::SetMode(tworkingmode mode) {
  WorkingMode = mode;
  icon_->setPixmap(Icon(ModeIcons[mode]).pixmap(QSize(14, 14), devicePixelRatioF()));
}

}  // namespace quorvel
