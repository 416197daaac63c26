#include "kernel/output/series/PlantFiles.h"

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"
#include "kernel/surfaces/plants/PlantModel.h"

namespace quorvel {

namespace {

bool Is3DPlant(const tPlantListItem& plant) { return plant.PlantGeometry == Plant3D; }
bool IsObserved(const tPlantListItem& plant) { return Is3DPlant(plant) && plant.Observe; }

// Plants may share a name: the first keeps it for its file, the others add their position in the list.
std::string SeriesName(const std::string& base, int n) {
  std::string name = PlantList[n].name;
  for (int before = 0; before < n; ++before)
    if (IsObserved(PlantList[before]) && SafeFileName(PlantList[before].name) == SafeFileName(name)) {
      name += " #" + IntText(n);
      break;
    }
  return base + " Plant " + name + ".DAT";
}

template <class Visit>
void ForEachObservedPlant(const Visit& visit) {
  for (int n = 0; n < static_cast<int>(PlantList.size()); ++n)
    if (IsObserved(PlantList[n])) visit(n, PlantList[n]);
}

std::string LineOf(int n, const tPlantListItem& plant) {
  const tGridCell& root = plant.RootCell;
  return IntText(n) + " " + plant.name + " " + IntText(root.i) + " " + IntText(root.j) + " " + IntText(root.k) + " " +
         ResultText(plant.LeafSurface, 2, 3) + " " + ResultText(plant.RootSurface, 2, 3) + " " +
         IntText(plant.LeafCells) + "  " + (plant.Observe ? "1" : "0");
}

std::string RowOf(const tPlantListItem& plant) {
  return SeriesTimeText() + " " + ResultText(plant.TLeafAverage - ZeroCelsius, 4, 2) + " " +
         ResultText(plant.TLeafmin - ZeroCelsius, 4, 2) + " " + ResultText(plant.TLeafmax - ZeroCelsius, 4, 2) + " " +
         ResultText(plant.WaterAvailabilityNorm, 4, 1) + " " + ResultText(plant.WiltingNorm, 4, 1) + " " +
         ResultText(plant.WaterAvailabilityTotal, 4, 1) + " " + ResultText(plant.rsAverage, 5, 2) + " " +
         ResultText(plant.TranspirationFlux, 4, 3) + " " + ResultText(plant.WaterAccessFactor, 4, 1) + "  " +
         ResultText(plant.LatentHeatFluxAvg, 4, 3) + " " + ResultText(plant.IsopreneFluxAvg, 4, 4) + " " +
         ResultText(plant.IsopreneFluxTotal, 4, 4) + " " + ResultText(plant.ReceivedPARAvg, 4, 4) + " " +
         ResultText(plant.DragAtStem, 4, 3);
}

}  // namespace

void WriteVegetationList(const std::string& base) {
  WriteResultFile(VegetationFolder, base + "_Plants3D.SLDX",
                  [](const std::string& path) { Plant3DDB.WriteDB2SLDFile(path); });
  std::vector<std::string> lines{
      "# PlantIndex PlantName RootCell.i RootCell.j RootCell.k Leaf.Surface[m²] Root.Surface[m²] Leaf.NrCells[n] "
      "Observed[y/n]"};
  for (int n = 0; n < static_cast<int>(PlantList.size()); ++n)
    if (Is3DPlant(PlantList[n])) lines.push_back(LineOf(n, PlantList[n]));
  WriteResultLines(VegetationStaticFolder, base + " Vegetation List.DAT", lines);
}

void WritePlantFileHeaders(const std::string& base) {
  ForEachObservedPlant([&](int n, const tPlantListItem&) {
    WriteResultLines(VegetationDynamicFolder, SeriesName(base, n),
                     {"# simtime date time Tleaf.average[C] TLeaf.min[C] Tleaf.max[C] "
                      "WaterAvailNorm.average[m3Water/m3Soil] WiltingNorm.average[m3Water/m3Soil] "
                      "WaterAvailTotal.act[m3Water] Rs.average[s/m] Transpiratiorate.act[gWater/s] "
                      "WaterAccess.act[normalized] LatentHeatFlux.average[W/m2] IsopreneFlux.average[mg/(cell*h)] "
                      "IsopreneFlux.act[mg/(tree*h)] ReceivedPAR.average[micromol/(m2*s)] DragAtStem"});
  });
}

void WritePlantTimeSeries(const std::string& base) {
  if (!OutputVegetation) return;
  CalcPlantWindLoad();  // the drag at the stems
  ForEachObservedPlant([&](int n, const tPlantListItem& plant) {
    AppendToSeries(VegetationDynamicFolder, SeriesName(base, n), {RowOf(plant)});
  });
}

}  // namespace quorvel
