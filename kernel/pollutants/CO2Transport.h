#pragma once

namespace quorvel {

// Fills the air with the background concentration.
void InitCO2Concentration();

// Carries CO2 with wind and turbulence, one main time step of dt seconds.
void CalcCO2Transport(double dt);

}  // namespace quorvel
