#pragma once

#include <array>
#include <cstddef>

#include "common/system/Field.h"
#include "kernel/numerics/lines/LineSweep.h"

namespace quorvel {

// Transport in many steps of the same length while wind and exchange stay as they are: what these make of the equations
// is worked out once. A step solves for the change of the field; single precision is enough for that and halves the
// memory that it reads.
class RepeatedTransport {
 public:
  void Allocate();  // from the allocation sizes

  // For steps of dt seconds, after PrepareMixing.
  void Prepare(const Transport& transport, double dt);
  // As AdvanceTransport, in the order ZXY.
  LargestChange Advance(const Transport& transport, const AddTerms& addTerms, const ClipColumn& clip);

 private:
  // A sweep along x or y makes of the change of a cell ofChange times what it was, and adds shares of those of its
  // neighbours.
  struct Sweep {
    Field3<float> ofChange, ofBefore, ofBehind;
  };

  void SetEquations(const Transport& transport, int i, int j);
  void Eliminate(Sweep& sweep, int axis, int i, int j);
  void SweepAlongZ(const Transport& transport, int i, const AddTerms& addTerms);
  void Apply(const Sweep& sweep, int i, int j, std::ptrdiff_t toNextNode, int nodes, std::ptrdiff_t values);

  double dt_ = 0;
  std::array<Field3<float>, 3> inflowBefore_, inflowBehind_;  // by axis: what the neighbours bring into a cell, 1/s
  Field3<float> diagonal_;                                    // of the equations along z, without rates
  Sweep alongX_, alongY_;
  Field3<float> change_;
};

}  // namespace quorvel
