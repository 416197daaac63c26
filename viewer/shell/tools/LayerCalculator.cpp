#include "viewer/shell/tools/LayerCalculator.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "common/text/TypedNumbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/files/QuorvelDatafile.h"

namespace quorvel {

namespace {

// A grid, a volume, or else a number.
struct Operand {
  std::string name;
  Field2<float>* grid = nullptr;
  Field3<float>* volume = nullptr;
  float noData = MissingValue;  // a legend may have a mark of its own
  float number = 0;             // also what a smaller memory has for the other cells of the map

  float* Cell(int i, int j, int k) const {  // null for a number and beyond a smaller memory
    if (grid) return i < grid->SizeI() && j < grid->SizeJ() ? &(*grid)(i, j) : nullptr;
    const bool holds = volume && i < volume->SizeI() && j < volume->SizeJ() && k < volume->SizeK();
    return holds ? &(*volume)(i, j, k) : nullptr;
  }
  float At(int i, int j, int k) const {
    const float* cell = Cell(i, j, k);
    return cell ? *cell : number;
  }
  bool IsMissing(float value) const { return (grid || volume) && (value == MissingValue || value == noData); }
};

std::vector<Operand> Layers() {
  TVistrelMap& map = *GlobalMap;
  if (map.is3DMode)
    return {{.name = "[Data3D]", .volume = &map.Datalayer3D.Data, .noData = map.Datalayer3D.Legend.NoDataID},
            {.name = "[Special3D]", .volume = &map.Special3D.Data},
            {.name = "[Isosurface3D]", .volume = &map.IsoSurfaceLayer3D.Data},
            {.name = "[Temp Memory3D]",
             .volume = &map.Templayer3D,
             .number = map.Templayer3D.IsSized() ? MissingValue : 0}};
  return {{.name = "[Datalayer]", .grid = &map.Datalayer.Data, .noData = map.Datalayer.Legend.NoDataID},
          {"[Speciallayer]", &map.Speciallayer.Data},
          {"[Vectorlayer (x)]", &map.Vectorlayer.Data},
          {"[Vectorlayer (y)]", &map.Vectorlayer.Data2},
          {"[Isolinelayer]", &map.Contourlayer.Data},
          {"[Symbollayer]", &map.Symbollayer.Data},
          {.name = "[Temp Memory]", .grid = &map.Templayer, .number = map.Templayer.SizeI() > 0 ? MissingValue : 0},
          {"[Datalayer_Helper1]", &map.Datalayer.HelperData1.Data},
          {"[Datalayer_Helper2]", &map.Datalayer.HelperData2.Data}};
}

Operand ReadOperand(const std::string& text) {
  if (!text.starts_with('[')) return {.name = text, .number = TypedFloat(text)};
  for (const Operand& layer : Layers())
    if (layer.name == text) return layer;
  throw std::runtime_error(text + " is no layer of this map.");
}

// The memory takes the size of the map whose values it gets. What it has not held reads as before.
void FitMemory(const Operand& memory, int columns, int rows, int levels) {
  const auto [grid, volume] = std::pair(memory.grid, memory.volume);
  const int heldColumns = grid ? grid->SizeI() : volume->SizeI(), heldRows = grid ? grid->SizeJ() : volume->SizeJ();
  const int heldLevels = grid ? 1 : volume->SizeK();
  grid ? grid->Resize(columns, rows) : volume->Resize(columns, rows, levels);
  for (int i = 0; i < columns; ++i)
    for (int j = 0; j < rows; ++j)
      for (int k = 0; k < (grid ? 1 : levels); ++k)
        if (i >= heldColumns || j >= heldRows || k >= heldLevels) *memory.Cell(i, j, k) = memory.number;
}

float Combine(float a, char operation, float b) {
  if (operation == '+') return a + b;
  if (operation == '-') return a - b;
  if (operation == '*') return a * b;
  return b != 0 ? a / b : a;
}

}  // namespace

std::vector<std::string> CalculatorLayerNames() {
  std::vector<std::string> names;
  for (const Operand& layer : Layers()) names.push_back(layer.name);
  return names;
}

void CalculateBetweenLayers(const LayerCalculation& calculation) {
  if (calculation.target < 0 || calculation.target >= std::ssize(Layers())) return;
  const bool copies = std::string_view("+-*/").find(calculation.operation) == std::string_view::npos;
  const Operand target = Layers()[calculation.target];
  const Operand first = ReadOperand(calculation.first), second = ReadOperand(copies ? "0" : calculation.second);

  GlobalMap->SizeArrays();
  const int columns = GlobalMap->Maplayout.x_grids, rows = GlobalMap->Maplayout.y_grids;
  const int top = GlobalMap->is3DMode ? std::min(GlobalMap->Maplayout3D.z_grids, MapGridsZ) : 0;
  if (target.grid == &GlobalMap->Templayer || target.volume == &GlobalMap->Templayer3D)
    FitMemory(target, columns, rows, top);
  for (int i = 0; i <= columns; ++i)
    for (int j = 0; j <= rows; ++j)
      for (int k = 0; k <= top; ++k) {
        const float a = first.At(i, j, k), b = second.At(i, j, k);
        const bool missing = first.IsMissing(a) || second.IsMissing(b);
        if (float* cell = target.Cell(i, j, k))
          *cell = missing ? target.noData : copies ? a : Combine(a, calculation.operation, b);
      }

  if (GlobalMap->is3DMode) {
    GlobalMap->FindMinMax3DAllLayers();
    GlobalMap->IsoSurfaceLayer3D.FindMinMax();
    Recompile3D = true;
  }
  MapChanged = true;
  MainWindow().Redrawmap();
}

}  // namespace quorvel
