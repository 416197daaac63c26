#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/series/ReceptorFiles.h"

namespace quorvel {

namespace {

std::string RowOf(int i, int j) {
  const int k = TerrainLevel(i, j) + 1;
  const auto column = [](double value) { return ReceptorColumn(value, 3, 2); };
  return column(AirTemperatureAtCell(i, j, 0)) + column(TemperatureChangeAtCell(i, j, 0)) +
         column(SpecHumField(i, j, 0)) + column(HorizontalWindSpeedAtCell(i, j, k)) + column(WWind(i, j, k)) +
         column(AirTemperatureAtCell(i, j, k)) + column(SensHeatFlux(i, j)) + column(LatHeatFlux(i, j)) +
         column(SoilHeatFlux(i, j)) + ReceptorColumn(KmVert(i, j, 0), 3, 5) + ReceptorColumn(KhVert(i, j, 0), 3, 5) +
         column(LambertFactor(i, j) * DirectSW(i, j, k)) + column(DiffuseSWAtCell(i, j, k)) +
         column(RadiationFields[ViewUp](i, j, k)) + column(LWBudget(i, j)) + column(LWFluxes[ViewUp](i, j, k));
}

}  // namespace

void WriteSurfaceReceptors(float minutes) {
  for (const tReceptor& receptor : ReceptorList)
    WriteReceptorRows(SurfaceOfReceptor, receptor, {ReceptorRowStart(minutes, "0") + RowOf(receptor.i, receptor.j)});
}

}  // namespace quorvel
