#include "kernel/output/partners/FrondelFiles.h"

#include <cmath>

#include "kernel/model/Constants.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/ObjectCode.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"
#include "kernel/output/pairs/ResultPair.h"

namespace quorvel {

namespace {

constexpr const char *ProfileSuffix = "_Profile.DAT", *StatusSuffix = "_Status.DAT";

// The air that passes the sides of the area inside the nesting border.
struct BoundaryFlow {
  static constexpr int Inflow = -1, Outflow = 1;

  Field3<std::int8_t> FrondelCellFunction;             // 0 in all other cells
  Field3<float> FrondelCellWeight;                     // the cell's share of the inflow or outflow of its level
  std::vector<float> FrondelInflowT, FrondelOutflowT;  // of each level by these weights, K; 0 without such a flow
};

void CalcFrondelBoundaryWeights(BoundaryFlow& flow, int k) {
  std::vector<tGridCell2D> marked;
  float entering = 0, leaving = 0;  // m³/s
  const auto mark = [&](int i, int j, double outwards, double width) {
    if (outwards == 0 || flow.FrondelCellFunction(i, j, k) != 0) return;
    const auto flux = static_cast<float>(std::abs(outwards) * width * DZ[k]);
    flow.FrondelCellFunction(i, j, k) = outwards > 0 ? flow.Outflow : flow.Inflow;
    flow.FrondelCellWeight(i, j, k) = flux;
    (outwards > 0 ? leaving : entering) += flux;
    marked.push_back({i, j});
  };
  const int first = NestingGrids + 1, east = NX - NestingGrids, north = NY - NestingGrids;
  for (int i = first; i <= east; ++i) mark(i, first, -VWind(i, first, k), DX[i]);
  for (int i = first; i <= east; ++i) mark(i, north, VWind(i, north, k), DX[i]);
  for (int j = first; j <= north; ++j) mark(first, j, -UWind(first, j, k), DY[j]);
  for (int j = first; j <= north; ++j) mark(east, j, UWind(east, j, k), DY[j]);

  for (const auto& [i, j] : marked) {
    const bool in = flow.FrondelCellFunction(i, j, k) == flow.Inflow;
    const float sum = in ? entering : leaving;
    float& weight = flow.FrondelCellWeight(i, j, k);
    weight /= sum != 0 ? sum : 0.1f;
    (in ? flow.FrondelInflowT : flow.FrondelOutflowT)[k] += weight * PotTemp(i, j, k);
  }
}

BoundaryFlow CalcFrondelBoundaryTemperatures() {
  BoundaryFlow flow;
  flow.FrondelCellFunction.Resize(NX + 1, NY + 1, NZ + 1);
  flow.FrondelCellWeight.Resize(NX + 1, NY + 1, NZ + 1);
  flow.FrondelInflowT = flow.FrondelOutflowT = std::vector<float>(NZ + 1);
  for (int k = 1; k <= NZ; ++k) CalcFrondelBoundaryWeights(flow, k);
  return flow;
}

void WriteFrondelQDX(const BoundaryFlow& flow, const std::string& name, const std::string& title, tSimFileState state) {
  WriteResultPair(FrondelFolder, name, ResultHeader(fcFrondel, "_FD_", title, state),
                  {{"Objects ( )", VegetationFileObjectCode},
                   {"Cell Function ( )", ValueOf(flow.FrondelCellFunction)},
                   {"Cell Weight per z-level ( )", ValueOf(flow.FrondelCellWeight)}});
}

// Of something per m³, over all cells.
float VolumeSum(const tCellValue& density) {
  float sum = 0;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) sum += density(i, j, k) * DX[i] * DY[j] * DZ[k];
  return sum;
}

// mg/s
float CalcFrondelCO2Balance() {
  return VolumeSum([](int i, int j, int k) { return CO2SourceField(i, j, k) * AirDensity; });
}

struct AreaSums {
  // Over the columns with air 2 m above the ground
  int columns = 0, sunlit = 0;
  float temperature = 0, humidity = 0, sunlitAlbedo = 0;
  // Over those with air right above it
  float storage = 0, diffusivity = 0, soilHeat = 0, shortwave = 0, evaporation = 0;
};

void AddAir(AreaSums& sums, int i, int j, int k) {
  ++sums.columns;
  sums.temperature += PotTemp(i, j, k);
  sums.humidity += SpecHumField(i, j, k);
  if (DirectSWTop <= 0 || DirectSW(i, j, k) < 0.1 * DirectSWTop) return;
  ++sums.sunlit;
  sums.sunlitAlbedo += SurfAlbedo(i, j);
}

void AddGround(AreaSums& sums, int i, int j, int k) {
  constexpr int upperLayers = 7;
  float diffusivity = 0;
  for (int layer = 1; layer <= upperLayers; ++layer) diffusivity += SoilHeatDiff(i, j, layer);
  diffusivity /= upperLayers;
  const double light =
      LambertFactor(i, j) * DirectSW(i, j, k) + DiffuseSWAtCell(i, j, k) + RadiationFields[ViewUp](i, j, k);
  sums.storage += light * (1 - SurfAlbedo(i, j)) * diffusivity;
  sums.diffusivity += diffusivity;
  sums.soilHeat += TopSoilConductivity(i, j) * (PotTemp(i, j, 0) - SoilTemp(i, j, 1)) / (SoilLayerThickness[1] / 2);
  sums.shortwave += light * DX[i] * DY[j];
  sums.evaporation += WaterFlux(i, j) * DX[i] * DY[j];
}

std::string Column(double value, int decimals, int width = 3) { return " " + ResultText(value, decimals, width); }

// The time, and inflow and outflow at a level; -999 where there is none.
std::string LevelRow(const BoundaryFlow& flow, int k) {
  const double in = flow.FrondelInflowT[k], out = flow.FrondelOutflowT[k];
  const auto column = [](double value, bool flows) { return Column(flows ? value : Missing, 4); };
  return SeriesTimeText() + Column(ZLevel[k], 2) + column(in - ZeroCelsius, in > 0) +
         column(out - ZeroCelsius, out > 0) + column(out - in, in > 0 && out > 0);
}

std::string StatusRow(const BoundaryFlow& flow) {
  AreaSums sums;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      const int ground = TerrainLevel(i, j), pedestrian = LevelAt2m(ground);
      if (AirCell(i, j, pedestrian)) AddAir(sums, i, j, pedestrian);
      if (AirCell(i, j, ground + 1)) AddGround(sums, i, j, ground + 1);
    }
  const double n = std::max(sums.columns, 1);
  const auto mean = [&](double value, int decimals) { return Column(sums.columns > 0 ? value : Missing, decimals); };
  const float transpiration =
      VolumeSum([](int i, int j, int k) { return std::max(LeafVapourFlux(i, j, k), 0.0) * AirDensity; });
  return LevelRow(flow, Level2m) + Column(CalcFrondelCO2Balance() * 3.6, 5) +
         mean(sums.temperature / n - ZeroCelsius, 4) + mean(sums.humidity / n, 4) +
         mean(sums.humidity / n / CalcQSat(sums.temperature / n) * 100, 4) + Column(sums.storage, 5) +
         mean(sums.storage / n, 5) + mean(sums.diffusivity / n * 1e6, 5) + mean(sums.soilHeat / n, 4) +
         Column(sums.shortwave / 1000, 5) + Column(sums.sunlit > 0 ? sums.sunlitAlbedo / sums.sunlit : Missing, 5) +
         mean((n - sums.sunlit) / n, 3) + Column(sums.evaporation, 5) + Column(transpiration / 1000, 5) +
         Column(VolumeSum(ValueOf(LADField)), 2, 5);
}

void WriteFrondelRows(const BoundaryFlow& flow) {
  std::vector<std::string> profile;
  for (int k = 1; k <= NZ; ++k) profile.push_back(LevelRow(flow, k));
  AppendToSeries(FrondelFolder, OutputBaseName + ProfileSuffix, profile);
  AppendToSeries(FrondelFolder, OutputBaseName + StatusSuffix, {StatusRow(flow)});
}

}  // namespace

void WriteFrondelFiles(const std::string& base) {
  WriteResultLines(FrondelFolder, base + ProfileSuffix,
                   {"# simtime date time z T.Inflow[°C] T.Outflow[°C] T.delta[K] "});
  WriteResultLines(FrondelFolder, base + StatusSuffix,
                   {"# simtime date time z_Node T.Inflow2m[°C] T.Outflow2m[°C] T.delta2m[K] CO2Balance[g/h] "
                    "T_average[°C] q_Average[g/kg] rf_Average[%]"
                    " ThermalStorage.sum [J] ThermalStorage.average [J] ThermalConductifiy.average  [mm2/s] "
                    "SoilHeat.average [W/m2] SwRad.sum [kW] Albedo.average [-]"
                    " ShadedAreaFactor [-] WaterFlux.Surface.Sum [kg/s] WaterFlux.Vegetation.Sum [kg/s] LAD.Sum [m2]"});
}

void WriteFrondelData(const std::string& name, const std::string& title, tSimFileState state) {
  const BoundaryFlow flow = CalcFrondelBoundaryTemperatures();
  WriteFrondelQDX(flow, name, title, state);
  WriteFrondelRows(flow);
}

}  // namespace quorvel
