#include "databasemanager/editors/ProfileDrawing.h"

#include <array>

#include "common/text/Numbers.h"

namespace quorvel {

namespace {

constexpr int Layers = tProfileDataRec::Layers;

// Depths in cm: layer n of the model's soil grid reaches from entry n to entry n + 1.
constexpr int Boundaries[Layers + 1] = {0,  1,  2,   3,   4,   6,   8,   10,  20,  30,
                                        40, 50, 100, 150, 200, 250, 300, 350, 400, 450};
constexpr int OverviewDepth = 200, DetailDepth = 20;  // cm that would fill the height
constexpr int ThinLayers = 7, FirstBox = 14;

constexpr int Margin = 7, LabelRoom = 52, BoxHeight = 18, Tick = 10;
constexpr int ColumnWidth = 64;  // holds an identifier in brackets

struct ProfileLayout {
  std::array<PanelRect, Layers> overview;  // from FirstBox on, the boxes
  std::array<PanelRect, Layers> detail;
  int lastDetail = 0;
};

PanelRect ToScale(int layer, int left, int top, int height, int depth) {
  const auto y = [&](int cm) { return top + static_cast<int>(RoundToWhole(1.0 * height * cm / depth)); };
  return {left, y(Boundaries[layer]) - 1, left + ColumnWidth, y(Boundaries[layer + 1])};
}

std::optional<ProfileLayout> LayoutProfile(PanelSize size) {
  ProfileLayout layout;
  const int height = size.height - 2 * Margin, rightColumn = size.width - LabelRoom - ColumnWidth;
  for (int n = 0; n < ThinLayers; ++n) {
    layout.detail[n] = ToScale(n, rightColumn, Margin, height, DetailDepth);
    if (layout.detail[n].Height() < 10 * BoxHeight) layout.lastDetail = n;
  }
  const int lowered = layout.detail[layout.lastDetail].Bottom / 2;
  if (height - lowered < 1) return {};
  for (int n = 0; n < FirstBox; ++n)
    layout.overview[n] = ToScale(n, LabelRoom, Margin + lowered, height - lowered, OverviewDepth);
  for (int n = FirstBox, top = size.height - Margin - 6 * BoxHeight - 1; n < Layers; ++n, top += BoxHeight)
    layout.overview[n] = {rightColumn, top - 1, rightColumn + ColumnWidth, top + BoxHeight};
  return layout;
}

void DrawZoomFunnel(const ProfileLayout& layout, PanelDrawing& drawing) {
  const auto dotted = [&](int x1, int y1, int x2, int y2) { drawing.lines.push_back({x1, y1, x2, y2, true}); };
  const int from = layout.overview[0].Right, to = layout.detail[0].Left - 1;
  dotted(from, layout.overview[0].Top, to, layout.detail[0].Top);
  dotted(from, layout.overview[layout.lastDetail].Bottom, to, layout.detail[layout.lastDetail].Bottom - 1);
  const int lowest = layout.overview[FirstBox - 1].Bottom - 1;
  dotted(from, lowest, to, layout.overview[FirstBox].Top);
  dotted(from, lowest, to, layout.overview[Layers - 1].Bottom);
}

void DrawDepthLabel(const ProfileLayout& layout, int n, PanelDrawing& drawing) {
  const auto beside = [&](const PanelRect& rect, bool right) {
    const int y = rect.Bottom - 1, from = right ? rect.Right : rect.Left, to = from + (right ? Tick : -Tick);
    drawing.lines.push_back({from, y, to, y});
    drawing.labels.push_back({IntText(Boundaries[n + 1]) + "cm", to, y, right ? PanelLabel::Start : PanelLabel::End});
  };
  if (n <= layout.lastDetail) beside(layout.detail[n], true);
  if (n >= layout.lastDetail) beside(layout.overview[n], n >= FirstBox);
}

void DrawLayer(const ProfileLayout& layout, int n, tQuorDataItem* soil, bool isTarget, PanelDrawing& drawing) {
  const int colour = soil ? soil->Color() : 0x000000;
  const bool thin = n <= layout.lastDetail;
  if (thin) drawing.boxes.push_back({layout.overview[n], -1, colour, true, isTarget});
  const PanelRect& rect = thin ? layout.detail[n] : layout.overview[n];
  drawing.boxes.push_back({rect, n, colour, true, isTarget});
  drawing.labels.push_back({.text = "[" + (soil ? soil->ID() : "??") + "]",
                            .x = rect.MiddleX(),
                            .y = rect.MiddleY(),
                            .ink = isTarget ? 0xFFFFFF : InkOn(colour)});
}

void DrawHint(const ProfileLayout& layout, PanelSize size, const tQuorDataItem* soil, PanelDrawing& drawing) {
  const int right = size.width - 4;
  drawing.labels.push_back({.text = soil ? soil->Caption() : "Drop a Soil to assign",
                            .x = right,
                            .y = layout.detail[layout.lastDetail].Bottom + 2 * BoxHeight,
                            .across = PanelLabel::End,
                            .down = PanelLabel::End,
                            .widest = right - layout.overview[0].Right});
}

}  // namespace

PanelDrawing DrawProfile(PanelSize size, const tProfile& profile, int dropTarget, int underMouse) {
  PanelDrawing drawing;
  const auto layout = LayoutProfile(size);
  if (!layout) return drawing;
  DrawZoomFunnel(*layout, drawing);
  for (int n = 0; n < Layers; ++n) {
    DrawLayer(*layout, n, profile.GetSubItem(n), n == dropTarget, drawing);
    DrawDepthLabel(*layout, n, drawing);
  }
  if (underMouse >= 0) DrawHint(*layout, size, profile.GetSubItem(underMouse), drawing);
  return drawing;
}

}  // namespace quorvel
