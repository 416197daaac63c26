#pragma once

#include "common/system/Field.h"
#include "kernel/surfaces/soil/SoilLayers.h"
#include "kernel/surfaces/soil/SoilTile.h"

namespace quorvel {

// Advances eight neighbouring rows of soil columns, first their water, then their heat. One object for each thread,
// used for one strip after the other.
class SoilStrip {
 public:
  static constexpr int Rows = SoilTile::Columns;

  void StartStep(double dt, double rain);  // s, kg/(m² s)

  // The water of a column needs nothing of its neighbours.
  void AdvanceWater(int firstRow);

  // The heat does: a column exchanges it with the new temperatures of the columns before it and with the old ones of
  // those behind, as if the columns were worked off one by one, row after row. So the rows are swept together, each one
  // column behind the row before it: the columns in hand lie on a diagonal of the grid, from 1 to NY + Rows - 1.
  void AdvanceHeat(int diagonal);

  double LargestHeatChange = 0, LargestWaterChange = 0;  // in this step, per s

 private:
  void AdvanceWater(int i, int firstColumn, int columns);
  void SetHeatEquations(int row, int j);

  double dt_ = 0, rain_ = 0;
  int firstRow_ = 0;
  KnownSoils soils_;
  Field3<double> heatCond_, perHeatCap_;  // of the rows. SoilHeatDiff follows from them with the new temperatures
  SoilTile tile_;
};

}  // namespace quorvel
