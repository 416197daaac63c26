#pragma once

#include <array>
#include <string>
#include <vector>

#include "viewer/map2d/page/Primitives.h"

namespace quorvel {

struct TPalentry {
  int Red = 0, Green = 0, Blue = 0;  // 0 to 255
  std::string Colorname = {};

  bool operator==(const TPalentry&) const = default;
};

// A colour for OpenGL, 0 to 1.
struct tNRGBcolor {
  float r = 0, g = 0, b = 0;
};
tNRGBcolor Color2NRGB(TColor color);

std::string RGB2ColorName(int red, int green, int blue);  // " R007G042B255"

struct PaletteListEntry {
  std::string info;  // the file's description
  std::string filename;
};

// A named list of colours. An index outside the table stands for its nearest end.
class TColorpalette {
 public:
  static constexpr int MaxColors = 100;    // that are taken from a file
  static constexpr int MaxPalettes = 100;  // that are listed

  std::string name = "unnamedPalette";  // after reading, the file's path
  std::string Remark;
  int nrColors = 0;
  std::array<TPalentry, MaxColors + 1> Colors;
  std::vector<PaletteListEntry> palettelist;
  std::string paletteFolder;
  bool colorSeqInverted = false;  // mixing runs towards the previous entry instead of the next

  void Assign(const TColorpalette& source);  // entries beyond the source's nrColors stay
  int palettelistNrEntries() const { return static_cast<int>(palettelist.size()); }

  // The shading is added to each component. "MC" mixes the entry with its neighbour, whose share is finepos.
  TColor Selectcolor(int index, int Shading, bool Gray = false) const;
  TColor SelectcolorMC(int index, float finepos, int Shading, bool grayscale = false) const;
  tNRGBcolor SelectcolorNRGB(int index, int Shading) const;
  tNRGBcolor SelectcolorMCNRGB(int index, float finepos, int Shading) const;
  static TColor ShadeFixedColor(TColor Color, int shade);

  // COLX files. Writing raises when it fails. Reading tells whether the file was a palette; if not, nothing changes.
  void WritePalettetoXFile(const std::string& filename, const std::string& remark) const;
  bool ReadPalettefromXFile(const std::string& filename);
  static std::string GetRemarkfromPaletteFile(const std::string& filename);

  // The older plain text. False without a file or without colours; raises std::runtime_error when it is damaged.
  bool OLD_LoadPalettefromFile(const std::string& filename);

  void CreateColorInventory(const std::string& searchfolder);  // fills palettelist, in the order of the file names

  void DrawSampleColorBar(Canvas& canvas, TColor Background, bool multicolor) const;  // 130 x 25 units
  void DrawColorRow(Canvas& canvas, int firstIndex, int top, bool multicolor) const;  // ten colours, 100 x 10 units
};

}  // namespace quorvel
