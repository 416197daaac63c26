#include "kernel/output/partners/AgentFile.h"

#include "common/system/Files.h"
#include "common/system/Hypot.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"
#include "kernel/output/pairs/ResultPair.h"

namespace quorvel {

namespace {

constexpr double FormatVersion = 2, ValuesOfColumn = 23;

float MeanRadiantTemperatureOfArea() {
  float sum = 0;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) sum += MeanRadTemp(i, j, BioClimateLevel(i, j));
  return sum / static_cast<float>(NX * NY);
}

std::vector<double> Head() {
  const tResultCells cells{NestingGrids, 1};
  return {FormatVersion,
          ValuesOfColumn,
          double(cells.Columns()),
          double(cells.Rows()),
          GridSpacingX,
          GridSpacingY,
          TRefProfile[Level2m],
          Q1D[Level2m],
          Hypot2D(U1D[Level2m], V1D[Level2m]),
          MeanRadiantTemperatureOfArea(),
          SunPosition.height,
          SunPosition.azimuth};
}

void AddColumn(int i, int j, std::vector<double>& values) {
  const int k = BioClimateLevel(i, j);
  values.insert(
      values.end(),
      {DirectSW(i, j, k), PotTemp(i, j, k), SpecHumField(i, j, k), MeanRadTemp(i, j, k), WindSpeedAtCell(i, j, k),
       CalcWindDirection(UWind(i, j, k), VWind(i, j, k)) + ModelRotation, UserPollutantAtCell(i, j, k) * 1000});
  for (std::size_t sector = 0; sector < SectorSWBioLevel.size(); ++sector)
    values.insert(values.end(), {SectorSWBioLevel[sector](i, j), SectorLWBioLevel[sector](i, j)});
}

}  // namespace

void WriteStrolvanData(const std::string& name) {
  std::vector<double> values = Head();
  for (int j = NestingGrids + 1; j <= NY - NestingGrids; ++j)
    for (int i = NestingGrids + 1; i <= NX - NestingGrids; ++i) AddColumn(i, j, values);
  WriteResultFile(AgentsFolder, name + ".PCD", [&](const std::string& path) {
    FileReplacement file(path);
    WriteFloats(file, {values.begin(), values.end()});
    file.Finish();
  });
}

}  // namespace quorvel
