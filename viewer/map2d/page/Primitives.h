#pragma once

#include <string>

#include "windows/Colours.h"

namespace quorvel {

class Canvas;

// Screen, printer and metafile all show this one logical page.
inline constexpr int MapPageWidth = 2900, MapPageHeight = 2100;

// The grid counts of the current map; its arrays have one entry more in each direction. Set by whoever brings new
// dimensions: a new map, a map file, an extraction, an import.
inline int MapGridsX = 1, MapGridsY = 1, MapGridsZ = 1;

// Each names one array of cells of the map document.
enum LayerCode {
  lcData = 1,
  lcSpecial,
  lcVectorX,
  lcVectorY,
  lcContour,
  lcSymbol,
  lcHelper1,
  lcHelper2,
  lcData3D = 10,
  lcParticleX,
  lcParticleY,
  lcParticleZ,
  lcSpecial3D,
  lcIsoSurface,
  lcFacade = 20
};

inline constexpr TColor clBlack = 0, clWhite = 0xFFFFFF, clRed = 0x0000FF, clSilver = 0xC0C0C0, clFuchsia = 0xFF00FF;
inline constexpr TColor clNone = -1;  // nothing is painted

// In page units or in cell indices; its borders belong to it.
struct TMapRect {
  int x1 = 0, y1 = 0, x2 = 0, y2 = 0;

  bool Contains(double x, double y) const { return x >= x1 && x <= x2 && y >= y1 && y <= y2; }
  bool operator==(const TMapRect&) const = default;
};
using TArea2D = TMapRect;

// The area with each pair of corners in order.
TMapRect Upright(const TMapRect& area);

struct TMapPoint {
  int x = 0, y = 0;
  bool operator==(const TMapPoint&) const = default;
};

// A point or vector in model space.
struct p3D {
  float x = 0, y = 0, z = 0;
};

inline constexpr int MaxShortText = 80;  // characters of an axis title and of the map's font name

struct TMapAxisStyle {
  int tickfreq = 1;       // a short tick every so many metres or cells
  float labelFreq = 10;   // the same for labels and long ticks
  float Origin = 0;       // added to a position before it is written
  float Scale = 1;        // stretches the axis
  int labeloffset = 100;  // from the map core to the axis title
  std::string name = "[-]";
  bool LinesThroughMap = false;
};

struct TMapText {
  std::string caption;
  std::string fontname;
  int fontsize = 0;  // page units
  int fontsizeRel = 0;
  TColor Color = clBlack;
};

struct TMapNorthArrow {
  float mapRotation = 0;  // of the model grid against north, degrees
  int ArrowStyle = 1;     // 1: with a disc behind it
  float ArrowSize = 0.5;
  bool Show = true;
  TMapPoint Center;
  bool ShowSecondary = false;  // a second arrow, say for the wind
  std::string SecondaryText = "<place description>";
  std::string fontname;
  float SecondaryRotation = 0;
  TColor SecondaryColor = clRed;

  bool IsShown() const { return Show || ShowSecondary; }
  TMapRect Bounds() const;  // however the arrows are turned
  void Draw(Canvas& canvas) const;
};

// The nearest whole page unit. What lies absurdly far off the page, or is no number, is brought near enough for
// whole-number arithmetic.
int RoundToPage(double value);

// Degrees counter-clockwise from the x axis, 0 to below 360.
float VectorAngle(float x, float y);

// Turns a point by minus the angle, then tilts it by minus the tilt; degrees.
void RotateAndTilt(float x, float y, float z, float angle, float tilt, float& turnedX, float& turnedY);

constexpr int SignOf(double x) { return (x > 0) - (x < 0); }

}  // namespace quorvel
