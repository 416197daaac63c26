#include <algorithm>

#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/LatentHeat.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/series/ReceptorFiles.h"
#include "kernel/radiation/ViewFactors.h"

namespace quorvel {

namespace {

constexpr float CoolingSetPoint = 299.15f, HeatingSetPoint = 295.15f;  // K

struct tColumn {
  tCellValue valueAt;
  int width = 3, decimals = 2;
  tDefinedIn definedIn = Everywhere;  // 0 elsewhere
};

// Against the exchange of the neutral logarithmic wind profile.
double RelativeExchange(int i, int j, int k) {
  const double neutral = CalcLogLawKm(ZLevel[k], WindSpeed, Z0Grid(i, j));
  return neutral != 0 ? KmVert(i, j, k) / neutral : Missing;  // a calm has no neutral exchange
}

double SensibleHeatOfLeaves(int i, int j, int k) {
  if (AeroResistance(i, j, k) == 0) return 0;  // new leaves, before their first plant step
  return RhoCp * (LeafTemp(i, j, k) - PotTemp(i, j, k)) / AeroResistance(i, j, k);
}

double LatentHeatOfLeaves(int i, int j, int k) {
  return CalcLatentHeatFlux(LeafTemp(i, j, k), LeafVapourFluxAtCell(i, j, k));
}

double TooWarm(int i, int j, int k) { return std::max(PotTemp(i, j, k) - CoolingSetPoint, 0.0); }
double TooCold(int i, int j, int k) { return std::max(HeatingSetPoint - PotTemp(i, j, k), 0.0); }

// Those of the set points add up over the hours since the last snapshot.
std::vector<tColumn> AirColumns(double hours) {
  const auto over = [=](double (*excess)(int, int, int)) {
    return [=](int i, int j, int k) { return excess(i, j, k) * hours; };
  };
  return {
      {ValueOf(UWind)},
      {ValueOf(VWind)},
      {ValueOf(WWind)},
      {WindSpeedAtCell},
      {WindDirectionAtCell},
      {AirTemperatureAtCell},
      {TemperatureChangeAtCell},
      {ValueOf(SpecHumField)},
      {RelativeHumidityAtCell},
      {ValueOf(KmVert), 3, 5},
      {RelativeExchange},
      {ValueOf(KmHor), 3, 5},
      {ValueOf(TKEField), 3, 4},
      {ValueOf(DissipationField), 3, 5},
      {MeanRadiantTempAtCell},
      {ValueOf(LADField)},
      {LeafTemperatureAtCell, 3, 2, InLeaves},
      {SensibleHeatOfLeaves, 3, 2, InLeaves},
      {LatentHeatOfLeaves, 3, 2, InLeaves},
      {ValueOf(StomataRes), 3, 2, InLeaves},
      {CO2AtCell, 3, 3},
      {ValueOf(CO2SourceField)},
      {ValueOf(DirectSW)},
      {DiffuseSWAtCell},
      {ValueOf(PressurePert)},
      {UserPollutantAtCell},
      {ShearProductionAtCell},
      {LongwaveHeatingAtCell, 0, 4},
      {[](int i, int j, int k) { return ViewShedGrid(i, j, k).Sky_onlyBldg; }, 0, 3},
      {[](int i, int j, int k) { return ViewShedGrid(i, j, k).Sky; }, 0, 3},
      {TooWarm, 0, 3},
      {over(TooWarm), 0, 3},
      {TooCold, 0, 3},
      {over(TooCold), 0, 3},
  };
}

std::string RowOf(int i, int j, int k, const std::vector<tColumn>& columns) {
  if (IsBuildingCell(i, j, k)) return "(in building)";
  if (IsTerrainCell(i, j, k)) return "(in terrain)";
  std::string row;
  for (const tColumn& column : columns) {
    const bool defined = column.definedIn == Everywhere || IsPlantCell(i, j, k);
    row += ReceptorColumn(defined ? column.valueAt(i, j, k) : 0, column.width, column.decimals);
  }
  return row;
}

}  // namespace

void WriteAtmosphereReceptors(float minutes) {
  if (ModelTime == 0) ModelTime = 1;  // changes are told per hour
  const double seconds = ModelTime - TSnapshotTime;
  const std::vector<tColumn> columns = AirColumns((seconds > 0 ? seconds : 1) / 3600);
  for (const tReceptor& receptor : ReceptorList) {
    std::vector<std::string> rows;
    for (int k = 1; k <= NZ; ++k)
      rows.push_back(ReceptorRowStart(minutes, ResultText(ZLevel[k], 2, 4)) +
                     RowOf(receptor.i, receptor.j, k, columns));
    WriteReceptorRows(AirOfReceptor, receptor, rows);
  }
}

}  // namespace quorvel
