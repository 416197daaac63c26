#pragma once

namespace quorvel {

// The wind-sector analysis: the wind around the obstacles for 16 inflow directions, computed and written before the
// simulation. Does nothing unless the description asks for it (BoughwayActive).
// False, after a panic dump, when the wind of a sector has become unstable.
[[nodiscard]] bool RunBoughwayAnalysis();

}  // namespace quorvel
