#include "viewer/map2d/page/Primitives.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "common/text/Numbers.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

constexpr double Degree = std::numbers::pi / 180;

constexpr int ArrowTip = 220;             // from the centre, at size 1
constexpr double SecondaryLarger = 0.1;   // so that it shows behind the north arrow
constexpr int SecondaryTextBottom = 150;  // below the centre

// The angle runs clockwise from the top of the page.
void DrawArrow(Canvas& canvas, TMapPoint centre, double size, double angle, TColor color) {
  const double turn = angle / 180 * 3.1415, s = std::sin(turn), c = std::cos(turn);
  const auto corner = [&](double right, double ahead) {
    return QPointF(centre.x + RoundToPage(size * (right * c + ahead * s)),
                   centre.y + RoundToPage(size * (right * s - ahead * c)));
  };
  canvas.Pen = {color};
  canvas.Brush = {color};
  canvas.Polygon(std::array{corner(0, ArrowTip), corner(80, -180), corner(0, -100), corner(-80, -180)});
}

}  // namespace

TMapRect TMapNorthArrow::Bounds() const {
  const double reach = ArrowTip * (std::abs(ArrowSize) + (ShowSecondary ? SecondaryLarger : 0));
  const double below = ShowSecondary ? std::max<double>(reach, SecondaryTextBottom) : reach;
  return {RoundToPage(Center.x - reach), RoundToPage(Center.y - reach), RoundToPage(Center.x + reach),
          RoundToPage(Center.y + below)};
}

void TMapNorthArrow::Draw(Canvas& canvas) const {
  canvas.Mode = PenMode::Copy;
  canvas.Font = {.Name = fontname, .Height = 30, .Horizontal = AlignX::Centre, .Vertical = AlignY::Bottom};
  if (ArrowStyle == 1) {
    const int radius = RoundToPage(150 * ArrowSize);
    canvas.Pen = {clSilver};
    canvas.Brush = {clSilver};
    canvas.Ellipse(Center.x - radius, Center.y - radius, Center.x + radius, Center.y + radius);
  }
  if (ShowSecondary) {
    DrawArrow(canvas, Center, ArrowSize + SecondaryLarger, SecondaryRotation, SecondaryColor);
    canvas.Font.Color = SecondaryColor;
    canvas.TextOut(Center.x, Center.y + SecondaryTextBottom, SecondaryText);
  }
  if (Show) {
    DrawArrow(canvas, Center, ArrowSize, 360 - mapRotation, clBlack);
    canvas.Font.Color = clWhite;
    canvas.Font.Bold = true;
    canvas.Font.Height = RoundToPage(60 * ArrowSize);
    canvas.TextOut(Center.x, Center.y + 25, "N");
    canvas.Font.Bold = false;
  }
}

TMapRect Upright(const TMapRect& area) {
  return {std::min(area.x1, area.x2), std::min(area.y1, area.y2), std::max(area.x1, area.x2),
          std::max(area.y1, area.y2)};
}

int RoundToPage(double value) {
  constexpr double Far = 1e6;
  return std::isnan(value) ? 0 : static_cast<int>(RoundToWhole(std::clamp(value, -Far, Far)));
}

float VectorAngle(float x, float y) {
  if (x == 0 && y == 0) return 0;
  const double angle = std::atan2(double{y}, double{x}) / Degree;
  const auto positive = static_cast<float>(angle < 0 ? angle + 360 : angle);
  return positive < 360 ? positive : 0;
}

void RotateAndTilt(float x, float y, float z, float angle, float tilt, float& turnedX, float& turnedY) {
  const double a = -angle * Degree, b = -tilt * Degree;
  const double sinA = std::sin(a), cosA = std::cos(a);
  turnedX = static_cast<float>(x * cosA - y * sinA);
  turnedY = static_cast<float>((x * sinA + y * cosA) * std::cos(b) + z * std::sin(b));
}

}  // namespace quorvel
