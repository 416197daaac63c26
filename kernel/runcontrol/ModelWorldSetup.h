#pragma once

namespace quorvel {

// Loads the area input and builds the model world from it: grid, terrain, buildings, soils, plants, objects and
// sources. False, with the reason in the log, when the area can't be simulated.
bool BuildModelWorld();

}  // namespace quorvel
