#include "kernel/radiation/ViewFactors.h"

#include "kernel/runcontrol/state/Grid.h"

namespace quorvel {

Field3<tUpperViewshed> ViewShedGrid;
Field3<tViewshed> ViewShedGridDown;
tFaceViewsheds FaceViewShedGrid;

void tFaceViewsheds::Clear() {
  index_.Fill(0);
  records_.resize(1);
}

void tFaceViewsheds::AddCell(int i, int j, int k) {
  index_(i, j, k) = static_cast<int>(records_.size());
  records_.emplace_back();
}

void AllocViewFactorFields() {
  const int ni = NXAlloc + 1, nj = NYAlloc + 1, nk = NZAlloc + 1;
  ViewShedGrid.Resize(ni, nj, nk);
  ViewShedGridDown.Resize(ni, nj, nk);
  FaceViewShedGrid.Resize(ni, nj, nk);
}

void ResetViewFactorFields() {
  ViewShedGrid.Fill({});
  ViewShedGridDown.Fill({});
  FaceViewShedGrid.Clear();
}

void CalcViewFactors() {}  // PENDING

}  // namespace quorvel
