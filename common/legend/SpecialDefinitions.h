#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace quorvel {

enum tItemType : std::uint8_t { itNormalItem, itGroup };

// How one code of a categorical map (a building, a soil, a plant) is named and drawn. Colours are 0x00BBGGRR.
struct TSpecialDefinitions {
  static constexpr int GroupID = -999;

  int Color = 0xFFFFFF, Color3D = 0xFFFFFF;
  std::string Name = {};
  int ID = 0;  // the cell value that it stands for
  std::string group = {};
  int DrawingStyle = 0, DrawingStyle3D = 0;  // solid, 1 to 6 hatches, 7 clear
  tItemType ItemType = itNormalItem;
  bool Drawoutline = true, DrawOutline3D = true;
  int OutlineColor = 0, OutlineColor3D = 0;
  int OutlineWidth = 1, OutlineWidth3D = 1;
  int OutlineStyle = 0;      // solid, dash, dot, dash-dot, dash-dot-dot, clear
  float transparency3D = 0;  // 0 is opaque
  bool Visible = false;

  bool operator==(const TSpecialDefinitions&) const = default;
};

// SLDX files. The kernel's hold no group headers and name no item types.
enum class ItemTypes { Written, LeftOut };
void WriteDefinitionFile(const std::string& filename, const std::string& remark,
                         std::span<const TSpecialDefinitions> items, ItemTypes types);
// Nothing when the file is missing or no definition file.
std::optional<std::vector<TSpecialDefinitions>> ReadDefinitionFile(const std::string& filename);

// The ten items of an old SLD file, which know only colour, name, ID and visibility. Nothing without a file; raises
// std::runtime_error when it is too short.
std::optional<std::vector<TSpecialDefinitions>> ReadOldDefinitionFile(const std::string& filename);

}  // namespace quorvel
