#include "kernel/window/LogBox.h"

#include <QtWidgets>

#include "windows/Theme.h"

namespace quorvel {
namespace {

enum Ink { Plain, Green, Red, Amber };
enum Face { Regular, Bold, BoldItalic, Typewriter };

struct Look {
  Face face = Regular;
  int points = 10;
  Ink ink = Plain;
  bool centred = false;
  int indent = 0;
};

Look LookOf(tFontType style) {
  switch (style) {
    // clang-format off
    case fStHead:       return {BoldItalic, 12, Green, true};
    case fStHead2:      return {Bold, 10, Plain, true};
    case fStError:      return {Bold, 10, Red};
    case fStWarning:    return {Bold, 10, Amber};
    case fSt:           return {Typewriter, 10, Plain, false, 20};
    case fStSmall:      return {Typewriter, 8, Plain, false, 20};
    case fStSmallError: return {Typewriter, 8, Red, false, 20};
    case fStGraph:      return {Typewriter, 7, Plain, false, 40};
    default:            return {};
      // clang-format on
  }
}

constexpr Look SeparatorLook{Bold, 8, Green, true};

QTextCharFormat Letters(const Look& look) {
  const std::array inks{qApp->palette().text().color(), SuccessColour(), ErrorColour(), WarningColour()};
  QFont font(look.face == Typewriter ? "Courier New" : "Arial", look.points);
  font.setStyleHint(look.face == Typewriter ? QFont::Monospace : QFont::SansSerif);
  font.setBold(look.face == Bold || look.face == BoldItalic);
  font.setItalic(look.face == BoldItalic);
  QTextCharFormat format;
  format.setFont(font);
  format.setForeground(inks[look.ink]);
  return format;
}

QTextBlockFormat Paragraph(const Look& look) {
  QTextBlockFormat format;
  format.setAlignment(look.centred ? Qt::AlignHCenter : Qt::AlignLeft);
  format.setTextIndent(look.indent);
  format.setNonBreakableLines(look.face == Typewriter);  // tables and the plan of the area
  return format;
}

}  // namespace

LogBox::LogBox() {
  setReadOnly(true);
  setUndoRedoEnabled(false);
  QScrollBar* bar = verticalScrollBar();
  connect(bar, &QScrollBar::actionTriggered, this, [=, this] { following_ = bar->sliderPosition() >= bar->maximum(); });
  connect(bar, &QScrollBar::rangeChanged, this, [=, this] {
    if (following_) bar->setValue(bar->maximum());
  });
}

void LogBox::GuiAction(const std::string& text, tFontType style) {
  const bool separator = text == "*";
  const Look look = separator ? SeparatorLook : LookOf(style);
  QTextCursor end(document());
  end.movePosition(QTextCursor::End);
  if (!std::exchange(empty_, false)) end.insertBlock();
  end.setBlockFormat(Paragraph(look));
  end.insertText(separator ? QString(qRound(width() / 8.0) + 1, '_') : QString::fromStdString(text), Letters(look));
}

void LogBox::Clear() {
  clear();
  empty_ = following_ = true;
}

}  // namespace quorvel
