#include "tests/kernel/ModelWorld.h"

#include <cmath>
#include <new>

#include "kernel/runcontrol/ModelState.h"
#include "kernel/runcontrol/state/Clock.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Settings.h"

namespace quorvel {

namespace {

double Rounded(double value) { return std::nearbyint(value * 1e6) / 1e6; }

void DefineGrid(double cellSize) {
  GridSpacingX = GridSpacingY = cellSize;
  for (int i = 0; i <= NXAlloc; ++i) DX[i] = cellSize, RDX[i] = Rounded(1 / cellSize);
  for (int j = 0; j <= NYAlloc; ++j) DY[j] = cellSize, RDY[j] = Rounded(1 / cellSize);
  for (int k = 0; k <= NZ1DAlloc; ++k) {
    // Above the grid the levels of the column grow until they reach the model top.
    DZ[k] = k <= NZ ? cellSize : DZ[k - 1] * 1.4;
    RDZ[k] = Rounded(1 / DZ[k]);
    ZFace[k] = k == 0 ? 0 : ZFace[k - 1] + DZ[k];
    ZLevel[k] = k == 0 ? 0 : ZFace[k - 1] + DZ[k] / 2;
  }
  Level2m = 1;
  for (int k = 1; k <= NZ; ++k)
    if (ZLevel[k] <= 2) Level2m = k;
}

}  // namespace

void EmptyWorld(int nx, int ny, int nz, double cellSize) {
  SetInternalDefaults();
  ModelTime = 0, DtMain = 1, ModelYear = ClockYear;
  ModelDateTime = DateTime{std::chrono::sys_days{std::chrono::year{ClockYear} / 6 / 21} + std::chrono::hours{12}};

  NX = nx, NY = ny, NZ = nz, NZ1D = nz + 15;
  NXAlloc = nx + 5, NYAlloc = ny + 5, NZAlloc = nz + 5, NZ1DAlloc = NZAlloc + 15;
  if (!AllocateModelArrays()) throw std::bad_alloc();
  ResetModelArrays();
  DefineGrid(cellSize);
  AirCell.Fill(1), CellKind.Fill(0);
  for (int i = 0; i <= NXAlloc; ++i)
    for (int j = 0; j <= NYAlloc; ++j) AirCell(i, j, 0) = 0, CellKind(i, j, 0) = 1;
}

}  // namespace quorvel
