#include "viewer/scene3d/Camera.h"

#include <cmath>
#include <numbers>

namespace quorvel {
namespace {

double Sin(double degrees) { return std::sin(degrees * std::numbers::pi / 180); }
double Cos(double degrees) { return std::cos(degrees * std::numbers::pi / 180); }

// Turns (a, b) counter-clockwise.
void Turn(double& a, double& b, double degrees) {
  const double turnedA = a * Cos(degrees) - b * Sin(degrees);
  b = a * Sin(degrees) + b * Cos(degrees);
  a = turnedA;
}

float Wrapped(float degrees) {
  const float angle = degrees - 360 * std::floor(degrees / 360.0);
  return angle >= 0 && angle < 360 ? angle : 0;
}

float InterpolateAngle(double a, double b, double t) {
  if (a - b > 180) return a + t * (b - a + 360);
  if (a - b < -180) return a + t * (b - a - 360) + 360;
  return a + t * (b - a);
}

}  // namespace

void TCamera::ResetSettings() {
  Position = {.ViewerPosx = Position.ViewerPosx, .ViewerPosy = Position.ViewerPosy};
  globalview = true;
}

void TCamera::Switchviewmode() {
  double x = Position.tx, y = Position.ty, z = Position.tz;
  if (globalview) {
    Turn(y, z, -Position.vertical);
    Turn(x, y, -Position.horizontal);
  } else {
    Turn(x, y, Position.horizontal);
    Turn(y, z, Position.vertical);
  }
  Position.tx = x;
  Position.ty = y;
  Position.tz = z;
  globalview = !globalview;
}

TCameraPosition TCamera::GlobalPosition() const {
  TCamera copy = *this;
  if (!globalview) copy.Switchviewmode();
  return copy.Position;
}

void TCamera::UpdateCameralocation() {
  Position.horizontal = Wrapped(Position.horizontal);
  Position.vertical = Wrapped(Position.vertical);
  TCamera standing = *this;
  if (globalview) standing.Switchviewmode();
  Position.ViewerPosx = 0 - standing.Position.tx;  // never "-0"
  Position.ViewerPosy = 0 - standing.Position.ty;
}

void TCamera::Shift(double x, double y, double z) {
  Position.tx += x;
  Position.ty += y;
  Position.tz += z;
  UpdateCameralocation();
}

void TCamera::moveforward(float step) {
  if (globalview)
    Shift(0, -step * Cos(Position.vertical), -step * Sin(Position.vertical));
  else
    Shift(-step * Sin(Position.horizontal), -step * Cos(Position.horizontal), 0);
}

void TCamera::moveright(float step) {
  if (globalview)
    Shift(-step, 0, 0);
  else
    Shift(-step * Cos(Position.horizontal), step * Sin(Position.horizontal), 0);
}

void TCamera::moveup(float step) {
  if (globalview)
    Shift(0, step * Sin(Position.vertical), -step * Cos(Position.vertical));
  else
    Shift(0, 0, -step);
}

void TCamera::zoomin(float step) {
  if (globalview) return Shift(0, 0, step);
  const double descent = std::abs(step * Cos(Position.vertical));  // in both directions
  Shift(-step * Sin(Position.horizontal), -step * Cos(Position.horizontal), descent);
}

void TCamera::LookUp(float step) {
  Position.vertical += step;
  UpdateCameralocation();
}

void TCamera::Lookright(float step) {
  Position.horizontal += globalview ? -step : step;
  UpdateCameralocation();
}

void TCamera::changeHeight(float change) {
  const bool global = globalview;
  if (global) Switchviewmode();
  Position.tz += change;
  if (global) Switchviewmode();
}

TCameraPosition InterpolateCameraPosition(const TCameraPosition& a, const TCameraPosition& b, float t) {
  return {.vertical = InterpolateAngle(a.vertical, b.vertical, t),
          .horizontal = InterpolateAngle(a.horizontal, b.horizontal, t),
          .tx = std::lerp(a.tx, b.tx, t),
          .ty = std::lerp(a.ty, b.ty, t),
          .tz = std::lerp(a.tz, b.tz, t)};
}

}  // namespace quorvel
