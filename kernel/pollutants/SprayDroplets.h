#pragma once

namespace quorvel {

// The droplets of the water spray. Written by InitWaterSprayModel.
extern double SprayDropletMass;        // mg
extern double SprayDropletRadius;      // m
extern double SpraySettlingVelocity;   // m/s
extern double SprayVentilationFactor;  // evaporation of the falling droplet against one at rest, 1 to 2

}  // namespace quorvel
