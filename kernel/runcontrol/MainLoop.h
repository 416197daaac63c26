#pragma once

namespace quorvel {

// Carries the simulation from its start to its end, on the set-up model world and the balanced column. False when the
// fields became unstable or a result was not finite; their last state is then in a panic dump.
bool RunMainLoop();

}  // namespace quorvel
