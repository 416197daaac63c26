#include "kernel/radiation/ViewDirections.h"

#include <algorithm>
#include <cmath>

#include "common/text/Numbers.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/grid/GridLogic.h"

namespace quorvel {

namespace {

std::vector<tTraceAngle> Ring(double height, int azimuthStep) {
  const int count = std::max(int(RoundToWhole(360.0 / azimuthStep * CosDeg(height))), 4);
  std::vector<tTraceAngle> ring;
  for (int n = 0; n < count; ++n) ring.push_back({height, 360.0 / count / 2 + 360.0 / count * n});
  return ring;
}

}  // namespace

tViewRings MakeViewRings(int heightStep, int azimuthStep) {
  tViewRings rings = {{{-90, 0}}};
  const int last = int(RoundToWhole(double(180 - heightStep) / heightStep));
  for (int n = 0; n <= last; ++n) rings.push_back(Ring(heightStep * n + heightStep / 2.0 - 90, azimuthStep));
  rings.push_back({{90, 0}});
  return rings;
}

int HalvesOfView(const tTraceAngle& direction) {
  const auto [height, azimuth] = direction;
  int halves = 0;
  if (height > 0) halves |= 1 << ViewUp;
  if (height < 0) halves |= 1 << ViewDown;
  if (std::abs(height) == 90) return halves;
  halves |= 1 << (azimuth >= 270 || azimuth < 90 ? ViewNorth : ViewSouth);
  halves |= 1 << (azimuth < 180 ? ViewEast : ViewWest);
  return halves;
}

}  // namespace quorvel
