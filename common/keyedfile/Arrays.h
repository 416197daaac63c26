#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// A text for each cell of a three-dimensional grid. The cells of a model area share few different texts, so each text
// is stored once and a cell holds only its number.
class TextField3 {
 public:
  TextField3() = default;
  TextField3(int ni, int nj, int nk) : cells_(ni, nj, nk) {}

  int SizeI() const { return cells_.SizeI(); }
  int SizeJ() const { return cells_.SizeJ(); }
  int SizeK() const { return cells_.SizeK(); }

  const std::string& operator()(int i, int j, int k) const { return texts_[cells_(i, j, k)]; }
  void Set(int i, int j, int k, std::string_view text) { cells_(i, j, k) = NumberOf(text); }
  void Fill(std::string_view text) { cells_.Fill(NumberOf(text)); }

 private:
  std::int32_t NumberOf(std::string_view text);

  Field3<std::int32_t> cells_;
  std::vector<std::string> texts_{""};
  std::unordered_map<std::string, std::int32_t> numbers_{{"", 0}};
};

// What the matrices of a keyed data file are read into and written from, indexed from 0.
using TArray2DBool = Field2<std::uint8_t>;
using TArray2DInt = Field2<int>;
using TArray2DFloat = Field2<float>;
using TArray2DString = Field2<std::string>;
using TArray3DInt = Field3<int>;
using TArray3DFloat = Field3<float>;
using TArray3DString = TextField3;  // at most 50 characters a cell

// A small picture. Colours hold blue, green and red from the highest byte down: 0xFF0000 is blue.
struct TBitmap {
  int Width = 0, Height = 0;
  std::vector<std::uint32_t> Pixels;  // row by row from the top

  std::uint32_t& Pixel(int x, int y) { return Pixels[std::size_t(y) * Width + x]; }
  std::uint32_t Pixel(int x, int y) const { return Pixels[std::size_t(y) * Width + x]; }
};

}  // namespace quorvel
