#include <algorithm>
#include <atomic>
#include <string>
#include <thread>
#include <vector>

#include "kernel/boundary/Forcing.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Log.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/surfaces/GridLogic.h"
#include "kernel/surfaces/SoilColumn.h"
#include "kernel/surfaces/SoilModel.h"

namespace quorvel {

namespace {

// Eight neighbouring rows of columns. They are swept together, each row one column behind the row before it: so the
// columns in hand lie on a diagonal of the grid, and each finds its neighbours as if the columns were worked off one by
// one, row after row.
class Strip {
 public:
  static constexpr int Rows = SoilTile::Columns;

  explicit Strip(int firstRow) : firstRow_(firstRow) {}

  void Start() {
    for (SoilColumn& column : columns_) column.Forget();
    LargestHeat = LargestWater = 0;
  }

  // One diagonal after the other, from 1 to NY + Rows - 1.
  void Advance(int diagonal, double dt, double rain) {
    const auto forEachColumn = [&](const auto& action) {
      for (int row = 0; row < Rows; ++row)
        if (!IsOutsideModelArea2D(firstRow_ + row, diagonal - row)) action(row);
    };
    forEachColumn(
        [&](int row) { columns_[row].SetEquations(firstRow_ + row, diagonal - row, dt, rain, heat_, water_, row); });
    heat_.Solve(dt);
    water_.Solve(dt);
    forEachColumn([&](int row) { columns_[row].TakeOver(heat_, water_, row, LargestHeat, LargestWater); });
  }

  double LargestHeat = 0, LargestWater = 0;  // changes since the start of the step

 private:
  int firstRow_;
  SoilColumn columns_[Rows];
  SoilTile heat_, water_;
};

std::vector<Strip> Strips;  // work space, kept between the steps

void StartStrips() {
  const int count = (NX + Strip::Rows - 1) / Strip::Rows;
  if (int(Strips.size()) != count) {
    Strips.clear();
    for (int s = 0; s < count; ++s) Strips.emplace_back(1 + s * Strip::Rows);
  }
  for (Strip& strip : Strips) strip.Start();
}

// The strips run side by side, each staying behind the one before it: a column needs the new values of the row before
// its own, which must have read the old ones. The threads take the strips in their order, so the one that a strip waits
// for is always under way.
void AdvanceStrips(double dt, double rain) {
  constexpr int piece = 4;  // diagonals between two looks at the strip before
  const int strips = Strips.size(), diagonals = NY + Strip::Rows - 1;
  std::vector<std::atomic<int>> done(strips);  // diagonals
  std::atomic<int> next = 0;
  ParallelForUneven(1, strips, [&](int) {
    const int s = next++;
    for (int start = 1; start <= diagonals; start += piece) {
      const int end = std::min(start + piece - 1, diagonals), needed = std::min(end + Strip::Rows - 1, diagonals);
      if (s > 0)
        while (done[s - 1] < needed) std::this_thread::yield();
      for (int diagonal = start; diagonal <= end; ++diagonal) Strips[s].Advance(diagonal, dt, rain);
      done[s] = end;
    }
  });
}

void ReportLayersWithoutPores() {
  const auto withoutPores = [](const tSoilDataRec& soil) { return soil.versiegelung == NaturalSoil && soil.ns <= 0; };
  const auto& soils = SoilDB.Data;
  if (std::none_of(soils.begin(), soils.begin() + SoilDB.NumDBUsed, withoutPores)) return;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= SoilLayers; ++k)
        if (withoutPores(SoilOfLayer(i, j, k)))
          PostLogLine("Error: Saturation humidity soil = 0 at " + std::to_string(i) + "," + std::to_string(j) + "," +
                          std::to_string(k),
                      fStError);
}

}  // namespace

void CalcSoil(double dt) {
  ReportLayersWithoutPores();
  StartStrips();
  AdvanceStrips(dt, ForcePrecip ? GetForcedPrecipitation(dt) / dt : 0);
  MaxDeltaTSoil = MaxDeltaQSoil = 0;
  for (const Strip& strip : Strips) {
    MaxDeltaTSoil = std::max(MaxDeltaTSoil, strip.LargestHeat / dt);
    MaxDeltaQSoil = std::max(MaxDeltaQSoil, strip.LargestWater / dt);
  }
}

}  // namespace quorvel
