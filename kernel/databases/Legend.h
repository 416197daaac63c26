#pragma once

#include <functional>
#include <string>

namespace quorvel {

struct tLegendItem {
  std::string title;
  int color = 0;
  float transparency = 0;
  std::string group;
};

// Writes a legend that names the codes firstNumber, firstNumber + 1, ... of a map. Raises std::system_error when the
// file cannot be written.
void WriteLegend(const std::string& filename, const std::string& remark, int firstNumber, int count,
                 const std::function<tLegendItem(int)>& itemAt);

}  // namespace quorvel
