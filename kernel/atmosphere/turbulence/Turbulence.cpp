#include "kernel/atmosphere/turbulence/Turbulence.h"

#include "kernel/atmosphere/AirBorders.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/turbulence/TurbulenceLimits.h"
#include "kernel/atmosphere/turbulence/TurbulenceSources.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/transport/Transport.h"

namespace quorvel {

double TurbRelaxFactor = TurbRelaxFactorStart;

namespace {

Revision::Seen WindSeen;
double StableStep = 0;  // in that wind, s
bool SolidBorders = false;

// Nesting data of a weather model hold no turbulence: the column flows in instead.
int BoundaryType() { return LBCTypeTKE == NestedBorders && !TurbulenceFromHost() ? ForcedBorders : LBCTypeTKE; }

// E or its dissipation.
struct Quantity {
  RowField& rows;
  const std::vector<double>& column;
  double sigma;
  void (*addSources)(int i, const SliceTerms& terms);
  void (*takeRow)(int i, int k, float* changes);
  float (tInflowProfile::*nested)(int level) const;
};

// One step, with the borders and the top.
LargestChange Advance(const Quantity& quantity, double dt) {
  const auto& [rows, column, sigma, addSources, takeRow, nested] = quantity;
  const bool fromHost = TurbulenceFromHost(), byLevel = !fromHost && !SolidBorders;
  const auto setBorders = [&, byLevel](int k) {
    if (byLevel) SetBordersOfLevel(quantity.rows, k, BoundaryType(), quantity.column[k]);
  };
  const Transport transport{.exchangeFactor = 1 / sigma, .ends = EndsByType(BoundaryType(), column), .top = column[NZ]};
  const LargestChange largest = AdvanceInRows({rows, TKERows, addSources, takeRow, setBorders}, transport, dt);
  if (fromHost)
    SetBordersFromNesting(rows, nested, column);
  else if (!byLevel)
    SetBordersByType(rows, BoundaryType(), column);
  return largest;
}

void ADI_eps(double dt) {
  const LargestChange largest =
      Advance({DissipationRows, Eps1D, SigmaEps1D, AddSourcesOfEps, TakeRowOfEps, &tInflowProfile::getEpsValue}, dt);
  MaxDeltaEps = largest.value;
  MaxDeltaEpsI = largest.i, MaxDeltaEpsJ = largest.j, MaxDeltaEpsK = largest.k;
  WarnOfInstability("dEps/dt", largest);
}

void ADI_E(double dt) {
  const LargestChange largest =
      Advance({TKERows, TKE1D, SigmaE1D, AddSourcesOfE, TakeRowOfE, &tInflowProfile::getTKEValue}, dt);
  MaxDeltaE = largest.value;
  MaxDeltaEI = largest.i, MaxDeltaEJ = largest.j, MaxDeltaEK = largest.k;
  WarnOfInstability("dE/dt", largest);
}

// The dissipation first, so that E loses what the new one takes.
void AdvanceFields(double dt) {
  ADI_eps(dt);
  ADI_E(dt);
}

void AdvanceColumn(double dt) {
  if (NestingActive) UpdateNestingForcing();
  if (TurbulenceFromHost()) return;
  CalcEps1D(dt);
  CalcE1D(dt);
}

// Works out what stays the same during the steps of an update, which run in rows.
void BeginUpdate() {
  if (WindSeen.CatchUp(WindRevision)) {
    StableStep = CalcStableTimeStep();
    FindGroundLimits();
    SolidBorders = HasSolidBorders();
  }
  PrepareTurbulenceSources();
}

void EndUpdate() {
  ParallelFor(1, NX, [](int i) {
    CopyToColumns(TKERows.Row(i, 0), TKEField, i);
    CopyToColumns(DissipationRows.Row(i, 0), DissipationField, i);
  });
}

}  // namespace

bool TurbulenceFromHost() { return NestingActive && RegriddedNesting.fDataOrigin == fQuorvel; }

void AllocateTurbulence() {
  AllocateTurbulenceSources();
  AllocateTurbulenceLimits();
  WindSeen = {};
}

void InitTurbulence3D() {
  for (auto* field : {&TKEField, &DissipationField, &Deformation, &StrainRate, &RotationRate}) field->Fill(0);
  WindRevision.Raise();
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k) {
        TKEField(i, j, k) = AirCell(i, j, k) * TKE1D[k];
        DissipationField(i, j, k) = AirCell(i, j, k) * Eps1D[k];
      }
}

void CalcTurbulence3D(double dt) {
  BeginUpdate();
  AdvanceFields(dt);
  EndUpdate();
}

void UpdateTurbulence(double span, SettledTurbulence limits) {
  BeginUpdate();
  AdvanceInSteps(span, StableStep, [=](double dt) {
    AdvanceColumn(dt);
    AdvanceFields(dt);
    const bool settled = MaxDeltaE < limits.E && MaxDeltaEps < limits.eps;
    return !settled && MaxDeltaE < Infinite;
  });
  EndUpdate();
}

}  // namespace quorvel
