#include <algorithm>
#include <vector>

#include "kernel/numerics/transport/Sweeps.h"

namespace quorvel {

namespace {

// Lines along y run within the rows, so Lanes rows are turned to lie side by side. Every node waits for the one before
// it; with several such groups in a strip the processor has work meanwhile.
constexpr int GroupsInStrip = 4, RowsInStrip = GroupsInStrip * Lanes;

// Work space: a row for every i, and spare ones that fill the last group.
class Plane {
 public:
  void Allocate() {
    rowLength_ = RowLength();
    memory_.resize((NX + Lanes) * rowLength_ / Lanes);
  }
  float* Row(int i) { return reinterpret_cast<float*>(memory_.data()) + i * rowLength_ - FirstInRow; }

 private:
  std::vector<Floats> memory_;
  std::ptrdiff_t rowLength_ = 0;
};

// --- Along x ---------------------------------------------------------------------------------------------------------

// The lines of a level, which lie side by side in its rows. Their solution comes into `changes`.
class LinesAlongX {
 public:
  LinesAlongX(const TransportStep& step, int k, Plane& changes, Plane& shares)
      : step_(step), k_(k), changes_(changes), shares_(shares) {}

  void EliminateAll() {
    const LineEndRule west(step_, X, 1), east(step_, X, NX);
    SetLacks(west, 1), SetLacks(east, NX);
    for (int j = FirstInner; j < NY; j += Lanes) Store(shares_.Row(1) + j, west.AsFirst(Node(1, j).change).share);
    for (int i = 2; i < NX; ++i) EliminateRow(i);
    for (int j = FirstInner; j < NY; j += Lanes)
      Store(changes_.Row(NX) + j, east.AsLast(Node(NX, j).change, Node(NX - 1, j)));
  }

  // Goes on from the east to the row `first`.
  void SubstituteDownTo(int first) {
    for (; solved_ > first; --solved_) {
      float* changes = changes_.Row(solved_ - 1);
      const float *shares = shares_.Row(solved_ - 1), *behind = changes_.Row(solved_);
      for (int j = FirstInner; j < NY; j += Lanes)
        Store(changes + j, Load(changes + j) + Load(shares + j) * Load(behind + j));
    }
  }

 private:
  static constexpr int RowsAhead = 3;  // that are fetched before they are needed

  Eliminated Node(int i, int j) { return {Load(changes_.Row(i) + j), Load(shares_.Row(i) + j)}; }

  // What the row at an end lacks to its new values.
  void SetLacks(const LineEndRule& rule, int end) {
    for (int j = FirstInner; j < EndOfInner(); ++j)
      changes_.Row(end)[j] =
          rule.NewValue(k_, [&](int i) { return step_.values(i, j, k_); }) - step_.values(end, j, k_);
  }

  void EliminateRow(int i) {
    const RowAxis<X> rates(i, k_, step_.transport.exchangeFactor);
    const bool isFirstSweep = step_.transport.order == SweepOrder::XYZ;
    const float *divergence = Faces.divergence.Row(i, k_), *soFar = step_.changes.Row(i, k_), perStep = step_.perStep;
    float *changes = changes_.Row(i), *shares = shares_.Row(i);
    const int ahead = std::min(i + RowsAhead, NX);
    const float* coming[] = {Faces.wind[X].Row(ahead, k_), Faces.mixing[X].Row(ahead, k_),
                             Faces.divergence.Row(ahead, k_), step_.changes.Row(ahead, k_)};
    for (int j = FirstInner; j < NY; j += Lanes) {
      for (const float* row : coming) FetchComing(row + j);
      const Floats own = perStep - Load(divergence + j), rhs = isFirstSweep ? Load(soFar + j) : own * Load(soFar + j);
      const Eliminated node = Eliminate(EquationOf(rates(j), own, rhs), Node(i - 1, j));
      Store(changes + j, node.change), Store(shares + j, node.share);
    }
  }

  const TransportStep& step_;
  int k_, solved_ = NX;
  Plane &changes_, &shares_;
};

// --- Along y ---------------------------------------------------------------------------------------------------------

// The lines in some rows of a level. `changes` holds the change so far, and then their solution.
class StripAlongY {
 public:
  using Nodes = std::vector<std::array<Eliminated, GroupsInStrip>>;  // by j and group

  StripAlongY(const TransportStep& step, int k, int firstRow, int rows, Plane& changes, Nodes& nodes)
      : step_(step),
        k_(k),
        firstRow_(firstRow),
        rows_(rows),
        groups_(WholeVectors(rows) / Lanes),
        rates_(firstRow, k, step.transport.exchangeFactor),
        divergence_(Faces.divergence.Row(firstRow, k)),
        changes_(changes.Row(firstRow)),
        nodes_(nodes.data()) {}

  void Solve() const {
    const LineEndRule south(step_, Y, 1), north(step_, Y, NY);
    for (int group = 0; group < groups_; ++group) nodes_[1][group] = south.AsFirst(LacksAt(1, group));
    for (int j = FirstInner; j < NY; j += Lanes) EliminateNodes(j);
    Floats behind[GroupsInStrip];
    for (int group = 0; group < groups_; ++group)
      behind[group] = north.AsLast(LacksAt(NY, group), nodes_[NY - 1][group]);
    for (int j = EndOfInner() - Lanes; j >= FirstInner; j -= Lanes)
      for (int group = 0; group < groups_; ++group) behind[group] = SubstituteNodes(j, group, behind[group]);
  }

 private:
  // The equations of a group at Lanes nodes, by node.
  struct Equations {
    FloatSquare before, diagonal, behind, rhs;

    NodeEquation operator[](int n) const { return {before[n], diagonal[n], behind[n], rhs[n]}; }
  };

  // Counted from the first row; the last one fills its group.
  int RowOf(int group, int lane) const { return std::min(group * Lanes + lane, rows_ - 1); }

  Floats LacksAt(int end, int group) const {
    Floats lacks;
    for (int n = 0; n < Lanes; ++n) lacks[n] = step_.changes(firstRow_ + RowOf(group, n), end, k_);
    return lacks;
  }

  void SetEquations(int j, int group, Equations& equations) const {
    const float perStep = step_.perStep;
#pragma GCC unroll 8
    for (int n = 0; n < Lanes; ++n) {
      const std::ptrdiff_t row = RowOf(group, n), shift = row * sliceLength_;
      const Floats own = perStep - Load(divergence_ + shift + j);
      const NodeEquation equation = EquationOf(rates_(j, shift), own, own * Load(changes_ + row * rowLength_ + j));
      equations.before[n] = equation.before, equations.diagonal[n] = equation.diagonal;
      equations.behind[n] = equation.behind, equations.rhs[n] = equation.rhs;
    }
    Turn(equations.before), Turn(equations.diagonal), Turn(equations.behind), Turn(equations.rhs);
  }

  // The Lanes nodes from j on.
  void EliminateNodes(int j) const {
    Equations equations[GroupsInStrip];
    for (int group = 0; group < groups_; ++group) SetEquations(j, group, equations[group]);
    FetchShare(j);
    for (int n = 0; n < std::min(Lanes, NY - j); ++n)
      for (int group = 0; group < groups_; ++group)
        nodes_[j + n][group] = Eliminate(equations[group][n], nodes_[j + n - 1][group]);
  }

  // The same nodes backwards, from the change of the node behind them. Returns that of the first.
  Floats SubstituteNodes(int j, int group, Floats change) const {
    FloatSquare square{};
    for (int n = Lanes - 1; n >= 0; --n)
      if (j + n < NY) square[n] = change = nodes_[j + n][group].change + nodes_[j + n][group].share * change;
    Turn(square);
    for (int n = 0; n < Lanes; ++n) Store(changes_ + (group * Lanes + n) * rowLength_ + j, square[n]);
    return change;
  }

  // What is needed after this strip: for taking its rows, and for the next strip to the west. Every j has its share.
  void FetchShare(int j) const {
    constexpr int FloatsInLine = 16;
    const int nodes = EndOfInner() - FirstInner, done = j - FirstInner;
    for (int row = done * RowsInStrip / nodes; row < (done + Lanes) * RowsInStrip / nodes; ++row) {
      const int i = std::min(firstRow_ + row, NX), next = std::max(firstRow_ + row - RowsInStrip, 2);
      const float* coming[] = {step_.readByTake[0]->Row(i, k_), step_.readByTake[1]->Row(i, k_),
                               Faces.wind[Y].Row(next, k_), Faces.mixing[Y].Row(next, k_)};
      for (int place = 0; place < NY + FloatsInLine; place += FloatsInLine)
        for (const float* values : coming) FetchComing(values + place);
    }
  }

  const TransportStep& step_;
  int k_, firstRow_, rows_, groups_;
  std::ptrdiff_t rowLength_ = RowLength(), sliceLength_ = SliceLength();
  RowAxis<Y> rates_;  // these three of the first row
  const float* divergence_;
  float* changes_;
  Nodes::value_type* nodes_;
};

}  // namespace

void SweepLevel(const TransportStep& step, int k, const TakeChanges& take) {
  [[maybe_unused]] const TinyFloatsAsZero tiny;
  thread_local Plane changes, shares;
  thread_local StripAlongY::Nodes nodes;
  changes.Allocate(), shares.Allocate(), nodes.resize(NY);

  LinesAlongX alongX(step, k, changes, shares);
  alongX.EliminateAll();
  // Back from the east, strip by strip. The sweep along x stays one row ahead, as that along y overwrites its results.
  for (int first = 2 + (NX - 3) / RowsInStrip * RowsInStrip; first >= 2; first -= RowsInStrip) {
    const int rows = std::min(RowsInStrip, NX - first);
    alongX.SubstituteDownTo(std::max(first - 1, 2));
    StripAlongY(step, k, first, rows, changes, nodes).Solve();
    for (int i = first; i < first + rows; ++i) take(i, changes.Row(i));
  }
}

}  // namespace quorvel
