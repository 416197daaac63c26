#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/results/QDXFile.h"
#include "kernel/output/ObjectCode.h"
#include "kernel/output/Quantity.h"

namespace quorvel {

class TBuildingWall;

// One lower face of a cell: 0 = x, 1 = y, 2 = z.
struct tFace {
  int i, j, k, direction;

  bool HasWall() const;
  const TBuildingWall* Element() const;  // null without a wall
  int Building() const;                  // of the cell, else of the one across the face; 0 = none
};

// What result files write of a face; -999 where it has none.
using tFaceValue = std::function<double(const tFace& face)>;

struct tFaceQuantity {
  std::string text;  // with its unit
  tFaceValue valueAt;
};

// Writes a facade pair: first what every cell holds, then for each quantity three values a cell.
void WriteFacePair(const std::string& folder, const std::string& name, TQDXFile header,
                   const std::vector<tFaceQuantity>& quantities, const tCellValue& objectCode = FacadeFileObjectCode);

}  // namespace quorvel
