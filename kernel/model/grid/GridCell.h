#pragma once

namespace quorvel {

struct tGridCell {
  int i = 0, j = 0, k = 0;
  bool operator==(const tGridCell&) const = default;
};

struct tGridCell2D {
  int i = 0, j = 0;
  bool operator==(const tGridCell2D&) const = default;
};

inline tGridCell MakeGridCell(int i, int j, int k) { return {i, j, k}; }
inline tGridCell2D MakeGridCell2D(int i, int j) { return {i, j}; }

}  // namespace quorvel
