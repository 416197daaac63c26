#pragma once

#include <QAction>
#include <string>

namespace quorvel {

// A text from outside for a button, tab or menu entry, which would take "&" for the mark of a key.
inline QString Literally(QString text) { return text.replace("&", "&&"); }

// Gives a command another caption, on buttons and in menus, as it is written.
inline void SetCaption(QAction* command, const std::string& caption) {
  command->setText(Literally(caption.c_str()));
  command->setIconText(command->text());
}

}  // namespace quorvel
