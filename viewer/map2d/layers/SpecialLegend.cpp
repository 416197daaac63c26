#include <algorithm>
#include <vector>

#include "viewer/map2d/layers/SpecialLayer.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

bool StandsFor(const TSpecialDefinitions& item, float value) {
  return item.ItemType == itNormalItem && item.ID == double{value};
}

TSpecialDefinitions GroupHeader(const std::string& name) {
  return {.Color = clBlack,
          .Color3D = clBlack,
          .Name = name,
          .ID = TSpecialDefinitions::GroupID,
          .group = name,
          .ItemType = itGroup,
          .Drawoutline = false,
          .DrawOutline3D = false,
          .OutlineWidth = 0,
          .OutlineWidth3D = 0};
}

// Those of the headers first, then those that only items name.
std::vector<std::string> GroupNames(std::span<const TSpecialDefinitions> items) {
  std::vector<std::string> names;
  const auto add = [&](const std::string& name) {
    if (!name.empty() && std::ranges::find(names, name) == names.end()) names.push_back(name);
  };
  for (const TSpecialDefinitions& item : items)
    if (item.ItemType == itGroup) add(item.Name);
  for (const TSpecialDefinitions& item : items) add(item.group);
  return names;
}

}  // namespace

void TSpeciallayerLegend::SetItems(std::span<const TSpecialDefinitions> items) {
  NrItems = static_cast<int>(std::min<std::size_t>(items.size(), MaxItems));
  std::fill(std::copy_n(items.begin(), NrItems, SpecialDefinitions.begin()), SpecialDefinitions.end(),
            TSpecialDefinitions{});
}

void TSpeciallayerLegend::DeleteSLDInfo() { SetItems({}); }

int TSpeciallayerLegend::BearNewLegendItem() {
  if (NrItems >= MaxItems) return -1;
  SpecialDefinitions[NrItems] = {.Name = "(unnamed Item)", .ID = -999, .Visible = true};
  return NrItems++;
}

void TSpeciallayerLegend::MoveItem(int index, int direction) {
  const int neighbour = index + direction;
  if (std::min(index, neighbour) >= 0 && std::max(index, neighbour) < NrItems)
    std::swap(SpecialDefinitions[index], SpecialDefinitions[neighbour]);
}

void TSpeciallayerLegend::GenerateGroups() {
  std::vector<TSpecialDefinitions> ordered;
  const auto appendMembers = [&](const std::string& group) {
    for (const TSpecialDefinitions& item : Items())
      if (item.ItemType == itNormalItem && item.group == group) ordered.push_back(item);
  };
  appendMembers("");
  for (const std::string& name : GroupNames(Items())) {
    const std::size_t header = ordered.size();
    ordered.push_back(GroupHeader(name));
    appendMembers(name);
    ordered[header].Visible = ordered.size() > header + 1;
  }
  SetItems(ordered);
}

void TSpeciallayerLegend::GarbageCollection() {
  std::vector<TSpecialDefinitions> kept;
  for (const TSpecialDefinitions& item : Items()) {
    const bool repeated = std::ranges::find(kept, item.ID, &TSpecialDefinitions::ID) != kept.end();
    if (item.ItemType == itGroup || (item.ID != 0 && !repeated)) kept.push_back(item);
  }
  SetItems(kept);
}

int TSpeciallayerLegend::QuerySLDIndexByValue(float value) const {
  if (value == 0) return -1;
  for (int n = NrItems - 1; n >= 0; --n)
    if (SpecialDefinitions[n].Visible && StandsFor(SpecialDefinitions[n], value)) return n;
  return -1;
}

TColor TSpeciallayerLegend::QueryColorbyValue(float value, bool Mode3d) const {
  const int n = QuerySLDIndexByValue(value);
  if (n < 0) return clNone;
  return Mode3d ? SpecialDefinitions[n].Color3D : SpecialDefinitions[n].Color;
}

int TSpeciallayerLegend::QueryStyleByValue(float value) const {
  const int n = QuerySLDIndexByValue(value);
  return n < 0 ? -1 : SpecialDefinitions[n].DrawingStyle;
}

tNRGBcolor TSpeciallayerLegend::GetBrushColorNRGB(float value, bool Mode3d) const {
  return Color2NRGB(QueryColorbyValue(value, Mode3d));
}

std::string TSpeciallayerLegend::QuerySpecialName(float value) const {
  for (const TSpecialDefinitions& item : Items())
    if (StandsFor(item, value)) return item.Name;
  return "???";
}

void TSpeciallayerLegend::NoteFile(const std::string& filename) {
  spec_name = filename;
  fileWritten = FileDateTime(filename);
}

bool TSpeciallayerLegend::ReadSLDFile(const std::string& filename, bool Append) {
  const auto items = ReadDefinitionFile(filename);
  if (!items) return false;
  if (!Append) DeleteSLDInfo();
  for (const TSpecialDefinitions& item : *items)
    if (NrItems < MaxItemsFromFiles) SpecialDefinitions[NrItems++] = item;
  GenerateGroups();
  NoteFile(filename);
  GarbageCollection();
  return true;
}

bool TSpeciallayerLegend::ReadOLDSLDFile(const std::string& filename) {
  auto items = ReadOldDefinitionFile(filename);
  if (!items) return false;
  for (std::size_t n = 0; n < items->size(); ++n) {  // the file knows no outlines
    TSpecialDefinitions& item = (*items)[n];
    const TSpecialDefinitions& before = SpecialDefinitions[n];
    item.Drawoutline = before.Drawoutline;
    item.DrawOutline3D = before.DrawOutline3D;
    item.OutlineColor = before.OutlineColor;
    item.OutlineColor3D = before.OutlineColor3D;
    item.OutlineWidth = before.OutlineWidth;
    item.OutlineWidth3D = before.OutlineWidth3D;
    item.OutlineStyle = before.OutlineStyle;
  }
  SetItems(*items);
  NoteFile(filename);
  GarbageCollection();
  return true;
}

void TSpeciallayerLegend::WriteSLDFile(const std::string& filename) {
  WriteDefinitionFile(filename, "", Items(), ItemTypes::Written);
  NoteFile(filename);
}

int TSpeciallayerLegend::GetHeight() const {
  if (!Visible) return 0;
  int height = 10;
  for (const TSpecialDefinitions& item : Items())
    if (item.Visible) height += item.ItemType == itGroup ? 60 : 50;
  return height;
}

void TSpeciallayerLegend::Plot(bool Mode3d) {
  if (!Visible) return;
  Canvas& canvas = *Layout.mycanvas;
  const int left = Position.x1;
  int y = PlotTitle();
  Position.x2 = LabelColumn();
  for (const TSpecialDefinitions& item : Items()) {
    if (!item.Visible) continue;
    const bool header = item.ItemType == itGroup;
    if (header && &item != SpecialDefinitions.data()) y += 10;
    if (!header) {
      canvas.Brush = Mode3d ? CanvasBrush{item.Color3D} : CanvasBrush{item.Color, FillStyleAt(item.DrawingStyle)};
      canvas.Pen =
          Mode3d ? CanvasPen{item.OutlineColor3D} : CanvasPen{item.OutlineColor, 1, LineStyleAt(item.OutlineStyle)};
      canvas.Rectangle(left, y, left + fineadjust.WidthSymbols, y + 40);
    }
    canvas.Font.Bold = canvas.Font.Italic = header;
    Position.x2 = std::max(Position.x2, PlotLabel(header ? left : LabelColumn(), y, item.Name));
    y += 50;
  }
  Position.y2 = y;
}

}  // namespace quorvel
