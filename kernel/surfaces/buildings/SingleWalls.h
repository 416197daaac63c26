#pragma once

namespace quorvel {

// One surface step of all single walls: thin walls with air on both sides and one temperature. The elements have their
// microclimate by then.
void CalcSingleWalls(double dt);

}  // namespace quorvel
