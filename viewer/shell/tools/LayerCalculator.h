#pragma once

#include <string>
#include <vector>

namespace quorvel {

// target = first operation second, cell by cell. An operand is the name of a layer or a number.
struct LayerCalculation {
  int target = -1;  // position among the names
  std::string first;
  char operation = ' ';  // + - * /; anything else copies the first operand
  std::string second = {};
};

std::vector<std::string> CalculatorLayerNames();  // for the kind of map that is shown

// A cell is missing where a layer that takes part has no data; a division by 0 leaves the first operand. An operand
// that begins with "[" and names no layer raises before anything changes.
void CalculateBetweenLayers(const LayerCalculation& calculation);

}  // namespace quorvel
