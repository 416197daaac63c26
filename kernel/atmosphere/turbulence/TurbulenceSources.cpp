#include "kernel/atmosphere/turbulence/TurbulenceSources.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "common/system/Hypot.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/atmosphere/turbulence/TurbulenceLimits.h"
#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Prefetch.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/numerics/transport/FaceRows.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/WallFaces.h"

namespace quorvel {

RowField TKERows, DissipationRows;

namespace {

// A wall or the ground beside a cell draws its turbulence towards the value that belongs to the wind along the surface.
struct Surface {
  int element;             // in WallElements; Missing for the ground
  int j;                   // of the cell
  double distance, width;  // m
  double speed;            // along the surface, m/s
};
struct SurfaceTerm {
  int place;   // of the cell in its slice
  float rate;  // 1/s
  float E, eps;
};

struct LeafTerm {
  int place;
  float drag;        // 1/s
  float production;  // m²/s³
};

// What only some cells of a slice have.
struct SparseTerms {
  std::vector<Surface> surfaces;
  std::vector<SurfaceTerm> surfaceTerms;  // one for each
  std::vector<LeafTerm> leaves;
};
std::vector<SparseTerms> SparseOfSlice;

Field2<double> SpeedAtGround;       // m/s
RowField StrainForE, StrainForEps;  // shear production per Km, 1/s²
RowField ShearProduction;           // of E, m²/s³
RowField OtherProduction;           // of E by buoyancy and by leaves
RowField EpsProduction;             // of dissipation by all three, as a multiple of eps/E
Revision::Seen WindSeen, LeavesSeen;

int PlaceInSlice(int j, int k) { return static_cast<int>(k * RowLength()) + j; }
// The places from the first to behind the last of these cover the inner cells of a slice, in whole vectors.
int FirstPlace() { return PlaceInSlice(FirstInner, 1); }
int EndOfPlaces() { return PlaceInSlice(EndOfInner(), NZ - 1); }

float* SliceOfThisThread() {
  thread_local RowField slice;
  slice.Allocate(0);
  return slice.Row(0, 0);
}

// --- With a new wind -------------------------------------------------------------------------------------------------

void SetStrain(int i) {
  float *strain = StrainForE.Row(i, 0), *forEps = StrainForEps.Row(i, 0), *rotation = SliceOfThisThread();
  CopyToRows(StrainRate, i, strain), CopyToRows(RotationRate, i, rotation);
  const float* factorOfE = TurbModelVersion == fMellorYamada ? strain : rotation;
  const float* factorOfEps = TurbModelVersion == fKatoLaunder ? rotation : strain;
  for (int n = FirstPlace(), end = EndOfPlaces(); n < end; n += Lanes) {
    Store(forEps + n, float(C1Eps) * Load(strain + n) * Load(factorOfEps + n));
    Store(strain + n, Load(strain + n) * Load(factorOfE + n));
  }
}

void ListLeaves(int i, int j, SparseTerms& sparse) {
  for (int k = 1; k < NZ; ++k) {
    if (LADField(i, j, k) <= 0) continue;
    const double speed = WindSpeedAtCell(i, j, k);
    const double drag = PlantDragCoef * LADField(i, j, k) * speed;
    sparse.leaves.push_back({PlaceInSlice(j, k), float(drag), float(drag * speed * speed)});
  }
}

void ListSurfaces(int i, int j, SparseTerms& sparse) {
  const auto add = [&](int k, const Surface& surface) {
    sparse.surfaces.push_back(surface);
    sparse.surfaceTerms.push_back({PlaceInSlice(j, k), 0, 0, 0});
  };
  for (const auto& [element, k, axis, distance, width] : WallFacesOfColumn(i, j)) {
    const double u = UWind(i, j, k), v = VWind(i, j, k), w = WWind(i, j, k);
    add(k, {element, j, distance, width, Hypot2D(axis == X ? v : u, axis == Z ? v : w)});
  }
  ForEachCellOnTerrain(i, j, [&](int k) {
    add(k, {Missing, j, DistZMinus(i, j, k), DZ[k], Hypot2D(UWind(i, j, k), VWind(i, j, k))});
  });
}

void TakeNewWind(int i) {
  SetStrain(i);
  SparseTerms& sparse = SparseOfSlice[i];
  sparse.surfaces.clear(), sparse.surfaceTerms.clear(), sparse.leaves.clear();
  for (int j = 2; j < NY; ++j) {
    SpeedAtGround(i, j) = Hypot2D(UWind(i, j, 1), VWind(i, j, 1));
    if (LeafColumn(i, j)) ListLeaves(i, j, sparse);
    ListSurfaces(i, j, sparse);
  }
}

// --- For every update ------------------------------------------------------------------------------------------------

// ε·z at a surface, from the friction velocity.
double CalcWallEpsZ(double uStar) { return uStar * uStar * uStar / KappaVK; }

void SetSurfaceValues(int i) {
  const double distance = DZ[1] / 2;
  const float* Km = Faces.Km.Row(i, 0);
  float *E = TKERows.Row(i, 0), *eps = DissipationRows.Row(i, 0);
  for (int j = 2; j < NY; ++j) {
    const double uStar = std::sqrt(Km[j] * SpeedAtGround(i, j) / distance);
    E[j] = float(CalcWallTke(uStar));
    eps[j] = BelowCeiling(float(CalcWallEpsZ(uStar) / distance), E[j]);
  }
}

void SetSurfaceTerms(int i) {
  SparseTerms& sparse = SparseOfSlice[i];
  for (std::size_t n = 0; n < sparse.surfaces.size(); ++n) {
    const int coming = sparse.surfaces[std::min(n + 16, sparse.surfaces.size() - 1)].element;
    if (coming != Missing) Prefetch(&WallElements[coming].Km);
    const auto& [element, j, distance, width, speed] = sparse.surfaces[n];
    const double Km = element == Missing ? Faces.Km(i, j, 0) : WallElements[element].Km;
    const double uStar = CalcUStarFromK(Km, distance, speed, 0);
    SurfaceTerm& term = sparse.surfaceTerms[n];
    term.rate = float(Km / (distance * width));
    term.E = float(CalcWallTke(uStar)), term.eps = float(CalcWallEpsZ(uStar) / distance);
  }
}

// Buoyancy produces only in unstable air. Its gradient is the mean of those at the two faces, none at a closed one.
void SetProduction(int i) {
  float* T = SliceOfThisThread();
  CopyToRows(PotTemp, i, T, TRefProfile[1]);
  const float *Km = Faces.Km.Row(i, 0), *forE = StrainForE.Row(i, 0), *forEps = StrainForEps.Row(i, 0);
  const std::uint8_t* passages = Faces.passages.Row(i, 0);
  float *shear = ShearProduction.Row(i, 0), *other = OtherProduction.Row(i, 0), *eps = EpsProduction.Row(i, 0);
  const int up = static_cast<int>(RowLength());
  for (int k = 1; k < NZ; ++k) {
    const float perRise = float(-BuoyancyProdFactor * Gravity / TRefProfile[k] * KhPerKm * RDZ[k] / 2);
    const auto riseTo = [=](int n) {
      return (Load(passages + n) & FaceRows::Open(Z)) != 0 ? Load(T + n) - Load(T + n - up) : Floats{};
    };
    for (int n = PlaceInSlice(FirstInner, k); n < PlaceInSlice(NY, k); n += Lanes) {
      const Floats exchange = Load(Km + n), buoyancy = PositivePart(perRise * exchange * (riseTo(n) + riseTo(n + up)));
      Store(shear + n, exchange * Load(forE + n));
      Store(other + n, buoyancy);
      Store(eps + n, exchange * Load(forEps + n) + float(C3Eps) * buoyancy);
    }
  }
  for (const LeafTerm& leaf : SparseOfSlice[i].leaves)
    other[leaf.place] += leaf.production, eps[leaf.place] += 1.5F * leaf.production;
}

// --- In every step ---------------------------------------------------------------------------------------------------

// Only the strongest surface of a cell acts, and only as a source.
void AddStrongestSurface(int i, float* source, float perSigma, float SurfaceTerm::*atSurface, const float* value) {
  for (const SurfaceTerm& term : SparseOfSlice[i].surfaceTerms)
    source[term.place] = std::max(source[term.place], perSigma * term.rate * (term.*atSurface - value[term.place]));
}

void AddLossToLeaves(int i, float* source, float factor, const float* value) {
  for (const LeafTerm& leaf : SparseOfSlice[i].leaves) source[leaf.place] -= factor * leaf.drag * value[leaf.place];
}

}  // namespace

void AllocateTurbulenceSources() {
  for (RowField* field :
       {&TKERows, &DissipationRows, &StrainForE, &StrainForEps, &ShearProduction, &OtherProduction, &EpsProduction})
    field->Allocate();
  SpeedAtGround.Resize(NX + 1, NY + 1);
  SparseOfSlice.resize(NX + 1);
  WindSeen = LeavesSeen = {};
}

void PrepareTurbulenceSources() {
  RenewFaceRows();
  const bool newWind = WindSeen.CatchUp(WindRevision), newLeaves = LeavesSeen.CatchUp(LeafRevision);
  ParallelFor(1, NX, [=](int i) {
    CopyToRows(TKEField, i, TKERows.Row(i, 0)), CopyToRows(DissipationField, i, DissipationRows.Row(i, 0));
    if (i == 1 || i == NX) return;
    if (newWind || newLeaves) TakeNewWind(i);
    SetSurfaceValues(i);
    SetSurfaceTerms(i);
    SetProduction(i);
  });
}

void AddSourcesOfE(int i, const SliceTerms& terms) {
  const float *E = TKERows.Row(i, 0), *eps = DissipationRows.Row(i, 0);
  const float *shear = ShearProduction.Row(i, 0), *other = OtherProduction.Row(i, 0);
  float* source = terms.source;
  AddStrongestSurface(i, source, float(1 / SigmaE1D), &SurfaceTerm::E, E);
  const int first = FirstPlace(), end = EndOfPlaces();
#pragma omp simd
  for (int n = first; n < end; ++n) {
    const float loss = eps[n] < E[n] + shear[n] + 0.01F ? eps[n] : E[n] - shear[n] - 0.01F;
    source[n] += shear[n] + other[n] - loss;
  }
  AddLossToLeaves(i, source, 4, E);
}

void AddSourcesOfEps(int i, const SliceTerms& terms) {
  const float *E = TKERows.Row(i, 0), *eps = DissipationRows.Row(i, 0), *production = EpsProduction.Row(i, 0);
  float *source = terms.source, *rate = terms.rate;
  AddStrongestSurface(i, source, float(1 / SigmaEps1D), &SurfaceTerm::eps, eps);
  const int first = FirstPlace(), end = EndOfPlaces();
#pragma omp simd
  for (int n = first; n < end; ++n) {
    const float perTime = eps[n] / (E[n] + float(MinValue));
    source[n] += perTime * production[n];
    rate[n] = -float(C2Eps) * perTime;
  }
  AddLossToLeaves(i, source, 6, eps);
}

}  // namespace quorvel
