#include "kernel/atmosphere/FlowSetup.h"

namespace quorvel {

// PENDING
double CalcStableTimeStep() { return 0.1; }
double CalcStableSubStep() { return 0.1; }
void CalcGeostrophicWind() {}
void CalcGeostrophicWindFromDir(float, float) {}
void SetInflowOutflowBorders(double, double) {}
void SetUniformWindProfile1D(double, double) {}
void InitWindField3D() {}
void SetObstaclePorosity(double) {}
void CalcCellCentreVelocities() {}
double GetWindSpeedAtCell(const tGridCell&) { return 0; }

}  // namespace quorvel
