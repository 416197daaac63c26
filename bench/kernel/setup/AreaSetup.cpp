#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <filesystem>
#include <string>

#include "common/keyedfile/DataXStorage.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/setup/Gridding.h"
#include "kernel/setup/ModelState.h"
#include "kernel/setup/SoilLinking.h"
#include "kernel/setup/WallLogic.h"
#include "kernel/setup/area/AreaInput.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/kernel/AreaFile.h"

namespace quorvel {
namespace {

constexpr int Size = 500, Levels = 50;

bool IsHouse(int i, int j) { return i % 20 >= 4 && i % 20 < 16 && j % 20 >= 4 && j % 20 < 16; }
int HouseHeight(int i, int j) { return 10 + (i / 20 * 7 + j / 20 * 3) % 15; }

void WriteGround(TDataXStorage& file) {
  TArray2DInt top(Size, Size), number(Size, Size);
  TArray2DString soils(Size, Size);
  for (int i = 0; i < Size; ++i)
    for (int j = 0; j < Size; ++j) {
      if (IsHouse(i, j)) top(i, j) = HouseHeight(i, j), number(i, j) = 1 + i / 20 * 25 + j / 20;
      soils(i, j) = IsHouse(i, j) ? "00SOIL" : "00ROAD";
    }
  WriteColumns(file, top, number, soils);
}

void WriteCells(TDataXStorage& file) {
  file.InitNewElement("modelGeometry3D");
  file.AddTagAsInt("grids3D-I", Size), file.AddTagAsInt("grids3D-J", Size), file.AddTagAsInt("grids3D-K", Levels);
  file.FinalizeElement();
  TArray3DFloat terrain(Size, Size, Levels);
  TArray3DInt flag(Size, Size, Levels), number(Size, Size, Levels);
  TArray3DString x(Size, Size, Levels), y(Size, Size, Levels), z(Size, Size, Levels);
  const auto isSolid = [](int i, int j, int k) { return IsHouse(i, j) && 2 * k + 1 <= HouseHeight(i, j); };
  for (int i = 1; i < Size; ++i)
    for (int j = 1; j < Size; ++j)
      for (int k = 0; k < Levels; ++k) {
        const bool solid = isSolid(i, j, k);
        if (solid) flag(i, j, k) = 1, number(i, j, k) = 1 + i / 20 * 25 + j / 20;
        if (solid != isSolid(i - 1, j, k)) x.Set(i, j, k, "00WALL");
        if (solid != isSolid(i, j - 1, k)) y.Set(i, j, k, "00WALL");
        if (k > 0 && solid != isSolid(i, j, k - 1)) z.Set(i, j, k, "00WALL");
      }
  file.InitNewElement("dem3D");
  file.AddTagAsSpareMatrix("terrainflag", Size, Size, Levels, 0, terrain);
  file.FinalizeElement();
  file.InitNewElement("buildings3D");
  file.AddTagAsSpareMatrix2I("buildingFlagAndNr", Size, Size, Levels, 0, flag, number);
  file.FinalizeElement();
  file.InitNewElement("WallDB");
  file.AddTagAsSpareMatrix3S("ID_wallDB", Size, Size, Levels, "", x, y, z);
  file.FinalizeElement();
}

// A city of 625 blocks with streets between them.
std::string WriteCity(bool threeDimensional) {
  TDataXStorage file;
  const std::string path = BeginAreaFile(file, "bench_city.INX", {Size, Levels, 3, "00WALL", threeDimensional});
  WriteGround(file);
  if (threeDimensional) WriteCells(file);
  file.FinalizeXDataFile();
  return path;
}

void FillDatabases() {
  WallDB.index[0].ID = "000000", WallDB.index[200].ID = "00WALL", WallDB.NumDBUsed = 201;
  SoilDB.index[0].ID = SoilDB.Data[0].code = "000000", SoilDB.NumDBUsed = 1;
  ProfileDB.index[0].ID = "00ROAD", ProfileDB.index[200].ID = "00SOIL", ProfileDB.NumDBUsed = 201;
  for (auto& profile : ProfileDB.Data) profile.soilprofil.fill("000000");
}

// From the area input to buildings with walls, for 500 x 500 x 50 cells.
void SetupCity(benchmark::State& state) {
  const std::string path = WriteCity(state.range(0));
  FillDatabases();
  for (auto _ : state) {
    if (!LoadAreaInputFile(path)) state.SkipWithError("not loaded");
    ResetModelArrays();
    DefineModelGrid();
    LinkSoilDatabases();
    IsFull3DDesign ? GridBuildings3D() : GridBuildings2D();
    CalcCellFaceDistances();
    RemoveInternalWalls();
    CheckWallLogic();
    SetupBuildings();
    SetColumn2mLevel();
    CheckCapturedPoints();
  }
  rusage usage;
  getrusage(RUSAGE_SELF, &usage);
  state.counters["GB"] = static_cast<double>(usage.ru_maxrss) / 1e6;
  std::filesystem::remove(path);
}
BENCHMARK(SetupCity)->ArgName("3D")->Arg(0)->Arg(1)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
}  // namespace quorvel
