#pragma once

#include <array>
#include <string>
#include <vector>

#include "windows/tables/Sheet.h"

namespace quorvel {

inline constexpr std::array ExportedLayerNames{"Data", "Special", "Vector x", "Vector y", "Contour", "Symbol"};

// Layers of 2D maps as tables, one row for each cell and one sheet for each map. TdlgExportData shows it.
class LayerWorkbook {
 public:
  std::vector<Sheet> sheets;  // the last is the current one: the choice of layers and the name are about it
  int active = 0;             // the one that the user looks at
  std::array<bool, ExportedLayerNames.size()> layers{true};
  bool activeSheetOnly = false;

  void AddSheet();  // of GlobalMap, named by its title
  void FillLayerSheet();
  void DeleteSheet();   // the active one, unless it is the last that is left
  void Export() const;  // asks for a file
};

}  // namespace quorvel
