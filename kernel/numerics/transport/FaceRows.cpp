#include "kernel/numerics/transport/FaceRows.h"

#include <utility>

#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"

namespace quorvel {

FaceRows Faces;

namespace {

constexpr const Field3<double>* Winds[] = {&UFace, &VFace, &WFace};
constexpr const Field3<std::uint8_t>* SingleWalls[] = {&SingleWallX, &SingleWallY, &SingleWallZ};

Revision::Seen WindSeen, ExchangeSeen;
bool MixingStopsAtWalls = false;

// The rows of Faces.alongY. The mixing through a face is before·Km[j-1] + behind·Km[j].
enum { PerSizeRow, WeightBeforeRow, WeightBehindRow };

float WeightBefore(int axis, int n) {
  return static_cast<float>(GridSizes[axis].perCentres[n] * GridSizes[axis].lower[n]);
}
float WeightBehind(int axis, int n) {
  return static_cast<float>(GridSizes[axis].perCentres[n] * GridSizes[axis].upper[n]);
}

void SetSizesAlongY() {
  for (int j = 2; j <= NY; ++j) {
    Faces.alongY(0, j, PerSizeRow) = static_cast<float>(RDY[j]);
    Faces.alongY(0, j, WeightBeforeRow) = WeightBefore(Y, j);
    Faces.alongY(0, j, WeightBehindRow) = WeightBehind(Y, j);
  }
}

void SetPassages(int i) {
  const int top = NZ;
  const std::ptrdiff_t rowLength = RowLength();
  std::vector<std::uint8_t> flags(top + 1);
  for (int j = 2; j <= NY; ++j) {
    std::fill(flags.begin(), flags.end(), 0);
    for (const int axis : {X, Y, Z}) {
      const std::uint8_t *air = AirCell.Column(i, j), *airBefore = At(AirCell, i, j, -Along[axis]);
      const std::uint8_t* wall = SingleWalls[axis]->Column(i, j);
      const int open = FaceRows::BetweenAir(axis) | FaceRows::Open(axis);
      const int atWall = HasSingleWalls ? FaceRows::BetweenAir(axis) : open;
      std::uint8_t* flag = flags.data();
#pragma omp simd
      for (int k = axis == Z ? 2 : 1; k <= top; ++k) flag[k] |= (air[k] & airBefore[k]) * (wall[k] ? atWall : open);
    }
    std::uint8_t* passages = Faces.passages.Row(i, 0) + j;
    for (int k = 1; k <= top; ++k) passages[k * rowLength] = flags[k];
  }
}

void SetWinds(int i) {
  const std::uint8_t* passages = Faces.passages.Row(i, 0);
  const std::ptrdiff_t end = NZ * RowLength() + EndOfRow();
  for (const int axis : {X, Y, Z}) {
    float* wind = Faces.wind[axis].Row(i, 0);
    CopyToRows(*Winds[axis], i, wind);
#pragma omp simd
    for (std::ptrdiff_t n = FirstInner; n < end; ++n) wind[n] = passages[n] & FaceRows::BetweenAir(axis) ? wind[n] : 0;
  }
}

void SetDivergence(int i) {
  for (int k = 1; k < NZ; ++k) {
    const RowAxis<X> x(i, k, 0);
    const RowAxis<Y> y(i, k, 0);
    const RowAxis<Z> z(i, k, 0);
    float* divergence = Faces.divergence.Row(i, k);
    for (int j = FirstInner; j < NY; j += Lanes)
      Store(divergence + j, x(j).divergence + y(j).divergence + z(j).divergence);
  }
}

void SetMixing(int i, int k) {
  const float *Km = Faces.Km.Row(i, k), *west = Faces.Km.Row(i - 1, k), *below = Faces.Km.Row(i, k - 1);
  const float xBefore = WeightBefore(X, i), xBehind = WeightBehind(X, i);
  const float *yBefore = Faces.alongY.Row(0, WeightBeforeRow), *yBehind = Faces.alongY.Row(0, WeightBehindRow);
  const float zBefore = WeightBefore(Z, k), zBehind = WeightBehind(Z, k);
  const std::uint8_t* passages = Faces.passages.Row(i, k);
  const auto mixes = [stops = MixingStopsAtWalls](int axis) {
    return stops ? FaceRows::Open(axis) : FaceRows::BetweenAir(axis);
  };
  float *x = Faces.mixing[X].Row(i, k), *y = Faces.mixing[Y].Row(i, k), *z = Faces.mixing[Z].Row(i, k);
  for (int j = FirstInner; j <= NY; j += Lanes) {
    const Flags flags = Load(passages + j);
    const Floats here = Load(Km + j), none{};
    Store(x + j, (flags & mixes(X)) != 0 ? xBefore * Load(west + j) + xBehind * here : none);
    Store(y + j, (flags & mixes(Y)) != 0 ? Load(yBefore + j) * Load(Km + j - 1) + Load(yBehind + j) * here : none);
    Store(z + j, (flags & mixes(Z)) != 0 ? zBefore * Load(below + j) + zBehind * here : none);
  }
}

void RenewWinds() {
  SetGridSizes();
  SetSizesAlongY();
  ParallelFor(2, NX, [](int i) { SetPassages(i), SetWinds(i); });
  ParallelFor(2, NX - 1, SetDivergence);
}

void RenewMixing() {
  ParallelFor(1, NX, [](int i) { CopyToRows(KmVert, i, Faces.Km.Row(i, 0)); });
  ParallelFor(2, NX, [](int i) {
    for (int k = 1; k <= NZ; ++k) SetMixing(i, k);
  });
}

}  // namespace

void AllocateFaceRows() {
  for (const int axis : {X, Y, Z}) Faces.wind[axis].Allocate(), Faces.mixing[axis].Allocate();
  Faces.divergence.Allocate(), Faces.Km.Allocate(), Faces.passages.Allocate();
  Faces.alongY.Allocate(0);
  WindSeen = ExchangeSeen = {};
}

void RenewFaceRows(bool singleWallsSeparate) {
  const bool stops = singleWallsSeparate && HasSingleWalls;
  const bool newWind = WindSeen.CatchUp(WindRevision), newExchange = ExchangeSeen.CatchUp(ExchangeRevision);
  const bool otherWalls = std::exchange(MixingStopsAtWalls, stops) != stops;
  if (newWind) RenewWinds();
  if (newExchange || otherWalls) RenewMixing();
}

}  // namespace quorvel
