#pragma once

namespace quorvel {

// Predict a component of the wind dt seconds ahead, as if there were no pressure: carried by the wind, mixed by
// turbulence, slowed by walls, ground and leaves, and w driven by the warmth of the air. UWind, VWind and WWind hold
// the results, laid out as UFace, VFace and WFace, which keep the old wind. One after another: they share work fields.
void ADI_U(double dt);
void ADI_V(double dt);
void ADI_W(double dt);

}  // namespace quorvel
