#include "kernel/databases/Legend.h"

#include <vector>

#include "common/legend/SpecialDefinitions.h"

namespace quorvel {

void WriteLegend(const std::string& filename, const std::string& remark, int firstNumber, int count,
                 const std::function<tLegendItem(int)>& itemAt) {
  std::vector<TSpecialDefinitions> items;
  for (int n = 0; n < count; ++n) {
    const tLegendItem item = itemAt(n);
    items.push_back({.Color = item.color,
                     .Color3D = item.color,
                     .Name = item.title,
                     .ID = firstNumber + n,
                     .group = item.group,
                     .DrawOutline3D = false,
                     .transparency3D = item.transparency,
                     .Visible = true});
  }
  WriteDefinitionFile(filename, remark, items, ItemTypes::LeftOut);
}

}  // namespace quorvel
