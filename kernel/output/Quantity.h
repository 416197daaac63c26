#pragma once

#include <functional>
#include <string>
#include <vector>

#include "kernel/model/Constants.h"

namespace quorvel {

// What result files write of a cell. A value is computed only where it is defined.
using tCellValue = std::function<double(int i, int j, int k)>;

enum tDefinedIn { Everywhere, InAir, InLeaves };

struct tQuantity {
  std::string text;  // with its unit: "Wind Speed (m/s)"
  tCellValue valueAt;
  tDefinedIn definedIn = Everywhere;
  double elsewhere = Missing;
};

// The cells that a file covers: the levels 1 to `levels` of all columns inside a border.
struct tResultCells {
  int border, levels;

  int Columns() const;
  int Rows() const;
  std::size_t Count() const { return std::size_t(Columns()) * Rows() * levels; }
  // Position of a cell in the order of the files: i runs fastest, then j, then k.
  std::size_t Place(int i, int j, int k) const {
    return (std::size_t(k - 1) * Rows() + j - border - 1) * Columns() + i - border - 1;
  }
};

// The values of a quantity in that order.
void CollectValues(const tQuantity& quantity, const tResultCells& cells, std::vector<float>& values);

// Adds rows to a table of quantities.
template <class Row>
void Append(std::vector<Row>& table, const std::vector<Row>& rows) {
  table.insert(table.end(), rows.begin(), rows.end());
}

}  // namespace quorvel
