#pragma once

namespace quorvel {

// The model of the water spray: the properties of its droplets, once, and one main time step of dt seconds.
void InitWaterSprayModel();
void CalcWaterSpray(double dt);

}  // namespace quorvel
