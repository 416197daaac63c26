// PENDING: plant model
#include "kernel/surfaces/PlantModel.h"

namespace quorvel {

void InitPlantPhysiology() {}
void UpdatePlants(double) {}
double CalcPAR(int, int, int) { return 0; }
void CalcPlantWindLoad() {}
double LeafSensibleHeatFlux(double, double, double) { return 0; }
double LeafLatentHeatFlux(double, double, double, double, double, double) { return 0; }
double LeafEmittedLongwave(double) { return 0; }

}  // namespace quorvel
