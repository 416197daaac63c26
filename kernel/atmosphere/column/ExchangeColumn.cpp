#include <algorithm>
#include <cmath>

#include "common/system/Hypot.h"
#include "kernel/atmosphere/column/WindColumn.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/LargestChange.h"
#include "kernel/numerics/SurfaceLayer.h"

namespace quorvel {

namespace {

constexpr double LongestMixingLength = 100;  // m, far above the ground

// Temperature at the face between two levels.
double FaceTemperature(int below, int above) {
  return (DZ[below] * T1D[above] + DZ[above] * T1D[below]) / (DZ[below] + DZ[above]);
}

void CalcRichardson1D() {
  for (int k = 1; k < NZ1D; ++k) {
    const double below = k > 1 ? FaceTemperature(k - 1, k) : T1D[1];
    const double dTdz = (FaceTemperature(k, k + 1) - below) / DZ[k];
    const double Ri = Gravity / T1D[k] * dTdz / (ShearSquared1D(k) + MinValue);
    Ri1D[k] = std::abs(Ri) < 0.001 ? 0 : Ri;
  }
}

// The mixing length and the limit that it sets to Km1D.
void CalcKm1DMixingLength() {
  CalcRichardson1D();
  for (int k = 1; k < NZ1D; ++k) {
    const double z = ZLevel[k];
    const double length = std::min(KappaVK * (z + ColumnZ0) / (1 + KappaVK * z / LongestMixingLength), KappaVK * z);
    MixingLength1D[k] = length;
    KmLimit1D[k] = 10 * std::max(length * length * std::sqrt(ShearSquared1D(k)), 0.01);
  }
  MixingLength1D[NZ1D] = MixingLength1D[NZ1D - 1];
  KmLimit1D[NZ1D] = KmLimit1D[NZ1D - 1];
  KmLimit1D[0] = CalcKmStabUV(DZ[1] / 2, U1D[1], V1D[1], ColumnZ0, T1D[1], T1D[0]);
}

// Returns the largest change.
double CalcKm1DFromTKE() {
  CalcKm1DMixingLength();
  double largest = 0;
  for (int k = 1; k < NZ1D; ++k) {
    const double Km = std::min(CMu * TKE1D[k] * TKE1D[k] / (Eps1D[k] + MinValue), KmLimit1D[k]);
    largest = std::max(largest, SizeOfChange(Km - Km1D[k]));
    Km1D[k] = Km;
  }
  Km1D[NZ1D] = Km1D[NZ1D - 1];
  Km1D[0] = KmLimit1D[0];
  return largest;
}

}  // namespace

void InitK1DNeutral() {
  for (int k = 1; k <= NZ1D; ++k) {
    Km1D[k] = CalcLogLawKm(ZLevel[k], WindSpeed, ColumnZ0);
    Kh1D[k] = KhPerKm * Km1D[k];
  }
  Km1D[0] = Kh1D[0] = 0.01;
}

double UpdateExchange1D() {
  const double change = CalcKm1DFromTKE();
  CalcKh1D();
  CalcKEps1D();
  CalcKE1D();
  return change;
}

void CalcKh1D() {
  for (int k = 1; k < NZ1D; ++k) Kh1D[k] = std::max(KhPerKm * Km1D[k], KhMin);
  Kh1D[NZ1D] = Kh1D[NZ1D - 1];
  const double speed = Hypot2D(U1D[1], V1D[1]) + 0.001;
  Kh1D[0] = CalcKhStab(DZ[1] / 2, speed, ColumnZ0, T1D[1], T1D[0]);
}

void CalcKE1D() {
  for (int k = 0; k <= NZ1D; ++k) KE1D[k] = Km1D[k] / SigmaE1D;
}

void CalcKEps1D() {
  for (int k = 0; k <= NZ1D; ++k) KEps1D[k] = Km1D[k] / SigmaEps1D;
}

}  // namespace quorvel
