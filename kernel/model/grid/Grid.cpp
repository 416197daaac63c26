#include "kernel/model/grid/Grid.h"

#include <algorithm>
#include <cmath>

#include "kernel/model/Degrees.h"

namespace quorvel {

int NX = 0, NY = 0, NZ = 0;
int NXAlloc = 0, NYAlloc = 0, NZAlloc = 0;
int NZ1D = 0, NZ1DAlloc = 0;
int NestingGrids = 0;
double GridSpacingX = 0, GridSpacingY = 0;
double ModelRotation = 0;

std::vector<double> DX, DY, DZ, RDX, RDY, RDZ, ZLevel, ZFace;
int Level2m = 1;

Field3<std::uint8_t> AirCell, CellKind, FaceOpenX, FaceOpenY, FaceOpenZ;
Field3<double> DistXMinus, DistXPlus, DistYMinus, DistYPlus, DistZMinus, DistZPlus;

Field2<int> TerrainHeight, TerrainLevel, BuildingHeight, BuildingBottom, BuildingTopLevel, BioClimateLevel;
Field2<int> VegetationTop;
Field2<double> Z0Grid;
double ColumnZ0 = 0.01;
double HighestObjectTop = 0;

bool DEMPresent = false;
Field2<float> SurfaceInclination;
Field2<int> SurfaceExposition;
Field2<float> LambertFactor, DirectSWHorFactor;

std::vector<tReceptor> ReceptorList;

void AllocateGrid() {
  for (auto* sizes : {&DX, &RDX}) sizes->resize(NXAlloc + 1);
  for (auto* sizes : {&DY, &RDY}) sizes->resize(NYAlloc + 1);
  for (auto* levels : {&DZ, &RDZ, &ZLevel, &ZFace}) levels->resize(NZ1DAlloc + 1);

  const int ni = NXAlloc + 1, nj = NYAlloc + 1, nk = NZAlloc + 1;
  for (auto* mask : {&AirCell, &CellKind}) mask->Resize(ni, nj, nk);
  for (auto* face : {&FaceOpenX, &FaceOpenY, &FaceOpenZ}) face->Resize(ni + 1, nj + 1, nk + 1);
  for (auto* distance : {&DistXMinus, &DistXPlus, &DistYMinus, &DistYPlus, &DistZMinus, &DistZPlus})
    distance->Resize(ni, nj, nk);

  TerrainLevel.Resize(ni + 1, nj + 1);
  for (auto* column : {&TerrainHeight, &BuildingHeight, &BuildingBottom, &BuildingTopLevel, &BioClimateLevel,
                       &VegetationTop, &SurfaceExposition})
    column->Resize(ni, nj);
  for (auto* column : {&SurfaceInclination, &LambertFactor, &DirectSWHorFactor}) column->Resize(ni, nj);
  Z0Grid.Resize(ni, nj);
}

double DirectionOnMap(double onGrid) { return LiftedDirection(std::fmod(onGrid + ModelRotation, 360)); }

bool HasReceptor(int i, int j) {
  return std::ranges::any_of(ReceptorList,
                             [=](const tReceptor& receptor) { return receptor.i == i && receptor.j == j; });
}

void OpenAllFaces() {
  for (auto* face : {&FaceOpenX, &FaceOpenY, &FaceOpenZ}) face->Fill(1);
}

void ResetGrid() {
  OpenAllFaces();
  for (auto* distance : {&DistXMinus, &DistXPlus, &DistYMinus, &DistYPlus, &DistZMinus, &DistZPlus}) distance->Fill(0);
}

}  // namespace quorvel
