#include "kernel/atmosphere/flow/Deformation.h"

#include <cmath>

#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/SurfaceLayer.h"

namespace quorvel {

namespace {

double Square(double x) { return x * x; }

// Gradient of a velocity across a cell with a closed face: the logarithmic profile half a cell from the wall.
double WallGradient(double cellSize, double velocity, double z0) {
  return CalcLogLawGradient(cellSize / 2, velocity, z0);
}

// Gradient between the two faces of a cell, from the values before, in and behind it.
double FaceGradient(double before, double here, double behind, double reciprocalSize) {
  return ((behind + here) / 2 - (here + before) / 2) * reciprocalSize;
}

// Of two gradients. The wall law gives the size of one but not its sign, so beside a closed face the product of the two
// is left out.
double SquareOfSum(double a, double b, bool open) { return open ? Square(a + b) : Square(a) + Square(b); }

void DeformationOfCell(int i, int j, int k) {
  const bool openX = FaceOpenX(i, j, k) && FaceOpenX(i + 1, j, k);
  const bool openY = FaceOpenY(i, j, k) && FaceOpenY(i, j + 1, k);
  const bool openZ = FaceOpenZ(i, j, k) && FaceOpenZ(i, j, k + 1) && k > 1;  // the ground is always a wall

  const auto alongX = [&](const Field3<double>& wind) {
    return openX ? FaceGradient(wind(i - 1, j, k), wind(i, j, k), wind(i + 1, j, k), RDX[i])
                 : WallGradient(DX[i], wind(i, j, k), WallZ0);
  };
  const auto alongY = [&](const Field3<double>& wind) {
    return openY ? FaceGradient(wind(i, j - 1, k), wind(i, j, k), wind(i, j + 1, k), RDY[j])
                 : WallGradient(DY[j], wind(i, j, k), WallZ0);
  };
  const auto alongZ = [&](const Field3<double>& wind) {
    return openZ ? FaceGradient(wind(i, j, k - 1), wind(i, j, k), wind(i, j, k + 1), RDZ[k])
                 : WallGradient(DZ[k], wind(i, j, k), RoofZ0);
  };

  const double dudx = (UFace(i + 1, j, k) - UFace(i, j, k)) * RDX[i];
  const double dvdy = (VFace(i, j + 1, k) - VFace(i, j, k)) * RDY[j];
  const double dwdz = (WFace(i, j, k + 1) - WFace(i, j, k)) * RDZ[k];
  const double dvdx = alongX(VWind), dwdx = alongX(WWind);
  const double dudy = alongY(UWind), dwdy = alongY(WWind);
  const double dudz = alongZ(UWind), dvdz = alongZ(VWind);

  const double stretching = 2 * (Square(dudx) + Square(dvdy) + Square(dwdz));
  const bool openXY = openX && openY, openXZ = openX && openZ, openYZ = openY && openZ;
  const double rotation =
      SquareOfSum(dudy, -dvdx, openXY) + SquareOfSum(dwdx, -dudz, openXZ) + SquareOfSum(dwdy, -dvdz, openYZ);

  Deformation(i, j, k) =
      stretching + SquareOfSum(dudy, dvdx, openXY) + SquareOfSum(dwdx, dudz, openXZ) + SquareOfSum(dwdy, dvdz, openYZ);
  StrainRate(i, j, k) = std::sqrt(Deformation(i, j, k));
  RotationRate(i, j, k) = std::sqrt(TurbModelVersion == fSorvane ? stretching + rotation : rotation);
}

}  // namespace

void CalcDeformation() {
  ParallelFor(2, NX - 1, [](int i) {
    for (int j = 2; j <= NY - 1; ++j)
      for (int k = 1; k <= NZ - 1; ++k) DeformationOfCell(i, j, k);
  });
  WindRevision.Raise();
}

}  // namespace quorvel
