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

// Clicks a button of a window, or of the open dialog.
inline void Click(const QObject& window, const char* name) { Control<QAbstractButton>(window, name).click(); }
inline void Click(const char* name) { Control<QAbstractButton>(name).click(); }

// What a label, a field or a button reads.
inline std::string TextOf(const QObject& window, const char* name) {
  return Control<QWidget>(window, name).property("text").toString().toStdString();
}

// For a fixture that works one window throughout: its controls by their names alone.
class WorksWindow {
 protected:
  ~WorksWindow() = default;
  virtual const QObject& Window() const = 0;

  template <class Widget>
  Widget& Get(const char* name) const {
    return Control<Widget>(Window(), name);
  }
  QLineEdit& Edit(const char* name) const { return Get<QLineEdit>(name); }
  std::string Text(const char* name) const { return TextOf(Window(), name); }
  void Click(const char* name) const { quorvel::Click(Window(), name); }
  void Enter(const char* name, const char* text) const { Type(Edit(name), text); }
};

// Does the steps in the next modal dialog, then presses one of its buttons.
inline void InNextDialog(std::function<void()> steps, QDialogButtonBox::StandardButton button) {
  QTimer::singleShot(0, [=] {
    EXPECT_NO_THROW(steps());
    Control<QDialogButtonBox>("buttons").button(button)->click();
  });
}

}  // namespace quorvel
