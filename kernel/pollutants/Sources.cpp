#include <algorithm>
#include <cmath>
#include <string>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/DailyCycle.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/pollutants/Species.h"
#include "kernel/surfaces/plants/Isoprene.h"

namespace quorvel {

namespace {

// SpecialID of a source: what it emits, and where
enum SourceKind { EmitsPollutants = 0, SpraysUpToHeight = 1, SpraysAtHeight = 2 };
enum SourceShape { LineSource = 2, AreaSource = 3 };  // sourcetype; all others are points

double Bottom(int k) { return Rounded(ZLevel[k] - DZ[k] / 2); }
double Top(int k) { return Rounded(ZLevel[k] + DZ[k] / 2); }

// --- Placement -------------------------------------------------------------------------------------------------------

// Above the roof of the building or above the ground.
double HeightOfSource(int i, int j, const tSourceDataRec& source) {
  return Rounded(source.defaultheight + ZFace[RoofOrGroundLevel(i, j)]);
}

// The lowest level that holds the height; 0 = none below the model top.
int LevelOfHeight(double height) {
  for (int k = 1; k < NZ; ++k)
    if (Bottom(k) <= height && height <= Top(k)) return k;
  return 0;
}

// A height inside a solid, such as that of a road on its terrain, means the air above it.
int AirLevelFrom(int i, int j, int k) {
  while (k > 0 && k < NZ && !AirCell(i, j, k)) ++k;
  return k < NZ ? k : 0;
}

// A column of spray is as high as whole equal levels, wherever in a cell the ground ends. One lower than such a level
// is as high as whole split ones.
double TopOfSpray(int i, int j, const tSourceDataRec& source) {
  const double level = source.defaultheight < BaseSpacingZ ? DZ[1] : BaseSpacingZ;
  return Rounded(ZFace[RoofOrGroundLevel(i, j)] + std::floor(Rounded(source.defaultheight / level)) * level);
}

void PlaceSource(int i, int j, int record) {
  const tSourceDataRec& source = SourceDB.Data[record];
  const int level = LevelOfHeight(HeightOfSource(i, j, source));
  switch (source.SpecialID) {
    case SpraysUpToHeight:
      for (int k = 1; k < NZ && Bottom(k) < TopOfSpray(i, j, source); ++k)
        if (AirCell(i, j, k)) SourceCell(i, j, k) = record;
      break;
    case SpraysAtHeight:
    case EmitsPollutants:
      if (const int k = AirLevelFrom(i, j, level)) SourceCell(i, j, k) = record;
      break;
  }
}

template <class Body>
void ForEachSourceColumn(const Body& body) {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      if (SourceIndexGrid(i, j) >= 0) body(i, j, SourceIndexGrid(i, j));
}

bool IsSpray(const tSourceDataRec& source) {
  return source.SpecialID == SpraysUpToHeight || source.SpecialID == SpraysAtHeight;
}

// --- Emission --------------------------------------------------------------------------------------------------------

// Emission rates at a time of the day, between those of the full hours.
struct RatesAt {
  int hour, minute;

  double operator()(const tSourceDataRec& source, int species) const {
    return BetweenHours(source.emission[hour][species - 1], source.emission[(hour + 1) % 24][species - 1], minute);
  }
};

// In a row of its cells that goes on along x for longer than along y. A single cell counts as one along y.
bool RunsAlongX(int i, int j) {
  const auto isRoad = [=](int di, int dj) {
    return !IsOutsideModelArea2D(i + di, j + dj) && SourceIndexGrid(i + di, j + dj) == SourceIndexGrid(i, j);
  };
  const auto cellsTowards = [=](int di, int dj) {
    int n = 0;
    while (isRoad((n + 1) * di, (n + 1) * dj)) ++n;
    return n;
  };
  const int alongX = cellsTowards(1, 0) + cellsTowards(-1, 0), alongY = cellsTowards(0, 1) + cellsTowards(0, -1);
  // The length of a wide road is told from its width by metres. One that is a cell wide steps aside where it runs
  // askew, and such a step is no length, however long the cell.
  bool isWide = false;
  for (const int di : {-1, 1})
    for (const int dj : {-1, 1}) isWide |= isRoad(di, 0) && isRoad(0, dj) && isRoad(di, dj);
  return isWide ? alongX * DX[i] > alongY * DY[j] : alongX > alongY;
}

// What a column takes of a source whose rates count per metre or square metre.
double ExtentInColumn(int i, int j, const tSourceDataRec& source) {
  switch (source.sourcetype) {
    case LineSource:
      return RunsAlongX(i, j) ? DX[i] : DY[j];
    case AreaSource:
      return DX[i] * DY[j];
    default:
      return 1;
  }
}

void EmitIntoCell(int i, int j, int k, const tSourceDataRec& source, const RatesAt& rateOf) {
  const double volume = DX[i] * DY[j] * DZ[k];
  if (IsSpray(source)) {
    // A column of spray gives its rate in every equal level. Others have their share of it.
    const double sprayed = std::min(DZ[k], TopOfSpray(i, j, source) - Bottom(k));
    const double levels = source.SpecialID == SpraysUpToHeight ? sprayed / BaseSpacingZ : 1;
    SpraySource(i, j, k) = levels * rateOf(source, SpUser) / volume;
    return;
  }
  const double perMass = ExtentInColumn(i, j, source) / (volume * AirDensity);
  for (int s = 1; s <= std::min<int>(NrPollutants, SpPM25); ++s) EmissionRate[s](i, j, k) = rateOf(source, s) * perMass;
}

void EmitIsoprene() {
  ParallelForUneven(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k < NZ; ++k)
        EmissionRate[SpIsoprene](i, j, k) = GetIsopreneFluxPerSecond(i, j, k) / (DX[i] * DY[j] * DZ[k] * AirDensity);
  });
}

}  // namespace

void LinkSourceIDsToDB() {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      const std::string& ID = SourceIDGrid(i, j);
      const bool none = Trim(ID).empty() || ID == " 0";
      SourceIndexGrid(i, j) = none ? Missing : SourceDB.GetDBIndexbyID(ID);
      if (!none && SourceIndexGrid(i, j) == Missing)
        PostLogLine("$$  >>Undefined source (ID=" + ID + ") on (" + ColumnText(i, j) + ")", fStError);
    }
}

void PlaceSourcesOnGrid() {
  SourcesActive = IsopreneActive;
  ForEachSourceColumn([](int, int, int record) {
    SourcesActive = true;
    SprayActive = SprayActive || IsSpray(SourceDB.Data[record]);
  });
  if (SprayActive && !SourcesDisabled) CheckParticleDiameter(SpUser);
  if (SourcesDisabled) SourcesActive = SprayActive = false;
  AllocatePollutantArrays();
  AllocateWaterSprayArrays();
  if (!SourcesActive) return;

  SourceCell.Fill(Missing);
  int onBorder = 0;
  ForEachSourceColumn([&](int i, int j, int record) {
    PlaceSource(i, j, record);
    onBorder += !IsInnerColumn(i, j);
  });
  if (onBorder > 0)
    PostLogLine(
        "** Sources that emit nothing, as they stand in the outermost columns of the grid: " + IntText(onBorder),
        fStWarning);
}

void UpdateSourceEmissions(const std::string& clock) {
  if (!SourcesActive) return;
  const RatesAt rates{ReadInt(clock.substr(0, 2)), ReadInt(clock.substr(3, 2))};
  ForEachSourceColumn([&](int i, int j, int record) {
    for (int k = 1; k < NZ; ++k)
      if (SourceCell(i, j, k) == record) EmitIntoCell(i, j, k, SourceDB.Data[record], rates);
  });
  if (IsopreneActive) EmitIsoprene();
}

}  // namespace quorvel
