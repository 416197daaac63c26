#pragma once

#include <string>

#include "common/keyedfile/Arrays.h"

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

// Buildings from the ground up to their tops (m), with their numbers, and the soils of all columns.
void WriteColumns(TDataXStorage& file, const TArray2DInt& tops, const TArray2DInt& numbers,
                  const TArray2DString& soils);

}  // namespace quorvel
