#include "windows/tables/Sheet.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "common/text/Numbers.h"

namespace quorvel {

Cell::Cell(float number, int decimals) : Cell(static_cast<double>(number), decimals) {
  char digits[32];
  std::from_chars(digits, std::to_chars(digits, std::end(digits), number).ptr, number_);
}

std::string Cell::Text() const {
  if (!isNumber_) return text_;
  if (decimals_ != Significant) return FixedText(number_, decimals_);
  char digits[32];
  return {digits, std::to_chars(digits, std::end(digits), number_, std::chars_format::general, 5).ptr};
}

std::optional<double> Cell::Number() const {
  return isNumber_ && std::isfinite(number_) ? std::optional(number_) : std::nullopt;
}

int Sheet::ColumnCount() const {
  std::size_t count = 0;
  for (const auto& row : rows) count = std::max(count, row.size());
  return static_cast<int>(count);
}

const Cell& Sheet::At(int row, int column) const {
  static const Cell empty;
  return row < RowCount() && column < std::ssize(rows[row]) ? rows[row][column] : empty;
}

}  // namespace quorvel
