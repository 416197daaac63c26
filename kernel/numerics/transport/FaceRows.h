#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "kernel/model/grid/GridAxes.h"
#include "kernel/numerics/transport/RowField.h"

namespace quorvel {

// What carries all quantities of the air, in rows. Nothing passes a face of a solid cell, the ground included.
struct FaceRows {
  RowField wind[3];                   // through the lower x, y and z face of each cell, m/s
  RowField mixing[3];                 // there: Km over the distance of the two centres, m/s
  RowField divergence;                // of the wind, 1/s
  RowField Km;                        // at the centres, m²/s
  RowFieldOf<std::uint8_t> passages;  // the flags below

  static constexpr int BetweenAir(int axis) { return 1 << axis; }  // air on both sides of the face
  static constexpr int Open(int axis) { return 8 << axis; }        // and no single wall on it

  // Reciprocal cell sizes along y, as a row.
  const float* PerSizeY() const { return alongY.Row(0, 0); }
  RowField alongY;
};
extern FaceRows Faces;

void AllocateFaceRows();  // from the size of the grid

// Renews the winds after a change of WindRevision, and the mixing after one of ExchangeRevision.
void RenewFaceRows(bool singleWallsSeparate = true);

// What the faces before and behind some cells of a row do along one axis: advection with the upwind value, and mixing.
struct AxisRates {
  Floats before, behind;  // what the two neighbours bring into a cell, 1/s
  Floats divergence;      // 1/s

  Floats Change(Floats valueBefore, Floats value, Floats valueBehind) const {
    return before * (valueBefore - value) + behind * (valueBehind - value);
  }
  Floats Outflow() const { return before + behind + divergence; }  // what leaves the cell, 1/s
};

// The rates of the row (i, k) along an axis, formed as they are needed: that is faster than to fetch them.
template <GridAxis Axis>
class RowAxis {
 public:
  RowAxis(int i, int k, double exchangeFactor)
      : wind_(Faces.wind[Axis].Row(i, k)),
        mixing_(Faces.mixing[Axis].Row(i, k)),
        perSizeY_(Faces.PerSizeY()),
        toNext_(Axis == X ? SliceLength() : RowLength()),
        perSize_(static_cast<float>(Axis == X ? RDX[i] : RDZ[k])),
        factor_(static_cast<float>(exchangeFactor)) {}

  // Along y those of a row that lies `shift` places further on can be had too.
  AxisRates operator()(int j, std::ptrdiff_t shift = 0) const {
    const Floats perSize = Axis == Y ? Load(perSizeY_ + j) : AllLanes(perSize_);
    const std::ptrdiff_t before = shift + j, behind = before + (Axis == Y ? 1 : toNext_);
    const Floats wind = Load(wind_ + before), windBehind = Load(wind_ + behind);
    return {perSize * (PositivePart(wind) + factor_ * Load(mixing_ + before)),
            perSize * (PositivePart(-windBehind) + factor_ * Load(mixing_ + behind)), perSize * (windBehind - wind)};
  }

 private:
  const float *wind_, *mixing_, *perSizeY_;
  std::ptrdiff_t toNext_;
  float perSize_, factor_;
};

}  // namespace quorvel
