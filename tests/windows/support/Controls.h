#pragma once

#include <gtest/gtest.h>

#include <QtWidgets>
#include <functional>
#include <stdexcept>
#include <string>

namespace quorvel {

// A control of a window, by its name.
template <class Widget>
Widget& Control(const QObject& window, const char* name) {
  auto* control = window.findChild<Widget*>(name);
  return control ? *control : throw std::runtime_error(std::string("No such control: ") + name);
}

// A control of the open dialog.
template <class Widget>
Widget& Control(const char* name) {
  const QWidget* dialog = QApplication::activeModalWidget();
  return dialog ? Control<Widget>(*dialog, name) : throw std::runtime_error("No dialog is open");
}

// As a user does: the control tells that it was edited, which setText doesn't.
inline void Type(QLineEdit& edit, const QString& text) {
  edit.selectAll();
  edit.insert(text);
}

// Does the steps in the next modal dialog, then presses one of its buttons.
inline void InNextDialog(std::function<void()> steps, QDialogButtonBox::StandardButton button) {
  QTimer::singleShot(0, [=] {
    EXPECT_NO_THROW(steps());
    Control<QDialogButtonBox>("buttons").button(button)->click();
  });
}

}  // namespace quorvel
