#pragma once

#include <vector>

namespace quorvel {

// A direction in which a ray leaves a cell, in degrees.
struct tTraceAngle {
  double height = 0;   // -90 = straight down, 90 = straight up
  double Azimuth = 0;  // 0 = +y, 90 = +x
};

// The directions of a sphere by rings of equal height, from the nadir to the zenith, each a ring of its own.
using tViewRings = std::vector<std::vector<tTraceAngle>>;

// Rings and, at the horizon, directions every so many degrees; at least 4 directions in a ring.
tViewRings MakeViewRings(int heightStep, int azimuthStep);

// The halves of the sphere that a direction belongs to, by tViewDir: one bit for each. The poles belong to none of the
// horizontal halves, a horizontal direction to none of the vertical ones.
int HalvesOfView(const tTraceAngle& direction);

}  // namespace quorvel
