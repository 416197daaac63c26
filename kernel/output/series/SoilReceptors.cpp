#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/series/ReceptorFiles.h"

namespace quorvel {

namespace {

std::string RowOf(int i, int j, int layer) {
  const bool isNatural = SoilDB.Data[SoilType(i, j, layer)].versiegelung == 0;
  return ReceptorColumn(SoilTemp(i, j, layer) - 273.15, 3, 5) +
         (isNatural ? ReceptorColumn(SoilWater(i, j, layer), 3, 5) : "--- ") +
         ReceptorColumn(SoilHeatDiff(i, j, layer) * 1e6, 3, 5);
}

}  // namespace

void WriteSoilReceptors(float minutes) {
  for (const tReceptor& receptor : ReceptorList) {
    std::vector<std::string> rows;
    for (int layer = 1; layer <= SoilLayers; ++layer)
      rows.push_back(ReceptorRowStart(minutes, ResultText(SoilLayerDepth[layer] * 100, 2, 4)) +
                     RowOf(receptor.i, receptor.j, layer));
    WriteReceptorRows(SoilOfReceptor, receptor, rows);
  }
}

}  // namespace quorvel
