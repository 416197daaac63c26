#include "kernel/atmosphere/turbulence/TurbulenceSources.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

#include "common/system/Hypot.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/ColumnDiffusion.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/WallFaces.h"

namespace quorvel {

namespace {

// A wall or the ground beside a cell draws its turbulence towards the value that belongs to the wind along the surface.
struct SurfaceTerm {
  int k;
  double rate;  // 1/s
  double E, eps;
};

Field3<double> ShearProduction;  // of E, m²/s³
Field3<double> OtherProduction;  // of E by buoyancy and by leaves
Field3<double> EpsProduction;    // of dissipation by all three, as a multiple of eps/E
Field3<double> LeafDrag;         // 1/s; only in columns with leaves
Field2<std::uint8_t> HasLeaves;
Field2<std::vector<SurfaceTerm>> SurfaceTerms;

void SetSurfaceValues(int i, int j) {
  const double distance = DZ[1] / 2;
  const double uStar = std::sqrt(KmVert(i, j, 0) * Hypot2D(UWind(i, j, 1), VWind(i, j, 1)) / distance);
  TKEField(i, j, 0) = uStar * uStar / SurfTkeDivisor;
  DissipationField(i, j, 0) = uStar * uStar * uStar / (KappaVK * distance);
}

// Half the rise of the temperature from the level below to each level: the rise from a centre to the face between them.
// None at the ground and through closed faces.
void SetHalfRises(int i, int j, std::vector<double>& rises) {
  const double* T = PotTemp.Column(i, j);
  std::copy_n(FaceOpenZ.Column(i, j), NZ + 1, rises.begin());
  rises[1] = 0;
  for (int k = 2; k <= NZ; ++k) rises[k] *= (T[k] - T[k - 1]) / 2;
}

void ShearAndBuoyancy(int i, int j, const std::vector<double>& halfRises) {
  const double *Km = KmVert.Column(i, j), *Kh = KhVert.Column(i, j);
  const double *strain = StrainRate.Column(i, j), *rotation = RotationRate.Column(i, j);
  const double* forE = TurbModelVersion == fMellorYamada ? strain : rotation;
  const double* forEps = TurbModelVersion == fKatoLaunder ? rotation : strain;
  const double *rise = halfRises.data(), *reference = TRefProfile.data(), *perSize = RDZ.data();
  double *shear = ShearProduction.Column(i, j), *other = OtherProduction.Column(i, j);
  double* eps = EpsProduction.Column(i, j);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const double buoyancy = -(Gravity / reference[k]) * Kh[k] * (rise[k] + rise[k + 1]) * perSize[k];
    const double unstable = BuoyancyProdFactor * MaxOfTwo(0, static_cast<float>(buoyancy));
    shear[k] = Km[k] * strain[k] * forE[k];
    other[k] = unstable;
    eps[k] = C1Eps * Km[k] * strain[k] * forEps[k] + C3Eps * unstable;
  }
}

void Leaves(int i, int j) {
  const double* LAD = LADField.Column(i, j);
  HasLeaves(i, j) = std::any_of(LAD + 1, LAD + NZ, [](double density) { return density > 0; });
  if (!HasLeaves(i, j)) return;
  const double *u = UWind.Column(i, j), *v = VWind.Column(i, j), *w = WWind.Column(i, j);
  double *leafDrag = LeafDrag.Column(i, j), *other = OtherProduction.Column(i, j), *eps = EpsProduction.Column(i, j);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const double speed = Hypot3D(u[k], v[k], w[k]), drag = LAD[k] > 0 ? PlantDragCoef * LAD[k] * speed : 0;
    const double production = drag * speed * speed;
    leafDrag[k] = drag;
    other[k] += production;
    eps[k] += 1.5 * production;
  }
}

// E and ε·z at a surface, from the friction velocity.
double CalcWallTke(double uStar) { return uStar * uStar / SurfTkeDivisor; }
double CalcWallEpsZ(double uStar) { return uStar * uStar * uStar / KappaVK; }

SurfaceTerm TermOf(int k, double distance, double width, double u, double v, double Km) {
  const double uStar = CalcUStarFromK(Km, distance, u, v);
  return {k, Km / (distance * width), CalcWallTke(uStar), CalcWallEpsZ(uStar) / distance};
}

void WallsAndGround(int i, int j) {
  auto& terms = SurfaceTerms(i, j);
  terms.clear();
  for (const auto& [element, k, axis, distance, width] : WallFacesOfColumn(i, j)) {
    if (element == WallElementIndexZ(i, j, k) && IsTerrainCell(i, j, k - 1)) continue;  // a slab on the ground
    const double u = UWind(i, j, k), v = VWind(i, j, k), w = WWind(i, j, k);
    terms.push_back(TermOf(k, distance, width, axis == 0 ? v : u, axis == 2 ? v : w, WallElements[element].Km));
  }
  ForEachCellOnTerrain(i, j, [&](int k) {
    terms.push_back(TermOf(k, DistZMinus(i, j, k), DZ[k], UWind(i, j, k), VWind(i, j, k), KmVert(i, j, 0)));
  });
}

// Only the strongest surface of a cell acts, and only as a source.
void AddStrongestSurface(int i, int j, double* source, double perSigma, double SurfaceTerm::*atSurface,
                         const double* value) {
  for (const SurfaceTerm& term : SurfaceTerms(i, j))
    source[term.k] = std::max(source[term.k], perSigma * term.rate * (term.*atSurface - value[term.k]));
}

void AddLossToLeaves(int i, int j, double* source, double factor, const double* value) {
  if (!HasLeaves(i, j)) return;
  const double* drag = LeafDrag.Column(i, j);
  for (int k = 1; k < NZ; ++k) source[k] -= factor * drag[k] * value[k];
}

}  // namespace

void AllocateTurbulenceSources() {
  const int ni = NXAlloc + 1, nj = NYAlloc + 1, nk = NZAlloc + 1;
  for (auto* field : {&ShearProduction, &OtherProduction, &EpsProduction, &LeafDrag}) field->Resize(ni, nj, nk);
  HasLeaves.Resize(ni, nj);
  SurfaceTerms.Resize(ni, nj);
}

void PrepareTurbulenceSources() {
  ParallelFor(2, NX - 1, [](int i) {
    std::vector<double> halfRises(NZ + 1);
    for (int j = 2; j < NY; ++j) {
      SetSurfaceValues(i, j);
      SetHalfRises(i, j, halfRises);
      ShearAndBuoyancy(i, j, halfRises);
      Leaves(i, j);
      WallsAndGround(i, j);
    }
  });
}

void AddSourcesOfE(int i, int j, const TransportTerms& terms) {
  const double *E = TKEField.Column(i, j), *eps = DissipationField.Column(i, j);
  const double *shear = ShearProduction.Column(i, j), *other = OtherProduction.Column(i, j);
  AddStrongestSurface(i, j, terms.source, 1 / SigmaE1D, &SurfaceTerm::E, E);
  for (int k = 1; k < NZ; ++k) {
    const double loss = eps[k] < E[k] + shear[k] + 0.01 ? eps[k] : E[k] - shear[k] - 0.01;
    terms.source[k] += shear[k] + other[k] - loss;
  }
  AddLossToLeaves(i, j, terms.source, 4, E);
}

void AddSourcesOfEps(int i, int j, const TransportTerms& terms) {
  const double *E = TKEField.Column(i, j), *eps = DissipationField.Column(i, j);
  const double* production = EpsProduction.Column(i, j);
  AddStrongestSurface(i, j, terms.source, 1 / SigmaEps1D, &SurfaceTerm::eps, eps);
  for (int k = 1; k < NZ; ++k) {
    const double rate = eps[k] / (E[k] + MinValue);
    terms.source[k] += rate * production[k];
    terms.rate[k] -= C2Eps * rate;
  }
  AddLossToLeaves(i, j, terms.source, 6, eps);
}

}  // namespace quorvel
