#pragma once

#include <cstddef>
#include <vector>

#include "kernel/model/grid/Grid.h"
#include "kernel/radiation/ViewFactors.h"

namespace quorvel {

// One direction of a view scape. Sum is that of the four shares; -999 marks a place without a direction.
struct tViewScapeRecord : tUpperViewshed {
  double Sum = 0;
};

// What a column of cells sees in every direction: rings of one degree from the nadir (0) to the zenith (181), 1 to 90
// looking down and 91 to 180 up. A ring with fewer than 360 directions sits in the middle of its 360 slots.
class tZadiRuzevColumnHires {
 public:
  static constexpr int Rings = 182, Slots = 360;

  explicit tZadiRuzevColumnHires(int levels);  // without directions

  const tViewScapeRecord& operator()(int ring, int slot, int k) const { return records_[Place(ring, slot, k)]; }
  tViewScapeRecord& operator()(int ring, int slot, int k) { return records_[Place(ring, slot, k)]; }

 private:
  static std::size_t Place(int ring, int slot, int k) {
    return (static_cast<std::size_t>(k) * Rings + ring) * Slots + slot;
  }

  std::vector<tViewScapeRecord> records_;
};

// What the column of a receptor sees at the levels 1 to NZ. RayGrid must be up to date.
tZadiRuzevColumnHires CalcViewScape(const tReceptor& receptor);

}  // namespace quorvel
