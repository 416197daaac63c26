#include "kernel/radiation/RayGrid.h"

#include <algorithm>
#include <cmath>

#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/surfaces/plants/LeafTraits.h"

namespace quorvel {

tRayGrid RayGrid;

namespace {

// The most columns that a ray can pass in one step.
int LongestStep() {
  const double width = std::min(GridSpacingX, GridSpacingY);
  const double length = std::max({GridSpacingX, GridSpacingY, *std::max_element(DZ.begin(), DZ.begin() + NZ + 1)});
  const double columns = std::max(RayTraceStepHighRes, RayTraceStepLowRes) * length / width;
  return int(std::min<double>(std::ceil(columns), std::max(NX, NY)));
}

bool HasSingleWallAround(int i, int j, int k) {
  return SingleWallX(i, j, k) || SingleWallX(i + 1, j, k) || SingleWallY(i, j, k) || SingleWallY(i, j + 1, k) ||
         SingleWallZ(i, j, k) || SingleWallZ(i, j, k + 1);
}

}  // namespace

void tRayGrid::Resize() {
  border_ = LongestStep();
  lengthX_ = NX + 2 * border_, lengthY_ = NY + 2 * border_;
  cells_.assign(std::size_t(NZ + 1) * lengthX_ * lengthY_, OutsideGrid);
}

std::uint8_t tRayGrid::ContentsOf(int i, int j, int k) const {
  if (k == 0) return HoldsTerrain;
  std::uint8_t contents = 0;
  if (IsBuildingCell(i, j, k)) contents |= HoldsBuilding;
  if (IsTerrainCell(i, j, k)) contents |= HoldsTerrain;
  if (LADField(i, j, k) > 0) contents |= HoldsLeaves;
  if (HasSingleWalls && HasSingleWallAround(i, j, k)) contents |= TouchesSingleWall;
  return contents;
}

void tRayGrid::Update() {
  Resize();
  std::vector<int> highest(NX + 1);         // occupied level of each row
  std::vector<std::uint8_t> found(NX + 1);  // everything that stands in a row above the ground
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j) {
      std::uint8_t* ground = &cells_[Place(i + border_ - 1, j + border_ - 1, 0)];
      for (int k = 0; k <= NZ; ++k) {
        const std::uint8_t contents = ContentsOf(i, j, k);
        ground[Place(0, 0, k)] = contents;
        if (contents && k > 0) highest[i] = std::max(highest[i], k), found[i] |= contents;
      }
    }
  });
  std::uint8_t all = 0;
  for (const std::uint8_t row : found) all |= row;
  top_ = ZFace[*std::max_element(highest.begin(), highest.end())];
  hasHills_ = all & HoldsTerrain, hasLeaves_ = all & HoldsLeaves;

  leafAbsorption_.clear();
  for (const tPlantListItem& plant : PlantList) leafAbsorption_.push_back(float(1 - TraitsOf(plant).transmittance));
}

}  // namespace quorvel
