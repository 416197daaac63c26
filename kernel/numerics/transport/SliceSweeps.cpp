#include <algorithm>

#include "kernel/numerics/transport/Sweeps.h"

namespace quorvel {

namespace {

// The vertical lines of a slice. The ground is closed, so that the first node is that of level 1.
class VerticalLines {
 public:
  VerticalLines(const TransportStep& step, int i)
      : toAbove_(RowLength()), changes_(step.changes.Row(i, 0)), shares_(SharesOfThisThread()) {
    const float top = static_cast<float>(step.transport.top - step.reference);
    const float* oldTop = step.values.Row(i, NZ);
    for (int j = FirstInner; j < NY; j += Lanes) {
      Store(changes_ + j, Floats{}), Store(shares_ + j, Floats{});
      Store(changes_ + NZ * toAbove_ + j, top - Load(oldTop + j));
    }
  }

  // Level by level upwards.
  void Add(int k, int j, const NodeEquation& equation) const {
    const std::ptrdiff_t n = k * toAbove_ + j;
    const Eliminated node = Eliminate(equation, {Load(changes_ + n - toAbove_), Load(shares_ + n - toAbove_)});
    Store(changes_ + n, node.change), Store(shares_ + n, node.share);
  }

  void Solve() const {
    for (int k = NZ - 1; k >= 1; --k)
      for (std::ptrdiff_t n = k * toAbove_ + FirstInner; n < k * toAbove_ + NY; n += Lanes)
        Store(changes_ + n, Load(changes_ + n) + Load(shares_ + n) * Load(changes_ + n + toAbove_));
  }

 private:
  static float* SharesOfThisThread() {
    thread_local RowField shares;
    shares.Allocate(0);
    return shares.Row(0, 0);
  }

  std::ptrdiff_t toAbove_;
  float *changes_, *shares_;
};

// take(k, j, equation) gets the equations of a first sweep along z; their right-hand side is the tendency.
template <class Take>
void ForEachFirstEquation(const TransportStep& step, int i, const SliceTerms& terms, const Take& take) {
  const std::ptrdiff_t toAbove = RowLength(), toEast = SliceLength();
  const float perStep = step.perStep;
  for (int k = 1; k < NZ; ++k) {
    const RowAxis<X> alongX(i, k, step.transport.exchangeFactor);
    const RowAxis<Y> alongY(i, k, step.transport.exchangeFactor);
    const RowAxis<Z> alongZ(i, k, step.transport.exchangeFactor);
    const float *values = step.values.Row(i, k), *sources = terms.source + k * toAbove,
                *rates = terms.rate + k * toAbove;
    for (int j = FirstInner; j < NY; j += Lanes) {
      const AxisRates x = alongX(j), y = alongY(j), z = alongZ(j);
      const float* here = values + j;
      const Floats value = Load(here), rate = Load(rates + j);
      const Floats tendency =
          x.Change(Load(here - toEast), value, Load(here + toEast)) + y.Change(Load(here - 1), value, Load(here + 1)) +
          z.Change(Load(here - toAbove), value, Load(here + toAbove)) + (rate * value + Load(sources + j));
      const Floats diagonal = perStep - (x.divergence + y.divergence) + (z.before + z.behind) - rate;
      take(k, j, NodeEquation{z.before, diagonal, z.behind, tendency});
    }
  }
}

void SetEndsAlongY(const TransportStep& step, int i) {
  for (const int end : {1, NY}) {
    const LineEndRule rule(step, Y, end);
    for (int k = 1; k < NZ; ++k) {
      const float* values = step.values.Row(i, k);
      step.changes(i, end, k) = rule.NewValue(k, [=](int j) { return values[j]; }) - values[end];
    }
  }
}

}  // namespace

void StartSlice(const TransportStep& step, int i, const SliceTerms& terms) {
  [[maybe_unused]] const TinyFloatsAsZero tiny;
  if (step.transport.order == SweepOrder::ZXY) {
    const VerticalLines lines(step, i);
    ForEachFirstEquation(step, i, terms,
                         [=](int k, int j, const NodeEquation& equation) { lines.Add(k, j, equation); });
    lines.Solve();
  } else {
    float* changes = step.changes.Row(i, 0);
    const std::ptrdiff_t toAbove = RowLength();
    ForEachFirstEquation(step, i, terms, [=](int k, int j, const NodeEquation& equation) {
      Store(changes + k * toAbove + j, equation.rhs);
    });
  }
  SetEndsAlongY(step, i);
}

void SweepSliceAlongZ(const TransportStep& step, int i) {
  [[maybe_unused]] const TinyFloatsAsZero tiny;
  const VerticalLines lines(step, i);
  const float perStep = step.perStep;
  for (int k = 1; k < NZ; ++k) {
    const RowAxis<Z> alongZ(i, k, step.transport.exchangeFactor);
    const float *divergence = Faces.divergence.Row(i, k), *soFar = step.changes.Row(i, k);
    for (int j = FirstInner; j < NY; j += Lanes) {
      const Floats own = perStep - Load(divergence + j);
      lines.Add(k, j, EquationOf(alongZ(j), own, own * Load(soFar + j)));
    }
  }
  lines.Solve();
  for (int k = 1; k < NZ; ++k) step.changes(i, NY, k) = 0;  // the last vector may have solved the border along
}

}  // namespace quorvel
