#include "kernel/atmosphere/FlowFields.h"

#include "kernel/atmosphere/Deformation.h"
#include "kernel/atmosphere/GridLines.h"
#include "kernel/atmosphere/Pressure.h"
#include "kernel/runcontrol/state/Grid.h"

namespace quorvel {

Field3<double> UFace, VFace, WFace;
Field3<double> UWind, VWind, WWind;
Field3<double> PressurePert;

double UGeostrophic = 0, VGeostrophic = 0;
int InflowI = 1, OutflowI = 0, InflowJ = 1, OutflowJ = 0;

double MaxDivergence = 0;
double MaxChangeU = 0, MaxChangeV = 0, MaxChangeW = 0;
int SorIterations = 0;

double AdjustmentTime = 10;
double FlowTimeTotal = 0;
bool QuietMode = false;

namespace {

constexpr Field3<double>* Fields[] = {&UFace,        &VFace,          &WFace,        &UWind,          &VWind,
                                      &WWind,        &PressurePert,   &Deformation,  &StrainRate,     &RotationRate,
                                      &AdiNew,       &AdiRateA,       &AdiCoefSouth, &AdiCoefCentreY, &AdiCoefNorth,
                                      &AdiCoefBelow, &AdiCoefCentreZ, &AdiCoefAbove};

}  // namespace

void AllocFlowFields() {
  for (auto* field : Fields) field->Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  AllocatePressureEquation();
}

void ResetFlowFields() {
  for (auto* field : Fields) field->Fill(0);
  UGeostrophic = VGeostrophic = 0;
  InflowI = InflowJ = 1, OutflowI = OutflowJ = 0;
  MaxDivergence = MaxChangeU = MaxChangeV = MaxChangeW = 0, SorIterations = 0;
  AdjustmentTime = 10, FlowTimeTotal = 0, QuietMode = false;
  SorTolerance = 1e-5;
}

}  // namespace quorvel
