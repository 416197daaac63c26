#pragma once

#include <cstdint>
#include <vector>

#include "kernel/model/fields/PlantFields.h"

namespace quorvel {

// What a ray can meet in a cell, in one byte, so that the cells on its way stay in the cache. Most are 0. The fields of
// the model are only asked about the others.
enum tRayGridBits : std::uint8_t {
  HoldsBuilding = 1,
  HoldsTerrain = 2,  // every cell of level 0 counts as ground
  HoldsLeaves = 4,
  TouchesSingleWall = 8,  // on any of its six faces
  OutsideGrid = 16
};

class tRayGrid {
 public:
  // Takes buildings, terrain, single walls and leaves as they stand now. To be called before rays are traced and again
  // when the leaf area has changed.
  void Update();

  // The cell of level 0 in a column. The others lie at the distances that Place gives.
  const std::uint8_t* Ground(int i, int j) const { return cells_.data() + Place(i + border_ - 1, j + border_ - 1, 0); }
  int Place(int di, int dj, int k) const { return (k * lengthX_ + di) * lengthY_ + dj; }

  double Top() const { return top_; }          // nothing stands above this height, m
  bool HasHills() const { return hasHills_; }  // terrain above level 0
  bool HasLeaves() const { return hasLeaves_; }

  // Share of a beam that the leaves of a cell don't let through.
  double LeafAbsorption(int i, int j, int k) const {
    const int plant = PlantOwner(i, j, k);
    return plant < 0 ? 1 : leafAbsorption_[plant];
  }

 private:
  void Resize();
  std::uint8_t ContentsOf(int i, int j, int k) const;

  std::vector<std::uint8_t> cells_;  // by level, column and row, with a border all around
  int border_ = 1;                   // as wide as the longest step of a ray, so that none leaves the memory
  int lengthX_ = 0, lengthY_ = 0;
  double top_ = 0;
  bool hasHills_ = false, hasLeaves_ = false;
  std::vector<float> leafAbsorption_;  // by plant
};

extern tRayGrid RayGrid;

}  // namespace quorvel
