#include "viewer/shell/dialogs/WebHelpWindow.h"

#include "windows/UserPort.h"

namespace quorvel {

TfrmWebHelp::TfrmWebHelp(QWidget* owner) : ToolWindow("TfrmWebHelp", "Help", owner) {
  address_->setReadOnly(true);
  address_->setMinimumWidth(440);
  auto* open = Command("btOpenInBrowser", "Open in Webbrowser...", "globe", [this] {
    if (!User().Open(address_->text().toStdString()))
      User().Tell(Severity::Error,
                  "Could now open Quorvel Site. Please check your Internet connection or come back later!");
  });
  SetContent({Stack({"The help for this topic is at:", address_})},
             {.ok = NoButton, .cancel = "Close", .left = {Button(open)}});
}

void TfrmWebHelp::ShowWWW(const std::string& aWebURL) {
  address_->setText(aWebURL.c_str());
  Show();
}

}  // namespace quorvel
