#pragma once

#include <QTextEdit>

#include "kernel/model/Log.h"

namespace quorvel {

// The log of the kernel, each line in the look of its style.
class LogBox : public QTextEdit {
 public:
  LogBox();
  void GuiAction(const std::string& text, tFontType style);  // "*" is the separator
  void Clear();

 private:
  bool empty_ = true;
  bool following_ = true;  // the end stays in view, until the user scrolls back
};

}  // namespace quorvel
