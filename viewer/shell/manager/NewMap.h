#pragma once

namespace quorvel {

// An empty map in GlobalMap, without a file, a description, an overlay or a link to results. Counts below 1 and sizes
// of 0 or less count as 1. A grid that no memory would hold raises std::runtime_error and leaves the present map.
void CreateNew2DMap(int x, int y, float dx, float dy);
void CreateNew3DMap(int x, int y, int z);  // of cells of 1 m

void FillSampleData();  // rings around the middle of the data layer

class TDlgNewVSMMap {
 public:
  enum NewMapDialogResult { NothingCreated = -1, Created2D = 1, Created3D = 2 };

  static NewMapDialogResult Execute();
};

}  // namespace quorvel
