#pragma once

#include <string>

namespace quorvel {

// Prints the map, on paper or into a PDF file. Printer and options stay from one use to the next.
struct TPrintstart {
  static void Execute(const std::string& mapName);
};

}  // namespace quorvel
