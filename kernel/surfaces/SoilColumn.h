#pragma once

#include "kernel/surfaces/SoilLayers.h"
#include "kernel/surfaces/SoilTile.h"

namespace quorvel {

// One soil column within a step: from its state come the properties of its layers, then the equations of its heat and
// of its water; their solutions are the new state.
class SoilColumn {
 public:
  void Forget() { soils_.Forget(); }

  void SetEquations(int i, int j, double dt, double rain, SoilTile& heat, SoilTile& water, int place);

  // Raises the largest changes to those of this column where they exceed them.
  void TakeOver(const SoilTile& heat, const SoilTile& water, int place, double& largestHeat, double& largestWater);

 private:
  void Irrigate();
  void CalcProperties();

  // The sources of heat and water.
  void AddHeatOfNeighbours();
  void AddHeatFrom(int i, int j, double size, double sizeThere);
  void AddDrainage(double dt);
  void AddInfiltration(double rain);

  int i_ = 0, j_ = 0;
  double *temp_ = nullptr, *water_ = nullptr, *heatDiff_ = nullptr, *hydCond_ = nullptr;  // columns of the fields
  ColumnSoils soils_;
  SoilNodes hydDiff_, source_;
};

}  // namespace quorvel
