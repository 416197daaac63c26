#pragma once

#include <array>

#include "common/system/Field.h"
#include "viewer/map2d/layers/BaseLayer.h"
#include "viewer/scene3d/layers/Layer3D.h"

namespace quorvel {

// A layer that holds a Cell for each cell of the grid.
template <class Cell>
class TCellLayer3D : public TLayer3D {
 public:
  using TLayer3D::TLayer3D;

  // One more than the map's grid counts in each direction, once a 3D map has sized it; empty before.
  Field3<Cell> Data;
  float maxvalue = 0, minvalue = 0;  // FindMinMax finds them

  virtual void ResetLayerSettings() = 0;
  virtual void ClearLayer(float value);  // also sizes Data to the map's grid counts
  virtual void FindMinMax() = 0;
  bool hasData() const;  // a value other than 0

  void ReleaseData() {  // a 2D map needs none
    Data = {};
    DiscardGeometry();
  }
  void SetLength(int xx, int yy, int zz, float newCells = 0);  // keeps the values that are there

  bool Holds(int i, int j, int k) const {
    return i >= 0 && i < Data.SizeI() && j >= 0 && j < Data.SizeJ() && k >= 0 && k < Data.SizeK();
  }
  // Zeros outside Data.
  Cell At(int i, int j, int k) const { return Holds(i, j, k) ? Data(i, j, k) : Cell{}; }
  Cell At(const p3D& p) const { return Layout3D->isIn3DDomain(p) ? At(p.x, p.y, p.z) : Cell{}; }

 protected:
  TViewport3D Cells() const;  // of the grid, as far as Data has them
  void SetRange(const ValueRange& range) {
    minvalue = range.Min();
    maxvalue = range.Max();
  }
};

// One value for each cell.
class TBaselayer3D : public TCellLayer3D<float> {
 public:
  using TCellLayer3D::TCellLayer3D;
  void FindMinMax() override;
};

// Three values for each cell.
class TBaselayer3DTriple : public TCellLayer3D<std::array<float, 3>> {
 public:
  using TCellLayer3D::TCellLayer3D;
  void FindMinMax() override { FindRange(0, 2, MissingValue); }
  void FindMinMaxInField(int field);  // of one component; any but 0 to 2 changes nothing

 protected:
  void FindRange(int firstField, int lastField, float skipped);
};

}  // namespace quorvel
