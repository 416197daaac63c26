#pragma once

#include <QAction>
#include <QStringList>
#include <functional>
#include <string>

namespace quorvel {

// Texts as the entries of a list; of records, the member that is named.
QStringList ToQStrings(const auto& items, auto text) {
  QStringList list;
  for (const auto& item : items) list << QString::fromStdString(std::invoke(text, item));
  return list;
}
QStringList ToQStrings(const auto& texts) { return ToQStrings(texts, std::identity()); }

// A text from outside for a button, tab or menu entry, which would take "&" for the mark of a key.
inline QString Literally(QString text) { return text.replace("&", "&&"); }

// Gives a command another caption, on buttons and in menus, as it is written.
inline void SetCaption(QAction* command, const std::string& caption) {
  command->setText(Literally(caption.c_str()));
  command->setIconText(command->text());
}

}  // namespace quorvel
