#include "viewer/scene3d/layers/BaseLayer3D.h"

namespace quorvel {
namespace {

template <class Cell>
Cell CellOf(float value) {
  if constexpr (std::is_same_v<Cell, float>)
    return value;
  else
    return {value, value, value};
}

}  // namespace

template <class Cell>
void TCellLayer3D<Cell>::ClearLayer(float value) {
  Data = Field3<Cell>(MapGridsX + 1, MapGridsY + 1, MapGridsZ + 1);
  if (value != 0) Data.Fill(CellOf<Cell>(value));
  maxvalue = minvalue = 0;
  DiscardGeometry();
}

template <class Cell>
void TCellLayer3D<Cell>::SetLength(int xx, int yy, int zz, float newCells) {
  const TViewport3D before{0, Data.SizeI() - 1, 0, Data.SizeJ() - 1, 0, Data.SizeK() - 1};
  const TViewport3D after{0, xx, 0, yy, 0, zz};
  if (before == after) return;
  Data.Resize(xx + 1, yy + 1, zz + 1);
  DiscardGeometry();
  if (newCells == 0) return;
  ForEachCell(after, [&](int i, int j, int k) {
    if (!before.Contains(i, j, k)) Data(i, j, k) = CellOf<Cell>(newCells);
  });
}

template <class Cell>
TViewport3D TCellLayer3D<Cell>::Cells() const {
  return {0, std::min(x_grids(), Data.SizeI()) - 1, 0, std::min(y_grids(), Data.SizeJ()) - 1,
          0, std::min(z_grids(), Data.SizeK()) - 1};
}

template <class Cell>
bool TCellLayer3D<Cell>::hasData() const {
  bool found = false;
  ForEachCell(Cells(), [&](int i, int j, int k) { found |= Data(i, j, k) != Cell{}; });
  return found;
}

template class TCellLayer3D<float>;
template class TCellLayer3D<std::array<float, 3>>;

void TBaselayer3D::FindMinMax() {
  ValueRange range;
  ForEachCell(Cells(), [&](int i, int j, int k) { range.Count(Data(i, j, k)); });
  SetRange(range);
}

void TBaselayer3DTriple::FindMinMaxInField(int field) {
  if (field >= 0 && field <= 2) FindRange(field, field, MissingValue);
}

void TBaselayer3DTriple::FindRange(int firstField, int lastField, float skipped) {
  ValueRange range;
  ForEachCell(Cells(), [&](int i, int j, int k) {
    for (int field = firstField; field <= lastField; ++field)
      if (const float value = Data(i, j, k)[field]; value != skipped) range.Count(value);
  });
  const bool empty = range.Min() > range.Max();
  minvalue = empty ? 999999 : range.Min();
  maxvalue = empty ? -9999999 : range.Max();
}

}  // namespace quorvel
