#pragma once

#include "windows/Dialog.h"

namespace quorvel {

// Names a page of the documentation and hands it to the desktop's browser.
class TfrmWebHelp : public ToolWindow {
 public:
  explicit TfrmWebHelp(QWidget* owner);
  void ShowWWW(const std::string& aWebURL);

 private:
  QLineEdit* address_ = Named("WebBrowser", new QLineEdit);
};

}  // namespace quorvel
