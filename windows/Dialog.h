#pragma once

#include <functional>

#include "windows/Layout.h"

namespace quorvel {

// The text of a button, with its object name where it has one.
struct Caption {
  Caption(const char* caption) : text(caption) {}
  Caption(const char* objectName, const char* caption) : name(objectName), text(caption) {}
  const char* name = "";
  const char* text;
};
inline const Caption NoButton{nullptr};

// The bottom line of a window: {.ok = {"btCreate", "Create 2D Map..."}}, {.ok = NoButton, .cancel = "Close"}.
struct DialogButtons {
  Caption ok = "OK";
  Caption cancel = "Cancel";
  Items left = {};  // further buttons, on the other side
};

// The window that a new dialog or message belongs to.
QWidget* FrontWindow();

// A modal window, made when it is opened. A form with handlers of its own derives from it; one that is only a table
// of settings uses Form::RunDialog.
class Dialog : public QDialog {
 public:
  Dialog(const char* name, const QString& title, QWidget* owner = FrontWindow());

  // Without a size the window is as large as its content. With one the user can resize it.
  void SetContent(const Items& content, const DialogButtons& buttons = {}, QSize size = {});
  QPushButton* OkButton() const;  // of the content, to enable it
  bool Run() { return exec() == Accepted; }

  std::function<bool()> OnAccept;  // "OK": false or an exception keeps the window open
  std::function<bool()> OnReject;  // "Cancel", Escape and the window's close button, likewise

  void accept() override;
  void reject() override;
};

// A window that stays open beside the main window and above it. Closing only hides it.
class ToolWindow : public Dialog {
 public:
  ToolWindow(const char* name, const QString& title, QWidget* owner = nullptr);

  void SetContent(const Items& content, const DialogButtons& buttons = {NoButton, NoButton}, QSize size = {}) {
    Dialog::SetContent(content, buttons, size);
  }
  void Show();  // and bring to the front
};

}  // namespace quorvel
