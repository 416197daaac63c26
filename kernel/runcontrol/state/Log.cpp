#include "kernel/runcontrol/state/Log.h"

#include <iostream>

namespace quorvel {

void PostLogLine(const std::string& text, tFontType) {
  std::cout << (text == "*" ? std::string(89, '_') : text) << std::endl;
}

void ShowHeader1(const std::string&) {}
void ShowHeader2(const std::string&) {}
void ShowHeader3(const std::string&) {}

}  // namespace quorvel
