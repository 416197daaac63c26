#include "kernel/model/Constants.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/series/ReceptorFiles.h"
#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

namespace {

std::string RowOf(int i, int j, int layer) {
  const bool isNatural = SoilKindOfLayer(i, j, layer) == NaturalSoil;
  return ReceptorColumn(SoilTemp(i, j, layer) - ZeroCelsius, 3, 5) +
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
