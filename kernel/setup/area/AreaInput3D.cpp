#include "kernel/setup/area/AreaInput3D.h"

#include <cmath>

#include "common/keyedfile/DataXStorage.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/setup/area/FaceMaterials.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

struct tModelSize {
  int i, j, k;
  bool operator==(const tModelSize&) const = default;
};

// The cells that the three-dimensional elements describe: the model without its nesting border.
tModelSize DescribedSize() { return {NX - 2 * NestingGrids, NY - 2 * NestingGrids, NZ}; }

// Calls body(cell of the model, i, j, k) for every cell of a sparse array.
template <class Body>
void ForEachDescribedCell(const Body& body) {
  const tModelSize size = DescribedSize();
  for (int i = 0; i < size.i; ++i)
    for (int j = 0; j < size.j; ++j) {
      const tGridCell2D column = ModelColumn(i + 1, j + 1);
      for (int k = 0; k < size.k; ++k) body(MakeGridCell(column.i, column.j, k + 1), i, j, k);
    }
}

template <class Array>
Array SizedArray() {
  const tModelSize size = DescribedSize();
  return Array(size.i, size.j, size.k);
}

bool HasModelSize(TDataXStorage& file) {
  file.Collectelements("modelGeometry3D");
  const tModelSize size{file.GetTagValueAsInt(0, "grids3D-I", 0), file.GetTagValueAsInt(0, "grids3D-J", 0),
                        file.GetTagValueAsInt(0, "grids3D-K", 0)};
  if (size == DescribedSize()) return true;
  PostLogLine("ERROR: 3D Section of INX file refers to different x-y-z model size", fStError);
  return false;
}

void ReadTerrainCells(TDataXStorage& file) {
  file.Collectelements("dem3D");
  auto flags = SizedArray<TArray3DFloat>();
  file.GetTagValueAsSpareMatrix(0, "terrainflag", flags);
  ForEachDescribedCell([&](const tGridCell& cell, int i, int j, int k) {
    if (std::abs(flags(i, j, k) - 1) <= CompareEpsilon) SetTerrainCell(cell.i, cell.j, cell.k);
  });
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) SetTerrainCell(i, j, 0);
}

void ReadBuildingCells(TDataXStorage& file) {
  file.Collectelements("buildings3D");
  auto flags = SizedArray<TArray3DInt>(), numbers = SizedArray<TArray3DInt>();
  file.GetTagValueAsSpareMatrix2I(0, "buildingFlagAndNr", flags, numbers);
  ForEachDescribedCell([&](const tGridCell& cell, int i, int j, int k) {
    if (flags(i, j, k) != 1 || IsTerrainCell(cell.i, cell.j, cell.k)) return;
    SetBuildingCell(cell.i, cell.j, cell.k);
    BuildingNrGrid(cell.i, cell.j, cell.k) = numbers(i, j, k);
  });
}

// Calls assign(cell of the model, identifiers of its x, y and z face) where there are any.
template <class Assign>
void ReadFaces(TDataXStorage& file, const char* key, const Assign& assign) {
  auto x = SizedArray<TArray3DString>(), y = SizedArray<TArray3DString>(), z = SizedArray<TArray3DString>();
  file.GetTagValueAsSpareMatrix3S(0, key, "", x, y, z);
  ForEachDescribedCell([&](const tGridCell& cell, int i, int j, int k) {
    const std::string &idX = x(i, j, k), &idY = y(i, j, k), &idZ = z(i, j, k);
    if (!idX.empty() || !idY.empty() || !idZ.empty()) assign(cell, idX, idY, idZ);
  });
}

void ReadSingleWalls(TDataXStorage& file) {
  if (file.Collectelements("SingleWallDB") <= 0) return;
  ReadFaces(file, "ID_singlewallDB", [](const tGridCell& cell, const auto& idX, const auto& idY, const auto& idZ) {
    if (!IsTerrainCell(cell.i, cell.j, cell.k)) AssignWallMaterials(cell.i, cell.j, cell.k, idX, idY, idZ, true);
  });
}

void ReadWalls(TDataXStorage& file) {
  file.Collectelements("WallDB");
  ReadFaces(file, "ID_wallDB", [](const tGridCell& cell, const auto& idX, const auto& idY, const auto& idZ) {
    AssignWallMaterials(cell.i, cell.j, cell.k, idX, idY, idZ, false);
  });
}

void ReadGreenings(TDataXStorage& file) {
  if (file.Collectelements("GreeningDB") <= 0) return;
  ReadFaces(file, "ID_GreeningDB", [](const tGridCell& cell, const auto& idX, const auto& idY, const auto& idZ) {
    if (!IsTerrainCell(cell.i, cell.j, cell.k)) AssignGreeningMaterials(cell.i, cell.j, cell.k, idX, idY, idZ);
  });
  GreeningsPresent = true;
}

}  // namespace

int LoadModelINX3D(TDataXStorage& file) {
  if (!HasModelSize(file)) return -2;
  ReadTerrainCells(file);
  ReadBuildingCells(file);
  file.SetElementMandatory(false);
  ReadSingleWalls(file);
  file.SetElementMandatory(true);
  ReadWalls(file);
  file.SetElementMandatory(false);
  ReadGreenings(file);
  return 0;
}

}  // namespace quorvel
