#include "kernel/surfaces/plants/PlantModel.h"

#include <vector>

#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/plants/LeafBalance.h"
#include "kernel/surfaces/plants/LeafTraits.h"
#include "kernel/surfaces/plants/Photosynthesis.h"
#include "kernel/surfaces/plants/PlantWaterAccess.h"
#include "kernel/surfaces/soil/SoilModel.h"

namespace quorvel {

void InitPlantPhysiology() {
  ShowHeader1("VAVAV: Calculating ra...");
  CalcAeroResistance(PlantLeaves());
  ShowHeader1("VAVAV: Water Stress");
  UpdateSoilWaterAvail();
  ShowHeader1("VAVAV: Dynamic Properties...");
  CalcPlantWaterAccess();
  ShowHeader1("VAVAV: A-gs Data...");
  CalcAgsGrid();
  ShowHeader1("VAVAV: Fraction wet leaves...");
  CalcWetLeafFraction();
  ShowHeader1("VAVAV: Liquid water balance...");
  CalcLeafWaterBalance(1);
}

void UpdatePlants(double dt) {
  ShowHeader3("Updating plant processes...");
  const PlantLeaves leaves;
  if (ForcePrecip) InterceptPrecipitation(GetForcedPrecipitation(dt));
  CalcLeafWaterBalance(dt);
  CalcAeroResistance(leaves);
  UpdateSoilWaterAvail();
  CalcAgsGrid();
  CalcWetLeafFraction();
  CalcLeafTemperatures(leaves);
  CalcPlantWaterAccess();
  ShowHeader3("");
}

void AdjustLeavesToSeason() {
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        if (!(LADBase(i, j, k) > 0)) continue;
        if (LADField(i, j, k) > 0) {
          if (LeafTemp(i, j, k) == 0) LeafTemp(i, j, k) = float(PotTemp(i, j, k));
          continue;
        }
        for (auto* field : {&LeafHeatFlux, &LeafVapourFlux}) (*field)(i, j, k) = 0;
        for (auto* field : {&LeafSensFlux, &Transpiration, &LeafEvaporation, &LeafTemp}) (*field)(i, j, k) = 0;
      }
  });
  CalcAeroResistance(PlantLeaves());
  CalcAgsGrid();
}

double CalcPAR(int i, int j, int k) {
  constexpr double photons = 2.1936;  // µmol/(m² s) per W/m² of light
  return photons * LightAtLeaves(i, j, k);
}

void CalcPlantWindLoad() {
  constexpr double dragCoefficient = 0.2;
  const auto isTree = [](int owner) { return owner >= 0 && PlantList[owner].PlantGeometry == Plant3D; };

  // On each plant by level, then summed from its top down.
  std::vector<std::vector<double>> level(PlantList.size()), cumulative(PlantList.size());
  for (std::size_t n = 0; n < PlantList.size(); ++n)
    if (isTree(int(n))) level[n].resize(NZ + 1);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        const int owner = PlantOwner(i, j, k);
        if (!isTree(owner)) continue;
        const double speed = WindSpeedAtCell(i, j, k);
        const double leafArea = LADField(i, j, k) * DX[i] * DY[j] * DZ[k];
        level[owner][k] += AirDensity / 2 * dragCoefficient * speed * speed * leafArea;
      }
  for (std::size_t n = 0; n < PlantList.size(); ++n) {
    if (level[n].empty()) continue;
    cumulative[n] = level[n];
    for (int k = NZ - 1; k >= 1; --k) cumulative[n][k] += cumulative[n][k + 1];
    PlantList[n].DragAtStem = float(cumulative[n][1]);
  }

  WindLoadCumulative.Fill(0);
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k)
        if (const int owner = PlantOwner(i, j, k); isTree(owner)) {
          WindLoadLevel(i, j, k) = float(level[owner][k]);
          WindLoadCumulative(i, j, k) = float(cumulative[owner][k]);
        }
  });
}

}  // namespace quorvel
