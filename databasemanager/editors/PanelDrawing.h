#pragma once

#include <optional>
#include <string>
#include <vector>

namespace quorvel {

// What a panel shows, in its pixels. Painting and hit tests both read it. Colours are 0x00BBGGRR; where there is none,
// the theme gives it.

struct PanelRect {
  int Left = 0, Top = 0, Right = 0, Bottom = 0;  // the last two lie outside

  int Width() const { return Right - Left; }
  int Height() const { return Bottom - Top; }
  int MiddleX() const { return (Left + Right) / 2; }
  int MiddleY() const { return (Top + Bottom) / 2; }
  bool Contains(int x, int y) const { return x >= Left && x < Right && y >= Top && y < Bottom; }
};

struct PanelBox {
  PanelRect rect;
  int layer = -1;  // what a drop into it changes, from 0; -1 for nothing
  std::optional<int> fill = {};
  bool framed = false;
  bool hatched = false;
};

struct PanelLine {
  int x1, y1, x2, y2;
  bool dotted = false;
};

struct PanelLabel {
  enum Anchor { Start, Middle, End };  // which part of the text lies at the point

  std::string text;
  int x, y;
  Anchor across = Middle, down = Middle;
  std::optional<int> ink = {};
  std::optional<int> ground = {};
  bool upwards = false;  // turned by 90 degrees about its middle, which lies at the point
  int widest = 0;        // pixels at which a longer text is cut; 0 = any
};

struct PanelDrawing {
  std::vector<PanelBox> boxes;
  std::vector<PanelLine> lines;
  std::vector<PanelLabel> labels;

  int LayerAt(int x, int y) const;  // -1 when there is none
};

struct PanelSize {
  int width, height;
  int textHeight;
};

int InkOn(int colour);  // white on dark colours, else black

}  // namespace quorvel
