#pragma once

#include <vector>

#include "common/database/PlantRecords.h"
#include "kernel/model/fields/PlantFields.h"

namespace quorvel {

// What the plant databases tell about the leaves of a plant. The start values hold for leaves without one.
struct LeafTraits {
  int co2Type = 0;  // 1 = C4, all else C3
  tLeafGeometry geometry = LT_DECIDUOUS;
  double albedo = 0.7, transmittance = 0;  // shortwave
};

LeafTraits TraitsOf(const tPlantDataRec& simplePlant);
LeafTraits TraitsOf(const tPlantListItem& plant);

// Resistance of the air at a leaf of this shape in a wind of 1 m/s, s/m.
double ResistanceInUnitWind(tLeafGeometry geometry);

// The traits of all plants on the grid, looked up once for a pass over the cells.
class PlantLeaves {
 public:
  PlantLeaves();
  const LeafTraits& Of(int owner) const { return owner < 0 ? nobody_ : ofPlant_[owner]; }  // see PlantOwner

 private:
  LeafTraits nobody_;
  std::vector<LeafTraits> ofPlant_;
};

// Shortwave light around the leaves of a cell, W/m², with a share of the direct beam.
double LightAtLeaves(int i, int j, int k, double shareOfBeam = 1);

}  // namespace quorvel
