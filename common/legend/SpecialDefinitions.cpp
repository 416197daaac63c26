#include "common/legend/SpecialDefinitions.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/keyedfile/FileKind.h"
#include "common/system/Files.h"

namespace quorvel {
namespace {

void AddItem(TDataXStorage& file, const TSpecialDefinitions& item, ItemTypes types) {
  file.InitNewElement("SLD_element");
  file.AddTagAsInt("ID", item.ID);
  file.AddTagAsString("title", item.Name);
  file.AddTagAsInt("color2D", item.Color);
  file.AddTagAsInt("color3D", item.Color3D);
  file.AddTagAsInt("style2D", item.DrawingStyle);
  file.AddTagAsInt("style3D", item.DrawingStyle3D);
  file.AddTagAsInt("outlinecolor", item.OutlineColor);
  file.AddTagAsInt("outlinecolor3D", item.OutlineColor3D);
  file.AddTagAsInt("outlinewidth", item.OutlineWidth);
  file.AddTagAsInt("outlinewidth3D", item.OutlineWidth3D);
  file.AddTagAsBool("drawoutline", item.Drawoutline);
  file.AddTagAsBool("drawoutline3D", item.DrawOutline3D);
  file.AddTagAsInt("outlinestyle", item.OutlineStyle);
  file.AddTagAsFloat("transparency3D", item.transparency3D);
  file.AddTagAsBool("default_visible", item.Visible);
  if (types == ItemTypes::Written) file.AddTagAsInt("itemtype", item.ItemType);
  file.AddTagAsString("group", item.group);
  file.FinalizeElement();
}

TSpecialDefinitions ReadItem(const TDataXStorage& file, int n) {
  TSpecialDefinitions item;
  item.ID = file.GetTagValueAsInt(n, "ID", item.ID);
  item.Name = file.GetTagValueAsString(n, "title", "");
  item.Color = file.GetTagValueAsInt(n, "color2D", item.Color);
  item.Color3D = file.GetTagValueAsInt(n, "color3D", item.Color3D);
  item.DrawingStyle = file.GetTagValueAsInt(n, "style2D", item.DrawingStyle);
  item.DrawingStyle3D = file.GetTagValueAsInt(n, "style3D", item.DrawingStyle3D);
  item.OutlineColor = file.GetTagValueAsInt(n, "outlinecolor", item.OutlineColor);
  item.OutlineColor3D = file.GetTagValueAsInt(n, "outlinecolor3D", item.OutlineColor3D);
  item.OutlineWidth = file.GetTagValueAsInt(n, "outlinewidth", item.OutlineWidth);
  item.OutlineWidth3D = file.GetTagValueAsInt(n, "outlinewidth3D", item.OutlineWidth3D);
  item.Drawoutline = file.GetTagValueAsBool(n, "drawoutline", item.Drawoutline);
  item.DrawOutline3D = file.GetTagValueAsBool(n, "drawoutline3D", item.DrawOutline3D);
  item.OutlineStyle = file.GetTagValueAsInt(n, "outlinestyle", item.OutlineStyle);
  item.transparency3D = file.GetTagValueAsFloat(n, "transparency3D", item.transparency3D);
  item.Visible = file.GetTagValueAsBool(n, "default_visible", item.Visible);
  item.ItemType = file.GetTagValueAsInt(n, "itemtype", itNormalItem) == itGroup ? itGroup : itNormalItem;
  item.group = file.GetTagValueAsString(n, "group", "");
  return item;
}

struct [[gnu::packed]] OldItem {
  std::int32_t color;
  std::uint8_t nameLength;
  char name[20];
  std::int32_t id;
  std::uint8_t visible;
};
static_assert(sizeof(OldItem) == 30);

}  // namespace

void WriteDefinitionFile(const std::string& filename, const std::string& remark,
                         std::span<const TSpecialDefinitions> items, ItemTypes types) {
  TDataXStorage file;
  file.SetDataXFileMetadata(
      {.ContentInfo = "SLDX VISTREL Speciallayer Definition file", .Version = 1, .Remark = remark});
  file.InitXFileWriter(filename);
  for (const TSpecialDefinitions& item : items) AddItem(file, item, types);
  file.FinalizeXDataFile();
}

std::optional<std::vector<TSpecialDefinitions>> ReadDefinitionFile(const std::string& filename) {
  TDataXStorage file;
  if (!OpenFileOfKind(file, filename, "SLDX")) return std::nullopt;
  std::vector<TSpecialDefinitions> items;
  const int count = file.Collectelements("SLD_element");
  for (int n = 0; n < count; ++n) items.push_back(ReadItem(file, n));
  return items;
}

std::optional<std::vector<TSpecialDefinitions>> ReadOldDefinitionFile(const std::string& filename) {
  const auto bytes = ReadFileBytes(filename);
  if (!bytes) return std::nullopt;
  OldItem records[10];
  if (bytes->size() < sizeof records) throw std::runtime_error("The definition file " + filename + " is incomplete.");
  std::memcpy(records, bytes->data(), sizeof records);

  std::vector<TSpecialDefinitions> items;
  for (const OldItem& record : records) {
    const std::string name(record.name, std::min<std::size_t>(record.nameLength, sizeof record.name));
    items.push_back({.Color = record.color,
                     .Color3D = record.color,
                     .Name = TextOfWindows1252(name),
                     .ID = record.id,
                     .Visible = record.visible != 0});
  }
  return items;
}

}  // namespace quorvel
