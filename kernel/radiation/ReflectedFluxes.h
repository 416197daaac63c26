#pragma once

namespace quorvel {

// The reflected light and the longwave radiation that arrive from all sides at the air cells and the faces of walls,
// and at the pedestrian level: from the view spheres when they are on, else from the view factors.
void CalcReflectionAndLongwaveFluxes();

}  // namespace quorvel
