#pragma once

#include <array>
#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// What a cell or a face sees: shares of the view, which add up to 1 where no leaves and single walls stand in the way.
struct tViewshed {
  double Sky = 0, Soil = 0, Vegetation = 0, Building = 0;
};

// The same for the upper half of the sphere.
struct tUpperViewshed : tViewshed {
  double Sky_onlyBldg = 0;  // the sky if there were no leaves
};

// The view factors of the faces that carry a wall. Most cells have none, so only the others have records.
class tFaceViewsheds {
 public:
  // What the x (0), y (1) or z face (2) of a cell sees, or the lower side of a single wall on its upper x (3), y (4) or
  // z face (5); nothing for a face without records.
  const tViewshed& operator()(int i, int j, int k, int face) const { return records_[index_(i, j, k)][face]; }

  void Resize(int ni, int nj, int nk) { index_.Resize(ni, nj, nk); }
  void Clear();
  void AddCell(int i, int j, int k);  // gives the faces of a cell records
  tViewshed& Record(int i, int j, int k, int face) { return records_[index_(i, j, k)][face]; }

 private:
  Field3<int> index_;  // 0 = the empty record
  std::vector<std::array<tViewshed, 6>> records_ = {{}};
};

// Written by CalcViewFactors.
extern Field3<tUpperViewshed> ViewShedGrid;  // upper half of the sphere
extern Field3<tViewshed> ViewShedGridDown;   // lower half
extern tFaceViewsheds FaceViewShedGrid;

void AllocViewFactorFields();
void ResetViewFactorFields();

// The view factors of all cells and the share of the sky's diffuse light that reaches them, for the leaf area of the
// moment.
void CalcViewFactors();

}  // namespace quorvel
