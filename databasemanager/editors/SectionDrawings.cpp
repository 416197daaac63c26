#include "databasemanager/editors/SectionDrawings.h"

#include <algorithm>
#include <array>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

using enum PanelLabel::Anchor;
using Thicknesses = std::array<float, 3>;

constexpr int Margin = 6;

std::string ExactCentimetres(float metres) { return FixedText(metres * 100.0, 2) + " cm"; }
std::string WholeCentimetres(float metres) { return FixedText(RoundToWhole(metres * 100), 0) + "cm"; }

// What all sections share: captions at both sides, and between them the room for layers and their measures.
class Section {
 public:
  Section(PanelSize size, const char* leftSide, const char* rightSide)
      : Content{Margin + size.textHeight, Margin, size.width - Margin - size.textHeight, size.height - Margin},
        line_(size.textHeight) {
    const int inset = line_ / 2 + 2;
    Drawing.labels.push_back({.text = leftSide, .x = inset, .y = size.height / 2, .upwards = true});
    Drawing.labels.push_back({.text = rightSide, .x = size.width - inset, .y = size.height / 2, .upwards = true});
  }

  void DrawLayers(const tQuorDataItemSandwich& item, const Thicknesses& thicknesses, std::string (*measure)(float)) {
    const float total = thicknesses[0] + thicknesses[1] + thicknesses[2];
    const auto share = [&](int layer) {
      return total > 0 ? std::clamp(thicknesses[layer] / total, 0.0f, 1.0f) : 1 / 3.0f;
    };
    const auto at = [&](float part) { return Content.Left + static_cast<int>(RoundToWhole(Content.Width() * part)); };
    const int narrowest = std::min(line_ + 2, Content.Width() / 3);  // a foil, too, needs its label and takes a drop
    const int outerEnd = std::clamp(at(share(0)), Content.Left + narrowest, Content.Right - 2 * narrowest);
    const int innerStart = std::clamp(at(1 - share(2)), outerEnd + narrowest, Content.Right - narrowest);
    const int sides[3][2] = {{Content.Left, outerEnd}, {outerEnd + 1, innerStart - 1}, {innerStart, Content.Right}};
    for (int n = 0; n < 3; ++n) {
      if (tQuorDataItem* filling = item.GetSubItem(n))
        DrawLayer(n, sides[n][0], sides[n][1], filling->Color(), filling->ID(), filling->Description());
      else
        DrawLayer(n, sides[n][0], sides[n][1], 0xFFFFFF, "??", "");
    }
    const int above = Content.Top + line_;
    Drawing.labels.push_back({measure(thicknesses[0]), Content.Left, above, Start, Start});
    Drawing.labels.push_back({measure(thicknesses[1]), Content.MiddleX(), above, Middle, Start});
    Drawing.labels.push_back({measure(thicknesses[2]), Content.Right, above, End, Start});
    DrawTotal(measure(total));
  }

  // Where identifier and name would reach into the neighbours they run upwards.
  void DrawLayer(int layer, int left, int right, int colour, const std::string& id, const std::string& name) {
    const PanelRect rect = Between(left, right);
    Drawing.boxes.push_back({rect, layer, colour});
    const std::string first = "[" + id + "]", second = FirstCharacters(name, 25);
    const int x = rect.MiddleX(), y = rect.MiddleY(), ink = InkOn(colour);
    const int textWidth = static_cast<int>(std::max(CharacterCount(first), CharacterCount(second))) * line_ / 2;
    if (rect.Width() < textWidth) {
      Drawing.labels.push_back({first + " " + second, x, y, Middle, Middle, ink, colour, true});
    } else {
      Drawing.labels.push_back({first, x, y, Middle, End, ink, colour});
      Drawing.labels.push_back({second, x, y + 10, Middle, Start, ink, colour});
    }
  }

  // The frame around all layers, and the dimension line below it.
  void DrawTotal(const std::string& text) {
    Drawing.boxes.push_back({.rect = Between(Content.Left, Content.Right), .framed = true});
    for (const int x : {Content.Left, Content.Right})
      Drawing.lines.push_back({x, Content.Bottom - line_ + 1, x, Content.Bottom});
    Drawing.lines.push_back({Content.Left, Content.Bottom - line_ / 2, Content.Right, Content.Bottom - line_ / 2});
    Drawing.labels.push_back({text, Content.MiddleX(), Content.Bottom, Middle, End});
  }

  const PanelRect Content;
  PanelDrawing Drawing;

 private:
  PanelRect Between(int left, int right) const {
    return {left, Content.Top + 3 * line_, right, Content.Bottom - 3 * line_};
  }

  int line_;
};

}  // namespace

PanelDrawing DrawWall(PanelSize size, const tWall& wall) {
  Section section(size, "Outside", "Inside");
  section.DrawLayers(wall, wall.DataRec().thicknessLayer, ExactCentimetres);
  const std::string transmission = "Calc.  Transmission:" + FixedText(wall.Transmission(), 4);
  section.Drawing.labels.push_back({transmission, section.Content.Left, 2, Start, Start});
  return section.Drawing;
}

PanelDrawing DrawSubstrate(PanelSize size, const tGreening& greening) {
  Section section(size, "Plant", "Wall / Roof");
  section.DrawLayers(greening, greening.DataRec().sthicknessLayer, WholeCentimetres);
  return section.Drawing;
}

PanelDrawing DrawFacadePlant(PanelSize size, tGreening& greening) {
  Section section(size, "Atmosphere", "Wall / Substrate");
  const tGreeningDataRec& data = greening.DataRec();
  section.DrawLayer(0, section.Content.Left, section.Content.Right, greening.Color(), data.SimplePlantID, "Greening");
  section.DrawTotal(WholeCentimetres(data.SimplePlantThickness));
  return section.Drawing;
}

}  // namespace quorvel
