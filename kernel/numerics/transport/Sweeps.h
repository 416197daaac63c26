#pragma once

#include <array>
#include <functional>

#include "kernel/numerics/transport/FaceRows.h"
#include "kernel/numerics/transport/Transport.h"

namespace quorvel {

// The sweeps of a transport step. With L the rates of one axis, D the divergence, R the rate of the quantity and F its
// whole tendency at the old values, the change c of the field follows from
//
//   first sweep:   (1/dt - D - L - R) c = F
//   later sweeps:  (1/dt - D - L) c = (1/dt - D) c of the sweep before
//
// Vertical lines lie within a slice, horizontal ones within a level: a step passes once over each, on all threads.
struct TransportStep {
  const Transport& transport;
  const RowField& values;  // the old field less the reference
  double reference;
  float perStep;                              // 1/dt
  RowField& changes;                          // from one pass to the next
  std::array<const RowField*, 2> readByTake;  // what is read when the rows of a level are taken
};

// --- Slices ----------------------------------------------------------------------------------------------------------

// The tendency of the slice i; in the order ZXY the first sweep too. Leaves the result in `changes`, and at j = 1 and
// NY the changes of the ends.
void StartSlice(const TransportStep& step, int i, const SliceTerms& terms);
// The last sweep of the order XYZ.
void SweepSliceAlongZ(const TransportStep& step, int i);

// --- Levels ----------------------------------------------------------------------------------------------------------

// Sweeps the level k along x and y. take(i, changes) gets every finished row, with 0 from j = NY on.
using TakeChanges = std::function<void(int i, float* changes)>;
void SweepLevel(const TransportStep& step, int k, const TakeChanges& take);

// --- Lines -----------------------------------------------------------------------------------------------------------

// before·c[n-1] - diagonal·c[n] + behind·c[n+1] + rhs = 0, for some lines side by side.
struct NodeEquation {
  Floats before, diagonal, behind, rhs;
};

// `own` is 1/dt - D.
inline NodeEquation EquationOf(const AxisRates& rates, Floats own, Floats rhs) {
  return {rates.before, own + rates.Outflow(), rates.behind, rhs};
}

// A node that no longer depends on those before it: c[n] = change + share·c[n+1].
struct Eliminated {
  Floats change, share;
};

inline Eliminated Eliminate(const NodeEquation& equation, const Eliminated& before) {
  const Floats reciprocal = 1 / (equation.diagonal - equation.before * before.share);
  return {(equation.rhs + equation.before * before.change) * reciprocal, equation.behind * reciprocal};
}

// An end of the horizontal lines. It changes by what it lacks to its new value; if that is the value of its neighbour,
// by the neighbour's change as well.
class LineEndRule {
 public:
  // The end `here` of the lines along an axis, which run from 1 to `last`.
  LineEndRule(const TransportStep& step, GridAxis axis, int here) : reference_(step.reference) {
    const LateralEnds& ends = step.transport.ends;
    const int last = axis == X ? NX : NY;
    const bool isInflow = here == (axis == X ? ends.inflowI : ends.inflowJ);
    takesFrom_ = here;
    if (isInflow && ends.inflow)
      inflow_ = ends.inflow;
    else if (ends.zeroGradient)
      takesFrom_ = here == 1 ? 2 : last - 1, share_ = 1;
  }

  // The new value at the level k; valueAt(n) gives the old one of a node.
  template <class ValueAt>
  float NewValue(int k, const ValueAt& valueAt) const {
    return inflow_ ? static_cast<float>(inflow_[k] - reference_) : valueAt(takesFrom_);
  }

  Eliminated AsFirst(Floats lack) const { return {lack, AllLanes(share_)}; }
  // The change of the last node.
  Floats AsLast(Floats lack, const Eliminated& before) const {
    return share_ == 0 ? lack : (lack + before.change) / (1 - before.share);
  }

 private:
  double reference_;
  const double* inflow_ = nullptr;
  int takesFrom_;
  float share_ = 0;
};

}  // namespace quorvel
