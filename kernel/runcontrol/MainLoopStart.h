#pragma once

namespace quorvel {

// Brings all fields from the balanced column into their first state: wind around the obstacles, radiation, plants,
// turbulence, temperature and humidity. False, after a panic dump, when the wind became unstable.
[[nodiscard]] bool StartMainLoop();

}  // namespace quorvel
