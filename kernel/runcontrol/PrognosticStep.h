#pragma once

namespace quorvel {

// One main time step of dt seconds: all prognostic equations, each on the results of those before it. Walls and ground
// surfaces run at an interval of their own.
void PrognosticStep(double dt, bool withSurfaces);

}  // namespace quorvel
