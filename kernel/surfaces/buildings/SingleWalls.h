#pragma once

namespace quorvel {

// One surface step of all single walls: thin walls with one temperature and air on both sides, or on one before a house
// or a step of terrain. The elements have their microclimate by then.
void CalcSingleWalls(double dt);

}  // namespace quorvel
