#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "kernel/atmosphere/flow/Deformation.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/atmosphere/turbulence/TurbulenceLimits.h"
#include "kernel/atmosphere/turbulence/TurbulenceSources.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// A world of one temperature and one state of turbulence.
class Turbulence : public testing::Test {
 protected:
  Turbulence() { EmptyWorld(12, 12, 10, 2); }
  ~Turbulence() override { NestingActive = false, RegriddedNesting.fDataOrigin = fQuorvel; }

  void Start(double E, double eps) {
    for (int k = 0; k <= NZ1D; ++k) T1D[k] = 293, TKE1D[k] = E, Eps1D[k] = eps, Km1D[k] = CMu * E * E / eps;
    IndoorTemp = SoilTempUpper = 293;
    InitTemperature3D();
    CalcReferenceTProfile();
    InitTurbulence3D();
    CopyExchange1DTo3D();
    CalcDeformation();
  }

  // What a column adds to the transport.
  std::vector<double> Sources(int i, int j, void (*add)(int, const SliceTerms&)) {
    PrepareTurbulenceSources();
    RowField terms;
    terms.Allocate(1);
    add(i, {terms.Row(0, 0), terms.Row(1, 0)});
    std::vector<double> source(NZ + 1);
    for (int k = 1; k < NZ; ++k) source[k] = terms(0, j, k);
    return source;
  }
};

// Without anything that produces turbulence it decays as the two equations say: dE/dt = -eps, deps/dt = -1.92·eps²/E.
TEST_F(Turbulence, Decays) {
  Start(1, 0.1);
  LBCTypeTKE = 1;
  double E = 1, eps = 0.1;
  for (int step = 0; step < 20; ++step) {
    for (int k = 0; k <= NZ1D; ++k) TKE1D[k] = E, Eps1D[k] = eps;  // the air above decays alike
    CalcTurbulence3D(0.05);
    eps /= 1 + 0.05 * 1.92 * eps / E;
    E -= 0.05 * eps;
  }
  EXPECT_NEAR(TKEField(6, 6, 5), E, 1e-3);
  EXPECT_NEAR(DissipationField(6, 6, 5), eps, 1e-4);
}

// Shear by model version, buoyancy only in unstable air.
TEST_F(Turbulence, Production) {
  struct Case {
    tTurbulenceModel version;
    double gradient;  // of the temperature, K/m
    double E, eps;    // production of E, of dissipation per eps/E
  };
  const double shear = 0.3 * 0.2, strain = 0.3 * 0.3, Km = 1.1;
  const double buoyancy = 9.807 / 293 * 1.35 * Km * 0.01;
  for (const Case& c : {Case{fMellorYamada, 0, strain, 1.44 * strain}, Case{fKatoLaunder, 0, shear, 1.44 * shear},
                        Case{fLopez, 0, shear, 1.44 * strain}, Case{fSorvane, 0.01, shear, 1.44 * strain},
                        Case{fSorvane, -0.01, shear + buoyancy / Km, 1.44 * (strain + buoyancy / Km)}}) {
    TurbModelVersion = c.version;
    Start(1, 0.1);
    Kh1D.assign(Kh1D.size(), 1.35 * Km);
    CopyExchange1DTo3D();
    StrainRate.Fill(0.3), RotationRate.Fill(0.2);
    for (int k = 0; k <= NZ; ++k) PotTemp(6, 6, k) = 293 + c.gradient * ZLevel[k];
    EXPECT_NEAR(Sources(6, 6, AddSourcesOfE)[5], Km * c.E - 0.1, 1e-8);
    EXPECT_NEAR(Sources(6, 6, AddSourcesOfEps)[5], 0.1 * Km * c.eps, 1e-8);
  }
}

// Of wall and ground only the stronger one acts. A wall 1 m away with u* = 0.5 m/s wants E = u*²/0.3312 and the
// dissipation u*³/(0.4·1 m).
TEST_F(Turbulence, StrongestSurface) {
  AddBuilding({7, 9, 4, 8}, 3);
  AddBrickWalls();
  SetWind(Wind{0, 5, 0});
  Start(0.1, 0.01);
  for (auto* field : {&StrainRate, &RotationRate}) field->Fill(0);
  for (TBuildingWall& wall : WallElements) wall.Km = 0.05;
  KmVert(6, 6, 0) = 0.001;
  const double rate = 0.05 / (1 * 2), wallE = 0.25 / 0.3312, wallEps = 0.125 / 0.4;
  EXPECT_NEAR(Sources(6, 6, AddSourcesOfE)[1], rate * (wallE - 0.1) - 0.01, 3e-9);
  EXPECT_NEAR(Sources(6, 6, AddSourcesOfEps)[1], rate / 1.3 * (wallEps - 0.01), 1e-9);
}

// A slab that lies on the ground is as rough as the ground.
TEST_F(Turbulence, SlabOnTheGround) {
  SingleWallZ(6, 6, 1) = 1, WallDBIndexZ(6, 6, 1) = 0, HasSingleWalls = true;
  AddBrickWalls();
  SetWind(Wind{0, 5, 0});
  Start(0.1, 0.01);
  for (auto* field : {&StrainRate, &RotationRate}) field->Fill(0);
  WallElements[WallElementIndexZ(6, 6, 1)].Km = 1, KmVert(6, 6, 0) = 0.05;
  EXPECT_NEAR(Sources(6, 6, AddSourcesOfE)[1], 0.05 / (1 * 2) * (0.25 / 0.3312 - 0.1) - 0.01, 1e-9);
}

// Leaves turn wind into turbulence and destroy what is there.
TEST_F(Turbulence, Leaves) {
  AddTree({6, 6, 6, 6}, 4, 6, 1.5);
  SetWind(Wind{3, 4, 0});
  Start(1, 0.1);
  for (auto* field : {&StrainRate, &RotationRate}) field->Fill(0);
  const double drag = 0.2 * 1.5 * 5;
  EXPECT_NEAR(Sources(6, 6, AddSourcesOfE)[5], drag * 25 - 4 * drag * 1 - 0.1, 4e-6);
  EXPECT_NEAR(Sources(6, 6, AddSourcesOfEps)[5], 1.5 * 0.1 * drag * 25 - 6 * drag * 0.1, 1e-7);
  EXPECT_NEAR(Sources(6, 7, AddSourcesOfE)[5], -0.1, 1e-8);

  LADField.Fill(0), LeafRevision.Raise();  // autumn, in the same wind
  EXPECT_NEAR(Sources(6, 6, AddSourcesOfE)[5], -0.1, 1e-8);
}

// What a limit holds has come to rest, however hard it is pushed: the dissipation at E, and at the ground.
TEST_F(Turbulence, LimitsHoldTheDissipation) {
  AddTerrain({6, 6, 6, 6}, 2);
  Start(4, 0.1);
  PrepareTurbulenceSources(), FindGroundLimits();
  const struct {
    int k;
    float change, eps, counted;
  } cases[] = {
      {5, 1, 1.1F, 1}, {6, 6, 3.999F, 0}, {7, -1, 0.16F * 8 / (0.4F * 13), -1}, {3, 0.5F, 0.16F * 8 / 0.4F, 0}};
  RowField changes;
  changes.Allocate(0);
  for (const auto& [k, change, eps, counted] : cases) {
    changes(0, 6, k) = change;
    TakeRowOfEps(6, k, changes.Row(0, k));
    EXPECT_FLOAT_EQ(DissipationRows(6, 6, k), eps) << k;
    EXPECT_EQ(changes(0, 6, k), counted) << k;
  }
  changes(0, 6, 8) = std::nanf("");
  TakeRowOfEps(6, 8, changes.Row(0, 8));
  EXPECT_TRUE(std::isnan(changes(0, 6, 8)));
}

// In a nesting of a weather model, which knows no turbulence, that of the column flows in.
TEST_F(Turbulence, InflowInForeignNesting) {
  Start(1, 0.1);
  SetInflowOutflowBorders(3, 0);
  LBCTypeTKE = 4, NestingActive = true, RegriddedNesting.fDataOrigin = fWRF;
  for (int k = 0; k <= NZ1D; ++k) TKE1D[k] = 2, Eps1D[k] = 0.3;
  CalcTurbulence3D(0.05);
  EXPECT_EQ(TKEField(1, 6, 5), 2);
  EXPECT_EQ(DissipationField(1, 6, 5), 0.3F);
}

// A street with a tree in a gusty wind: turbulence and dissipation stay within their limits in every cell.
TEST_F(Turbulence, StaysPositive) {
  AddBuilding({4, 5, 3, 9}, 4), AddBuilding({8, 9, 3, 9}, 5);
  AddTree({6, 7, 6, 6}, 2, 4, 2);
  AddBrickWalls();
  SetWind([](double x, double y, double z) {
    return Wind{3 + std::sin(x / 4), 2 * std::cos(y / 3) + 0.2 * z, std::sin((x + y + z) / 4)};
  });
  Start(0.05, 0.02);
  for (int step = 0; step < 30; ++step) {
    UpdateTurbulence(1);
    UpdateExchange3D();
  }
  UpdateTurbulence(1000);
  EXPECT_LT(MaxDeltaEps, 1e-5);  // also beside the walls, which want more dissipation than there is energy
  for (int i = 2; i < NX; ++i)
    for (int j = 2; j < NY; ++j)
      for (int k = 1; k < NZ; ++k) {
        EXPECT_GE(TKEField(i, j, k), 0);
        EXPECT_GE(DissipationField(i, j, k), 0);
        EXPECT_LE(DissipationField(i, j, k), TKEField(i, j, k));
        EXPECT_LT(TKEField(i, j, k), 10);
      }
}

}  // namespace
}  // namespace quorvel
