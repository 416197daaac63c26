#include <algorithm>
#include <vector>

#include "kernel/numerics/transport/Sweeps.h"

namespace quorvel {

namespace {

// The lines along y run within the rows, so Lanes rows are turned to lie side by side. Every node waits for the one
// before it; with several such groups in a strip the processor has work meanwhile.
constexpr int GroupsInStrip = 4, RowsInStrip = GroupsInStrip * Lanes;

constexpr int RowsAhead = 3;  // that are fetched before they are needed

// The work space of a thread for one level.
class LevelLines {
 public:
  static LevelLines& OfThisThread() {
    thread_local LevelLines lines;
    lines.rowLength_ = RowLength();
    for (auto* plane : {&lines.changes_, &lines.shares_}) plane->resize((NX + RowsInStrip + 1) * RowLength() / Lanes);
    lines.nodes_.resize((EndOfRow() + 1) * GroupsInStrip);
    return lines;
  }

  void EliminateAlongX(const TransportStep& step, int k);
  void SubstituteAlongX(int i);
  void SweepAlongY(const TransportStep& step, int k, int firstRow, int rows);

  float* Changes(int i) { return RowOf(changes_, i); }

 private:
  float* Shares(int i) { return RowOf(shares_, i); }
  float* RowOf(std::vector<Floats>& plane, int i) const {
    return reinterpret_cast<float*>(plane.data()) + i * rowLength_ - FirstInRow;
  }
  Eliminated& Node(int j, int group) { return nodes_[j * GroupsInStrip + group]; }

  void SetLacks(const TransportStep& step, const LineEndRule& rule, int end, int k);
  void EliminateAlongX(const TransportStep& step, int i, int k);
  void EliminateAlongY(const TransportStep& step, int k, int firstRow, int rows);
  void SubstituteAlongY(int firstRow, int groups);

  std::ptrdiff_t rowLength_ = 0;
  std::vector<Floats> changes_, shares_;  // rows by i
  std::vector<Eliminated> nodes_;         // of a strip, turned
};

// --- Along x ---------------------------------------------------------------------------------------------------------

// What the row at an end lacks to its new values.
void LevelLines::SetLacks(const TransportStep& step, const LineEndRule& rule, int end, int k) {
  for (int j = FirstInner; j < EndOfInner(); ++j)
    Changes(end)[j] = rule.NewValue(k, [&](int i) { return step.values(i, j, k); }) - step.values(end, j, k);
}

void LevelLines::EliminateAlongX(const TransportStep& step, int i, int k) {
  const RowAxis<X> alongX(i, k, step.transport.exchangeFactor);
  const bool isFirstSweep = step.transport.order == SweepOrder::XYZ;
  const float *divergence = Faces.divergence.Row(i, k), *soFar = step.changes.Row(i, k), perStep = step.perStep;
  const float *changesBefore = Changes(i - 1), *sharesBefore = Shares(i - 1);
  float *changes = Changes(i), *shares = Shares(i);
  const int ahead = std::min(i + RowsAhead, NX);
  const float* coming[] = {Faces.wind[X].Row(ahead, k), Faces.mixing[X].Row(ahead, k), Faces.divergence.Row(ahead, k),
                           step.changes.Row(ahead, k)};
  for (int j = FirstInner; j < NY; j += Lanes) {
    for (const float* row : coming) FetchComing(row + j);
    const Floats own = perStep - Load(divergence + j), rhs = isFirstSweep ? Load(soFar + j) : own * Load(soFar + j);
    const Eliminated node =
        Eliminate(EquationOf(alongX(j), own, rhs), {Load(changesBefore + j), Load(sharesBefore + j)});
    Store(changes + j, node.change), Store(shares + j, node.share);
  }
}

void LevelLines::EliminateAlongX(const TransportStep& step, int k) {
  const LineEndRule west(step, X, 1), east(step, X, NX);
  SetLacks(step, west, 1, k), SetLacks(step, east, NX, k);
  for (int j = FirstInner; j < NY; j += Lanes) Store(Shares(1) + j, west.AsFirst(Load(Changes(1) + j)).share);

  for (int i = 2; i < NX; ++i) EliminateAlongX(step, i, k);

  for (int j = FirstInner; j < NY; j += Lanes)
    Store(Changes(NX) + j, east.AsLast(Load(Changes(NX) + j), {Load(Changes(NX - 1) + j), Load(Shares(NX - 1) + j)}));
}

void LevelLines::SubstituteAlongX(int i) {
  float* changes = Changes(i);
  const float *shares = Shares(i), *behind = Changes(i + 1);
  for (int j = FirstInner; j < NY; j += Lanes)
    Store(changes + j, Load(changes + j) + Load(shares + j) * Load(behind + j));
}

// --- Along y ---------------------------------------------------------------------------------------------------------

// The equations of Lanes rows at Lanes nodes, by node.
struct EquationSquare {
  FloatSquare before, diagonal, behind, rhs;

  NodeEquation operator[](int n) const { return {before[n], diagonal[n], behind[n], rhs[n]}; }
};

// What the equations of a strip are made of, from its first row on.
class StripEquations {
 public:
  StripEquations(const TransportStep& step, int k, int firstRow, int rows, const float* soFar)
      : rates_(firstRow, k, step.transport.exchangeFactor),
        divergence_(Faces.divergence.Row(firstRow, k)),
        soFar_(soFar),
        perStep_(step.perStep),
        lastRow_(rows - 1) {}

  // Of a group of rows, at the nodes from j on. The last row of the strip fills its group.
  void Set(int group, int j, EquationSquare& square) const {
#pragma GCC unroll 8
    for (int n = 0; n < Lanes; ++n) {
      const int row = std::min(group * Lanes + n, lastRow_);
      const Floats own = perStep_ - Load(divergence_ + row * sliceLength_ + j);
      const NodeEquation equation =
          EquationOf(rates_(j, row * sliceLength_), own, own * Load(soFar_ + row * rowLength_ + j));
      square.before[n] = equation.before, square.diagonal[n] = equation.diagonal;
      square.behind[n] = equation.behind, square.rhs[n] = equation.rhs;
    }
    Turn(square.before), Turn(square.diagonal), Turn(square.behind), Turn(square.rhs);
  }

 private:
  RowAxis<Y> rates_;
  const float *divergence_, *soFar_;
  float perStep_;
  int lastRow_;
  std::ptrdiff_t rowLength_ = RowLength(), sliceLength_ = SliceLength();
};

// Fetches one of the rows that are taken after the strip, and one of those of the next strip.
[[gnu::always_inline]] inline void FetchRowsOfStrip(const TransportStep& step, int i, int k) {
  constexpr int FloatsInLine = 16;
  const int next = std::max(i - RowsInStrip, 2);
  const float* coming[] = {Faces.wind[Y].Row(next, k), Faces.mixing[Y].Row(next, k), step.readByTake[0]->Row(i, k),
                           step.readByTake[1]->Row(i, k)};
  for (int j = 0; j < NY + FloatsInLine; j += FloatsInLine)
    for (const float* row : coming) FetchComing(row + j);
}

void LevelLines::EliminateAlongY(const TransportStep& step, int k, int firstRow, int rows) {
  const int groups = WholeVectors(rows) / Lanes;
  const StripEquations equations(step, k, firstRow, rows, Changes(firstRow));
  Floats southLacks[GroupsInStrip]{}, northLacks[GroupsInStrip]{};
  for (int n = 0; n < rows; ++n) {
    southLacks[n / Lanes][n % Lanes] = step.changes(firstRow + n, 1, k);
    northLacks[n / Lanes][n % Lanes] = step.changes(firstRow + n, NY, k);
  }
  int fetched = 0;

  const LineEndRule south(step, Y, 1), north(step, Y, NY);
  for (int group = 0; group < groups; ++group) Node(1, group) = south.AsFirst(southLacks[group]);
  for (int j = FirstInner; j < NY; j += Lanes) {
    EquationSquare squares[GroupsInStrip];
    for (int group = 0; group < groups; ++group) equations.Set(group, j, squares[group]);
    for (; fetched < RowsInStrip && fetched * NY < (j + Lanes) * RowsInStrip; ++fetched)
      FetchRowsOfStrip(step, std::min(firstRow + fetched, NX), k);
    for (int n = 0; n < std::min(Lanes, NY - j); ++n)
      for (int group = 0; group < groups; ++group)
        Node(j + n, group) = Eliminate(squares[group][n], Node(j + n - 1, group));
  }
  for (int group = 0; group < groups; ++group)
    Node(NY, group).change = north.AsLast(northLacks[group], Node(NY - 1, group));
}

void LevelLines::SubstituteAlongY(int firstRow, int groups) {
  Floats behind[GroupsInStrip];
  for (int group = 0; group < groups; ++group) behind[group] = Node(NY, group).change;
  for (int j = EndOfInner() - Lanes; j >= FirstInner; j -= Lanes)
    for (int group = 0; group < groups; ++group) {
      FloatSquare square{};
      Floats change = behind[group];
      for (int n = Lanes - 1; n >= 0; --n)
        if (j + n < NY) square[n] = change = Node(j + n, group).change + Node(j + n, group).share * change;
      behind[group] = change;
      Turn(square);
      for (int n = 0; n < Lanes; ++n) Store(Changes(firstRow + group * Lanes + n) + j, square[n]);
    }
}

void LevelLines::SweepAlongY(const TransportStep& step, int k, int firstRow, int rows) {
  EliminateAlongY(step, k, firstRow, rows);
  SubstituteAlongY(firstRow, WholeVectors(rows) / Lanes);
}

}  // namespace

void SweepLevel(const TransportStep& step, int k, const TakeChanges& take) {
  [[maybe_unused]] const TinyFloatsAsZero tiny;
  LevelLines& lines = LevelLines::OfThisThread();
  lines.EliminateAlongX(step, k);
  lines.SubstituteAlongX(NX - 1);
  // Back from the east, strip by strip. The sweep along x stays one row ahead, as that along y overwrites its results.
  for (int first = 2 + (NX - 3) / RowsInStrip * RowsInStrip; first >= 2; first -= RowsInStrip) {
    const int rows = std::min(RowsInStrip, NX - first);
    for (int i = first + rows - 2; i >= std::max(first - 1, 2); --i) lines.SubstituteAlongX(i);
    lines.SweepAlongY(step, k, first, rows);
    for (int i = first; i < first + rows; ++i) take(i, lines.Changes(i));
  }
}

}  // namespace quorvel
