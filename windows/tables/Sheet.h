#pragma once

#include <optional>
#include <string>
#include <vector>

namespace quorvel {

// A text, or a number together with the way it is shown.
class Cell {
 public:
  static constexpr int Significant = -1;  // instead of decimals: five significant digits

  Cell(std::string text = {}) : text_(std::move(text)) {}
  Cell(const char* text) : text_(text) {}
  Cell(int number) : Cell(static_cast<double>(number), 0) {}
  Cell(double number, int decimals = Significant) : number_(number), decimals_(decimals), isNumber_(true) {}
  Cell(float number, int decimals = Significant);  // 0.1f is 0.1, not 0.10000000149

  std::string Text() const;
  std::optional<double> Number() const;  // a finite one
  int Decimals() const { return decimals_; }

 private:
  std::string text_;
  double number_ = 0;
  int decimals_ = Significant;
  bool isNumber_ = false;
};

// A table to show or to export. Its first row holds the heads of the columns. Rows may differ in length.
struct Sheet {
  std::string name;
  std::vector<std::vector<Cell>> rows;

  int RowCount() const { return static_cast<int>(rows.size()); }
  int ColumnCount() const;
  const Cell& At(int row, int column) const;  // an empty one where there is none
};

}  // namespace quorvel
