#include "kernel/atmosphere/Turbulence.h"

#include <gtest/gtest.h>

#include <cmath>

#include "kernel/atmosphere/AirFields.h"
#include "kernel/atmosphere/Column1D.h"
#include "kernel/atmosphere/Deformation.h"
#include "kernel/atmosphere/Exchange.h"
#include "kernel/atmosphere/FlowFields.h"
#include "kernel/atmosphere/SurfaceLayer.h"
#include "kernel/atmosphere/Temperature.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/surfaces/BuildingWall.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Air of one temperature and one state of turbulence, at rest.
void StillAir(double E, double eps) {
  for (int k = 0; k <= NZ1D; ++k) T1D[k] = 293, TKE1D[k] = E, Eps1D[k] = eps, Km1D[k] = CMu * E * E / eps;
  Temp2500m = IndoorTemp = SoilTempUpper = 293;
  InitTemperature3D();
  CalcReferenceTProfile();
  InitTurbulence3D();
  CopyExchange1DTo3D();
}

// Without anything that produces turbulence it decays as the two equations say: dE/dt = -eps, deps/dt = -1.92·eps²/E.
TEST(Turbulence, Decay) {
  EmptyWorld(8, 8, 8, 2);
  StillAir(1, 0.1);
  LBCTypeTKE = 1;
  double E = 1, eps = 0.1;
  for (int step = 0; step < 20; ++step) {
    for (int k = 0; k <= NZ1D; ++k) TKE1D[k] = E, Eps1D[k] = eps;  // the air above decays alike
    CalcTurbulence3D(0.05);
    eps /= 1 + 0.05 * 1.92 * eps / E;
    E -= 0.05 * eps;
  }
  EXPECT_NEAR(TKEField(4, 4, 4), E, 1e-3);
  EXPECT_NEAR(DissipationField(4, 4, 4), eps, 1e-4);
}

}  // namespace
}  // namespace quorvel
