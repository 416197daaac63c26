#include <gtest/gtest.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/setup/Gridding.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/PollutantWorld.h"

namespace quorvel {
namespace {

struct PollutantTransport : testing::Test {
  PollutantTransport() { EmptyWorld(16, 12, 10, 2); }
  ~PollutantTransport() { SetInflowOutflowBorders(1, 1); }

  static void MixAir(double K) {
    for (auto* field : {&KmVert, &KmHor, &KhVert}) field->Fill(K);
    AeroResistance.Fill(20), StomataRes.Fill(200);
  }
  static void Run(int steps, double dt) {
    for (int step = 0; step < steps; ++step) UpdatePollutants(dt);
  }

  // µg of a species in the air and on all surfaces. No leaves stand on the ground or on a roof here.
  static double MassInAir(int s) {
    double mass = 0;
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int k = 1; k <= NZ; ++k) mass += PollutantConc[s](i, j, k) * AirDensity * DX[i] * DY[j] * DZ[k];
    return mass;
  }
  static double MassOnSurfaces(int s) {
    double mass = 0;
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int k = 1; k <= NZ; ++k) {
          const double leaves = LADField(i, j, k) * DZ[k];
          mass += MassDeposed[s](i, j, k) * (leaves > 0 ? leaves : 1) * DX[i] * DY[j];
        }
    return mass;
  }
};

// In a closed yard with a hill, a house, a tree, a canopy and levels of different heights.
TEST_F(PollutantTransport, EmissionsAreInTheAirOrOnSurfaces) {
  for (int k = 1; k <= NZ; ++k) {
    DZ[k] = k <= 4 ? 0.5 : 2, RDZ[k] = 1 / DZ[k];
    ZFace[k] = ZFace[k - 1] + DZ[k], ZLevel[k] = ZFace[k] - DZ[k] / 2;
  }
  for (const Block& wall : {Block{1, 3, 1, 12}, {14, 16, 1, 12}, {1, 16, 1, 3}, {1, 16, 10, 12}}) AddBuilding(wall, NZ);
  AddBuilding({5, 13, 4, 9}, 0), AddTerrain({5, 6, 4, 9}, 2), AddBuilding({11, 12, 4, 6}, 3);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) SetBuildingCell(i, j, NZ);
  SingleWallZ(7, 8, 4) = 1, WallDBIndexZ(7, 8, 4) = 0, HasSingleWalls = true;
  AddBrickWalls();
  AddTree({8, 9, 6, 7}, 4, 6, 1);
  CalcCellFaceDistances();
  DefineGround({Loam()});
  AddSource(SteadySource("0000S1", 1, 6, 1000), 7, 7);
  MultiplePollutants = true;
  StartPollutants();
  MixAir(0.5);
  Blow(0, 0);
  SettlingVelocity[SpPMCoarse] = 0.2;  // big flakes
  Run(60, 2);
  for (const int s : {SpUser, SpNO2, SpO3, SpPMCoarse}) {
    EXPECT_NEAR(MassInAir(s) + MassOnSurfaces(s), 1000 * 120, 1) << s;
    EXPECT_GT(MassOnSurfaces(s), 1) << s;
  }
  for (const int i : {5, 9}) EXPECT_GT(MassDeposed[SpPMCoarse](i, 4, 0), 0) << i;  // hill and plain
  EXPECT_EQ(MassDeposed[SpPMCoarse](11, 5, 0), 0);
  EXPECT_GT(MassDeposed[SpPMCoarse](7, 8, 4), 0);  // canopy
}

// Once the plume is steady, what passes any plane behind the source is what the source gives off.
TEST_F(PollutantTransport, EmissionsLeaveWithTheWind) {
  UserPollutantType = "CO";  // next to nothing of it is deposited
  AddSource(SteadySource("0000S1", 1, 9, 1000), 5, 6);
  StartPollutants();
  MixAir(0.05);
  Blow(1, 0);
  Run(120, 1);
  const auto fluxThrough = [](int i) {
    const Field3<double>& C = PollutantConc[1];
    double flux = 0;
    for (int j = 2; j < NY; ++j)
      for (int k = 1; k < NZ; ++k) flux += (C(i, j, k) + 0.05 / 2 * (C(i, j, k) - C(i + 1, j, k))) * AirDensity * 4;
    return flux;
  };
  EXPECT_NEAR(fluxThrough(8), 1000, 1);
  EXPECT_NEAR(fluxThrough(14), 1000, 5);
  EXPECT_EQ(PollutantConc[1](1, 6, 5), 0);
  EXPECT_EQ(PollutantConc[1](16, 6, 5), PollutantConc[1](15, 6, 5));
  EXPECT_LT(MaxDeltaPollutant, 1e-3);
}

TEST_F(PollutantTransport, BackgroundStaysUniform) {
  AddBuilding({6, 8, 5, 7}, 3);
  UserPollutantType = "CO";
  PollutantBoundaryProfile[1].assign(NZAlloc + 1, 50);
  AddSource(SteadySource("0000S1", 1, 1, 0), 5, 6);
  StartPollutants();
  MixAir(0.5);
  for (const double u : {1.0, 0.0, -1.0}) {
    Blow(u, -u);
    Run(10, 2);
    for (const double C : {PollutantConc[1](2, 2, 2), PollutantConc[1](5, 6, 1), PollutantConc[1](16, 12, 9)})
      EXPECT_NEAR(C, 50, 1e-4);
  }
}

// A sink that doesn't lessen with the concentration would halve the step for ever.
TEST_F(PollutantTransport, RemovingWallsDontHoldUpTheRun) {
  AddBuilding({6, 8, 5, 7}, 3);
  AddBrickWalls();
  MaterialDB.Data[0].extraID = 33;
  MultiplePollutants = RuzazeduActive = true, RuzazeduMaterial = 4;
  AddSource(SteadySource("0000S1", 1, 1, 100), 9, 6);
  StartPollutants();
  CalcRuzazeduSurfaceArea();
  MixAir(0.5);
  Blow(0, 0);
  DiffuseSWTop = 500;
  RuzazeduArea(9, 6, 1) = 1e6;
  Run(5, 10);
  EXPECT_GT(MassDeposed[SpNO](9, 6, 1), 0);
  EXPECT_GE(PollutantConc[SpNO](9, 6, 1), 0);
  EXPECT_LT(MassInAir(SpNO), 5000);
  EXPECT_LE(MassInAir(SpNO) + MassDeposed[SpNO](9, 6, 1) * 1e6, 5001);
}

std::vector<double> FieldsAfterSomeSteps(int threads) {
  CPUSettings.SetActiveCores(threads);
  EmptyWorld(14, 12, 10, 2);
  AddBuilding({5, 7, 4, 8}, 3), AddBrickWalls();
  MultiplePollutants = ChemistryActive = true;
  AddSource(SteadySource("0000S1", 1, 1, 1000), 9, 6);
  StartPollutants();
  PollutantTransport::MixAir(0.5), Blow(1, 1);
  PollutantTransport::Run(3, 5);
  std::vector<double> values = ValuesOf(PollutantConc[SpUser]);
  for (const int s : {SpNO2, SpPM25})
    for (const auto* fields : {&PollutantConc, &MassDeposed})
      for (const double value : ValuesOf((*fields)[s])) values.push_back(value);
  return values;
}

TEST(PollutantStep, SameBitsForAnyNumberOfThreads) {
  const int cores = CPUSettings.NrCoresActive;
  EXPECT_EQ(FieldsAfterSomeSteps(1), FieldsAfterSomeSteps(3));
  CPUSettings.SetActiveCores(cores);
}

}  // namespace
}  // namespace quorvel
