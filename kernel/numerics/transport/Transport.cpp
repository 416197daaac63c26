#include "kernel/numerics/transport/Transport.h"

#include <algorithm>
#include <bit>
#include <cstdint>

#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/numerics/transport/Sweeps.h"

namespace quorvel {

namespace {

RowField Changes;
RowField Deviations;  // of a field of the model from its reference

bool HasInnerColumns() { return NX > 2 && NY > 2; }

// Terms for one slice, all 0.
SliceTerms EmptyTerms() {
  thread_local RowField terms;
  terms.Allocate(1);
  for (const int n : {0, 1}) std::fill(terms.Row(n, 0), terms.Row(n, NZ), 0.0F);
  return {terms.Row(0, 0), terms.Row(1, 0)};
}

// The sources of the columns of a slice, as rows; no rates.
SliceTerms TermsOfColumns(const AddSources& addSources, int i) {
  thread_local Field3<double> sources;
  thread_local RowField terms;
  sources.Resize(1, NY + 1, NZ + 1), terms.Allocate(1);
  sources.Fill(0);
  for (int j = 2; j < NY; ++j) addSources(i, j, sources.Column(0, j));
  CopyToRows(sources, 0, terms.Row(0, 0));
  return {terms.Row(0, 0), terms.Row(1, 0)};
}

// Sizes of floats compare as their bits do, and what is not a number is largest then.
std::int32_t SizeBits(float value) { return std::bit_cast<std::int32_t>(value) & 0x7fffffff; }

// `largest` takes the changes of a row, which are 0 from j = NY on.
void SearchRow(const float* changes, int i, int k, bool withSolidCells, LargestChange& largest) {
  const std::int32_t toReach = std::max(SizeBits(static_cast<float>(largest.value)), 1);
  std::int32_t reached = 0;
  const int end = EndOfInner();
#pragma omp simd reduction(max : reached)
  for (int j = FirstInner; j < end; ++j) reached = std::max(reached, SizeBits(changes[j]));
  if (reached < toReach) return;  // as most rows; the cell is sought in the others only
  const auto counts = [=](int j) { return withSolidCells || AirCell(i, j, k); };
  const auto first = static_cast<int>(
      std::find_if(changes + FirstInner, changes + end, [=](float change) { return SizeBits(change) == reached; }) -
      changes);
  if (counts(first)) return largest.Take(changes[first], i, first, k);
  for (int j = FirstInner; j < NY; ++j)
    if (counts(j)) largest.Take(changes[j], i, j, k);
}

// Puts the finished changes of a slice into the field, and returns the largest.
LargestChange TakeSlice(Field3<double>& field, const Transport& transport, int i, const ClipColumn& clip) {
  LargestChange largest;
  for (int k = 1; k < NZ; ++k) SearchRow(Changes.Row(i, k), i, k, transport.watchSolidCells, largest);
  std::fill_n(Changes.Row(i, 0), NY, 0.0F);
  AddToInnerColumns(Changes.Row(i, 0), field, i);
  for (int j = 2; j < NY; ++j) {
    if (transport.bottom) field(i, j, 0) = *transport.bottom;
    field(i, j, NZ) = transport.top;
    if (clip) clip(i, j);
  }
  return largest;
}

}  // namespace

LateralEnds EndsByType(int boundaryType, const std::vector<double>& column) {
  LateralEnds ends;
  if (boundaryType == ForcedBorders) ends.inflow = column.data();
  return ends;
}

void AllocateTransport() {
  AllocateFaceRows();
  Changes.Allocate(), Deviations.Allocate();
}

LargestChange AdvanceTransport(Field3<double>& field, const Transport& transport, double dt,
                               const AddSources& addSources, const ClipColumn& clip) {
  if (!HasInnerColumns()) return {};
  RenewFaceRows(transport.singleWallsSeparate);
  const TransportStep step{transport, Deviations,          transport.top, static_cast<float>(1 / dt),
                           Changes,   {&Changes, &Changes}};
  ParallelFor(1, NX, [&](int i) { CopyToRows(field, i, Deviations.Row(i, 0), step.reference); });
  ParallelFor(2, NX - 1, [&](int i) { StartSlice(step, i, TermsOfColumns(addSources, i)); });
  ParallelFor(1, NZ - 1, [&](int k) {
    SweepLevel(step, k, [=](int i, const float* changes) {
      std::copy(changes + FirstInner, changes + EndOfInner(), Changes.Row(i, k) + FirstInner);
    });
  });
  return FindLargestChange(2, NX - 1, [&](int i) {
    if (transport.order == SweepOrder::XYZ) SweepSliceAlongZ(step, i);
    return TakeSlice(field, transport, i, clip);
  });
}

LargestChange AdvanceInRows(const RowQuantity& quantity, const Transport& transport, double dt) {
  RenewFaceRows(transport.singleWallsSeparate);
  const TransportStep step{
      transport, quantity.field, 0, static_cast<float>(1 / dt), Changes, {&quantity.field, &quantity.limit}};
  const auto setTop = [&](int i) { std::fill_n(&quantity.field(i, 1, NZ), NY, static_cast<float>(transport.top)); };
  ParallelFor(2, NX - 1, [&](int i) {
    const SliceTerms terms = EmptyTerms();
    quantity.addTerms(i, terms);
    StartSlice(step, i, terms);
    setTop(i);
  });
  setTop(1), setTop(NX);
  return FindLargestChange(1, NZ - 1, [&](int k) {
    LargestChange largest;
    if (HasInnerColumns())
      SweepLevel(step, k, [&](int i, float* changes) {
        quantity.takeRow(i, k, changes);
        SearchRow(changes, i, k, true, largest);
      });
    quantity.finishLevel(k);
    return largest;
  });
}

}  // namespace quorvel
