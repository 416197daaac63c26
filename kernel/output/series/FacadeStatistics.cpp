#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/output/FaceQuantity.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/series/BuildingFiles.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

constexpr float GreenWallMark = 20;  // additional value of a wall that counts as green

// A face of a building's own cell looks towards the cell before it, others away from the building behind them.
tFacadeDirection FacadeDirectionOf(const tFace& face) {
  constexpr tFacadeDirection towardsLower[] = {WestFacades, SouthFacades, Overhangs};
  constexpr tFacadeDirection towardsHigher[] = {EastFacades, NorthFacades, Roofs};
  return (BuildingNrGrid(face.i, face.j, face.k) != 0 ? towardsLower : towardsHigher)[face.direction];
}

bool IsGreen(const tFace& face, tFacadeDirection looksTo) {
  const auto& [i, j, k, direction] = face;
  const tFaceFields& fields = FaceFields[direction];
  if (looksTo == Overhangs || fields.SingleWall(i, j, k)) return false;
  if (looksTo == Roofs) return IsPlantCell(i, j, k);
  return WallDB.Data[fields.WallDBIndex(i, j, k)].addValue1 == GreenWallMark;
}

void Count(const tFace& face, std::array<tFacadeStat, 6>& statistics) {
  const tFacadeDirection looksTo = FacadeDirectionOf(face);
  const double area = GetFaceArea({face.i, face.j, face.k}, face.direction);
  tFacadeStat& sums = statistics[looksTo];
  ++sums.ElementCount;
  sums.ElementSurface += area;
  if (!IsGreen(face, looksTo)) return;
  ++sums.GreenElementCount;
  sums.GreenSurface += area;
}

}  // namespace

std::array<tFacadeStat, 6> CalcFacadeStatistics() {
  const int border = OutputBorder();
  std::array<tFacadeStat, 6> statistics;
  for (int k = 1; k <= NZ - 1; ++k)
    for (int j = border + 1; j <= NY - border; ++j)
      for (int i = border + 1; i <= NX - border; ++i)
        for (int direction = 0; direction < 3; ++direction)
          if (const tFace face{i, j, k, direction}; face.HasWall()) Count(face, statistics);
  return statistics;
}

void WriteBuildingStatistics(const std::string& base) {
  const std::array<tFacadeStat, 6> statistics = CalcFacadeStatistics();
  const auto elements = [&](tFacadeDirection direction) {
    const tFacadeStat& sums = statistics[direction];
    return IntText(sums.ElementCount) + " " + ResultText(sums.ElementSurface, 2);
  };
  const auto withGreen = [&](tFacadeDirection direction) {
    const tFacadeStat& sums = statistics[direction];
    return elements(direction) + " " + IntText(sums.GreenElementCount) + " " + ResultText(sums.GreenSurface, 2);
  };
  const auto facades = [&](const std::string& label, int angle, tFacadeDirection direction) {
    return label + " " + ResultText(DirectionOnMap(angle), 4) + " " + withGreen(direction);
  };
  const std::vector<std::string> lines{
      "# Building Statistics for " + SimName,
      "",
      "",
      "Facade/Roof Surface Statistics",
      "Facade_BaseOrientation actOrientation(deg) ElementCount(n) ElementSurface(m²)  GreenElementCount(n)  "
      "GreenSurfaceCount(m²)",
      facades("Facade_0deg/North", 0, NorthFacades),
      facades("Facade_90deg/East", 90, EastFacades),
      facades("Facade_180deg/South", 180, SouthFacades),
      facades("Facade_270deg/West", 270, WestFacades),
      "Roof  Up  " + withGreen(Roofs),
      "Overhang  Down   " + elements(Overhangs) + " -- --"};
  WriteResultLines(BuildingsStaticFolder, base + " Buildings Statistic.DAT", lines);
}

}  // namespace quorvel
