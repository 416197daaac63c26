#pragma once

#include <string>

namespace quorvel {

struct TdlgQueryValue {
  // Asks for a number. However the dialog is closed, its text counts; one that is no number gives the proposal.
  static float Execute(const std::string& title, const std::string& description, float proposal);
};

}  // namespace quorvel
