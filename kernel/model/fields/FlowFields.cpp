#include "kernel/model/fields/FlowFields.h"

#include "kernel/model/Constants.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

Field3<double> UFace, VFace, WFace;
Field3<double> UWind, VWind, WWind;
Revision WindRevision;
Field3<double> PressurePert;
Field3<double> Deformation, StrainRate, RotationRate;

double UGeostrophic = 0, VGeostrophic = 0;
int InflowI = 1, OutflowI = 0, InflowJ = 1, OutflowJ = 0;

double MaxDivergence = 0;
double MaxChangeU = 0, MaxChangeV = 0, MaxChangeW = 0;
int SorIterations = 0;

double SorTolerance = 1e-5;
double AdjustmentTime = 10;
double FlowTimeTotal = 0;
bool QuietMode = false;

namespace {

constexpr Field3<double>* Fields[] = {&UFace, &VFace,        &WFace,       &UWind,      &VWind,
                                      &WWind, &PressurePert, &Deformation, &StrainRate, &RotationRate};

}  // namespace

void AllocFlowFields() {
  for (auto* field : Fields) field->Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
}

void ResetFlowFields() {
  for (auto* field : Fields) field->Fill(0);
  WindRevision.Raise();
  UGeostrophic = VGeostrophic = 0;
  InflowI = InflowJ = 1, OutflowI = OutflowJ = 0;
  MaxDivergence = MaxChangeU = MaxChangeV = MaxChangeW = 0, SorIterations = 0;
  AdjustmentTime = 10, FlowTimeTotal = 0, QuietMode = false;
  SorTolerance = 1e-5;
}

void SetInflowOutflowBorders(double u, double v) {
  const auto set = [](double wind, int last, int& inflow, int& outflow) {
    inflow = outflow = 0;
    if (wind > CompareEpsilon) inflow = 1, outflow = last;
    if (wind < -CompareEpsilon) inflow = last, outflow = 1;
  };
  set(u, NX, InflowI, OutflowI);
  set(v, NY, InflowJ, OutflowJ);
}

}  // namespace quorvel
