#include "viewer/shell/manager/NewMap.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"

namespace quorvel {
namespace {

void BeginMap(int x, int y, int z) {
  constexpr double MostCells = 5e7;  // some two gigabytes
  x = std::max(x, 1), y = std::max(y, 1), z = std::max(z, 1);
  if (double(x) * y * z > MostCells) throw std::runtime_error("A new map can have 50 million grid cells at most.");
  GlobalMap->InitMap();
  MapGridsX = x, MapGridsY = y, MapGridsZ = z;
  MapFileName = NewMapFileName;  // or "Save map" would write over the map before
}

float CellSize(float typed) { return typed > 0 ? typed : 1; }

}  // namespace

void CreateNew2DMap(int x, int y, float dx, float dy) {
  BeginMap(x, y, 1);
  GlobalMap->SetDefault2DMap(MapGridsX, MapGridsY, CellSize(dx), CellSize(dy));
}

void CreateNew3DMap(int x, int y, int z) {
  BeginMap(x, y, z);
  GlobalMap->SetDefault3Dmap(MapGridsX, MapGridsY, MapGridsZ, 1, 1, 1);
}

void FillSampleData() {
  const TMapLayout& layout = GlobalMap->Maplayout;
  for (int i = 1; i <= layout.x_grids; ++i) {
    for (int j = 1; j <= layout.y_grids; ++j) {
      const double r = std::hypot(10.0 * i / layout.x_grids - 5, 10.0 * j / layout.y_grids - 5);
      GlobalMap->Datalayer.Data(i - 1, j - 1) = r == 0 ? 1 : static_cast<float>(std::abs(std::sin(r) / r));
    }
  }
}

}  // namespace quorvel
