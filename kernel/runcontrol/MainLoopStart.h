#pragma once

namespace quorvel {

// Brings all fields from the balanced column into their first state: wind around the obstacles, radiation, plants,
// turbulence, temperature and humidity.
void StartMainLoop();

}  // namespace quorvel
