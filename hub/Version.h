#pragma once

#include <string>

namespace quorvel {

struct Version {
  std::string text;
  int main, sub, subSub;
};

inline const Version HubVersion{"V4.4.6 Summer21", 4, 4, 6};

}  // namespace quorvel
