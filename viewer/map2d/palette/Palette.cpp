#include "viewer/map2d/palette/Palette.h"

#include <algorithm>
#include <cstdio>

#include "common/text/Numbers.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

TColor Compose(double red, double green, double blue, int shading, bool gray) {
  const auto shaded = [shading](double part) { return static_cast<int>(std::clamp(part + shading, 0.0, 255.0)); };
  const int r = shaded(red), g = shaded(green), b = shaded(blue);
  if (!gray) return MakeColor(r, g, b);
  const int level = (r * 299 + g * 587 + b * 114) / 1000;
  return MakeColor(level, level, level);
}

int InTable(long long index) { return static_cast<int>(std::clamp<long long>(index, 0, TColorpalette::MaxColors)); }

}  // namespace

tNRGBcolor Color2NRGB(TColor color) { return {RedOf(color) / 255.f, GreenOf(color) / 255.f, BlueOf(color) / 255.f}; }

std::string RGB2ColorName(int red, int green, int blue) {
  char name[40];
  std::snprintf(name, sizeof name, " R%03dG%03dB%03d", red, green, blue);
  return name;
}

void TColorpalette::Assign(const TColorpalette& source) {
  const auto before = Colors;
  *this = source;
  for (int n = std::max(nrColors, 0); n <= MaxColors; ++n) Colors[n] = before[n];
}

TColor TColorpalette::Selectcolor(int index, int Shading, bool Gray) const {
  const TPalentry& entry = Colors[InTable(index)];
  return Compose(entry.Red, entry.Green, entry.Blue, Shading, Gray);
}

TColor TColorpalette::SelectcolorMC(int index, float finepos, int Shading, bool grayscale) const {
  const TPalentry& entry = Colors[InTable(index)];
  const TPalentry& neighbour = Colors[InTable(index + (colorSeqInverted ? -1LL : 1LL))];
  const double share = finepos;
  const auto mix = [share](int own, int other) { return RoundToWhole(own * (1 - share) + other * share); };
  return Compose(mix(entry.Red, neighbour.Red), mix(entry.Green, neighbour.Green), mix(entry.Blue, neighbour.Blue),
                 Shading, grayscale);
}

tNRGBcolor TColorpalette::SelectcolorNRGB(int index, int Shading) const {
  return Color2NRGB(Selectcolor(index, Shading));
}

tNRGBcolor TColorpalette::SelectcolorMCNRGB(int index, float finepos, int Shading) const {
  return Color2NRGB(SelectcolorMC(index, finepos, Shading));
}

TColor TColorpalette::ShadeFixedColor(TColor Color, int shade) {
  constexpr TColor PaletteRelative = 0x02000000;
  return Compose(RedOf(Color), GreenOf(Color), BlueOf(Color), shade, false) | PaletteRelative;
}

void TColorpalette::DrawColorRow(Canvas& canvas, int firstIndex, int top, bool multicolor) const {
  for (int x = 0; x < 100; ++x) {
    const float share = multicolor ? x % 10 / 10.f : 0;
    canvas.Mark(QRectF(x, top, 1, 10), SelectcolorMC(firstIndex + x / 10, share, 0));
  }
}

void TColorpalette::DrawSampleColorBar(Canvas& canvas, TColor Background, bool multicolor) const {
  canvas.Mark(QRectF(0, 0, 130, 25), Background);
  DrawColorRow(canvas, 0, 0, multicolor);
  DrawColorRow(canvas, 10, 10, multicolor);
}

}  // namespace quorvel
