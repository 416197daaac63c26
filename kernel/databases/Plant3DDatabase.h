#pragma once

#include <array>
#include <vector>

#include "common/database/PlantRecords.h"
#include "common/system/DateTime.h"
#include "kernel/databases/Database.h"

namespace quorvel {

// The leaves of one plant on the cells of the model: an odd number of columns in x and in y with the stem in the
// middle, and the model's layers from the plant's foot upwards.
class TCustom3DPlantGeometry {
 public:
  int sourceIndex = -1;                    // position of the plant in its database
  std::array<int, 2> xyCells{};            // columns in x and in y
  int zCells = 0;                          // layers
  std::array<float, 2> cellsizexy{};       // of the columns in x and in y, m
  std::vector<float> myz_bottom, myz_top;  // of the layers, above the plant's foot, m
  TLADMatrixDyn LADMatrix;                 // m²/m³

  // 0 outside the matrix.
  float GetLAD(int i, int j, int k) const;
};

// Plants with a crown of their own.
class tPlant3DDB : public tDatabaseOf<tPlant3DDataRec> {
 public:
  explicit tPlant3DDB(tPostMessageProc postMessage = Silent);

  bool CheckValidity() override;
  // Share of its leaves that the plant at position idx carries on a date.
  float GetSeasonFactor(int idx, DateTime aDT, bool Southern) const;
  // Puts the leaves of the plant at position aIndex on columns of the sizes target_dxy in x and in y, and on layers of
  // the heights target_dz, the lowest one at the plant's foot.
  TCustom3DPlantGeometry ProjectToCustomGeometry(int aIndex, const std::array<float, 2>& target_dxy,
                                                 const std::vector<float>& target_dz) const;
  // Leaf area of the plant at position aIndex up to a height above its foot, m².
  double LeafAreaBelow(int aIndex, double height) const;
  // Writes the plants as a legend for maps of the codes 9000 + position.
  void WriteDB2SLDFile(const std::string& filename) const;

 private:
  void ReadRecord(const tItemReader& item, const tDBIndex& entry, tPlant3DDataRec& plant) const override;
  std::string ListText(int position) const override;
};

}  // namespace quorvel
