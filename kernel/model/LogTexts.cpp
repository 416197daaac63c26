#include "kernel/model/LogTexts.h"

#include <charconv>

namespace quorvel {

namespace {

template <class Real>
std::string Shortest(Real value) {
  char text[32];
  return {text, std::to_chars(text, text + sizeof text, value).ptr};
}

}  // namespace

std::string CellText(int i, int j, int k) { return ColumnText(i, j) + "," + std::to_string(k); }

std::string CellText(const tGridCell& cell) { return CellText(cell.i, cell.j, cell.k); }

std::string ColumnText(long long i, long long j) { return std::to_string(i) + "," + std::to_string(j); }

std::string Quoted(const std::string& text) { return '"' + text + '"'; }

std::string ShortestText(float value) { return Shortest(value); }

std::string ShortestText(double value) { return Shortest(value); }

}  // namespace quorvel
