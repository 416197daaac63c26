#include "kernel/atmosphere/turbulence/Turbulence.h"

#include <algorithm>

#include "kernel/atmosphere/AirBorders.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/turbulence/TurbulenceSources.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/lines/RepeatedTransport.h"
#include "kernel/surfaces/buildings/WallFaces.h"

namespace quorvel {

double TurbRelaxFactor = TurbRelaxFactorStart;

namespace {

RepeatedTransport RepeatedE, RepeatedEps;

// Nesting data of a weather model hold no turbulence: the column flows in instead.
int BoundaryType() { return LBCTypeTKE == 4 && !TurbulenceFromHost() ? 2 : LBCTypeTKE; }

void SetLateralBoundary(Field3<double>& field, const std::vector<double>& column,
                        float (tInflowProfile::*nested)(int level) const) {
  if (TurbulenceFromHost())
    SetBordersFromNesting(field, nested, column);
  else
    SetBordersByType(field, BoundaryType(), column);
}

void ClipE(int i, int j) {
  double* E = TKEField.Column(i, j);
  for (int k = 0; k < NZ; ++k)
    if (E[k] < 0) E[k] = 0.001;
}

// Right above the ground the logarithmic law has more dissipation than E lets through. There its mixing length is the
// limit, as in the column; E would grow a hundredfold.
constexpr double GroundLayer = 0.4;  // m
int GroundLevels = 0;                // with their centres in it

void FindGroundLevels() {
  const auto above = std::lower_bound(ZLevel.begin() + 1, ZLevel.begin() + NZ, GroundLayer);
  GroundLevels = static_cast<int>(above - ZLevel.begin()) - 1;
}

// The limit holds the dissipation of these, and of the first air cell over the ground, whatever its height.
int HeldLevels(int i, int j) { return std::max(GroundLevels, TerrainLevel(i, j) + 1); }

// Keeps the dissipation between 0 and E, except at the ground.
void ClipDissipation(int i, int j) {
  const double* E = TKEField.Column(i, j);
  double* eps = DissipationField.Column(i, j);
  for (int k = 0; k < NZ; ++k) {
    if (eps[k] < 0) eps[k] = LeastDissipation(E[k], k);
    if (eps[k] > E[k]) eps[k] = E[k] > DistanceFromCeiling ? E[k] - DistanceFromCeiling : E[k];
  }
  for (int k = 1; k <= GroundLevels; ++k) eps[k] = std::max(eps[k], LeastDissipation(E[k], k));
  ForEachCellOnTerrain(i, j, [&](int k) { eps[k] = std::max(eps[k], DissipationOfLogLaw(E[k], DZ[k] / 2)); });
}

Transport TransportOf(Field3<double>& field, double sigma, const std::vector<double>& column) {
  return {.field = field,
          .exchangeHor = KmHor,
          .exchangeVert = KmVert,
          .exchangeFactor = 1 / sigma,
          .ends = EndsByType(BoundaryType(), column),
          .top = column[NZ],
          .mixingPrepared = true};
}
Transport TransportOfE() { return TransportOf(TKEField, SigmaE1D, TKE1D); }
Transport TransportOfEps() {
  Transport transport = TransportOf(DissipationField, SigmaEps1D, Eps1D);
  transport.ceiling = &TKEField, transport.heldLevels = HeldLevels;
  return transport;
}

// Both take one of the prepared steps, or any other.
void ADI_eps(double dt, bool prepared) {
  const Transport transport = TransportOfEps();
  const LargestChange largest = prepared ? RepeatedEps.Advance(transport, AddSourcesOfEps, ClipDissipation)
                                         : AdvanceTransport(transport, dt, AddSourcesOfEps, ClipDissipation);
  MaxDeltaEps = largest.value;
  MaxDeltaEpsI = largest.i, MaxDeltaEpsJ = largest.j, MaxDeltaEpsK = largest.k;
  WarnOfInstability("dEps/dt", largest);
  SetLateralBoundary(DissipationField, Eps1D, &tInflowProfile::getEpsValue);
}

void ADI_E(double dt, bool prepared) {
  const Transport transport = TransportOfE();
  const LargestChange largest = prepared ? RepeatedE.Advance(transport, AddSourcesOfE, ClipE)
                                         : AdvanceTransport(transport, dt, AddSourcesOfE, ClipE);
  MaxDeltaE = largest.value;
  MaxDeltaEI = largest.i, MaxDeltaEJ = largest.j, MaxDeltaEK = largest.k;
  WarnOfInstability("dE/dt", largest);
  SetLateralBoundary(TKEField, TKE1D, &tInflowProfile::getTKEValue);
}

// Works out what stays the same during the steps of an update.
void PrepareUpdate() {
  FindGroundLevels();
  PrepareTurbulenceSources();
  PrepareMixing(TransportOfE());
}

// The dissipation first, so that E loses what the new one takes.
void AdvanceFields(double dt, bool prepared) {
  ADI_eps(dt, prepared);
  ADI_E(dt, prepared);
}

void AdvanceColumnAndFields(double dt, bool prepared) {
  if (NestingActive) UpdateNestingForcing();
  if (!TurbulenceFromHost()) {
    CalcEps1D(dt);
    CalcE1D(dt);
  }
  AdvanceFields(dt, prepared);
}

}  // namespace

bool TurbulenceFromHost() { return NestingActive && RegriddedNesting.fDataOrigin == fQuorvel; }

void AllocateTurbulence() {
  AllocateTurbulenceSources();
  RepeatedE.Allocate(), RepeatedEps.Allocate();
}

void InitTurbulence3D() {
  for (auto* field : {&TKEField, &DissipationField, &Deformation, &StrainRate, &RotationRate}) field->Fill(0);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k) {
        TKEField(i, j, k) = AirCell(i, j, k) * TKE1D[k];
        DissipationField(i, j, k) = AirCell(i, j, k) * Eps1D[k];
      }
}

void CalcTurbulence3D(double dt) {
  PrepareUpdate();
  AdvanceFields(dt, false);
}

void UpdateTurbulence(double span) {
  PrepareUpdate();
  const double step = CalcStableTimeStep();
  const bool isRepeated = span >= 3 * step;
  if (isRepeated) RepeatedE.Prepare(TransportOfE(), step), RepeatedEps.Prepare(TransportOfEps(), step);
  AdvanceInSteps(span, step, [=](double dt) {
    AdvanceColumnAndFields(dt, isRepeated && dt == step);
    const bool settled = MaxDeltaE < 1e-4 && MaxDeltaEps < 1e-5;
    return !settled && MaxDeltaE < Infinite;
  });
}

}  // namespace quorvel
