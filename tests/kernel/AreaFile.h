#pragma once

#include <string>

namespace quorvel {

class TDataXStorage;

// What an area of equal cells of 2 m needs beside its columns.
struct AreaFrame {
  int columns, levels;  // columns of each side
  int border;           // nesting cells
  std::string wall;     // material of walls and roofs
  bool threeDimensional = false;
};

// Begins an area input file in the folder for temporary files and returns its path.
std::string BeginAreaFile(TDataXStorage& file, const std::string& name, const AreaFrame& frame);

}  // namespace quorvel
