#pragma once

#include "windows/Dialog.h"

namespace quorvel {

// The viewer's name and version: with the steps of its start as the splash window, with the credits as the about box.
class TAboutBox : public Dialog {
 public:
  enum Purpose { Splash, About };
  explicit TAboutBox(Purpose purpose);

  void ShowProgress(const char* step);
  static void ShowBox();

 private:
  QLabel* output = Label("output");
};

}  // namespace quorvel
