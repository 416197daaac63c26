#pragma once

#include <array>
#include <string>

namespace quorvel {

// Reads the area input into the shared state: sizes, location, columns, plants, receptors, buildings and, for an area
// that is designed in three dimensions, its solid cells and their faces. Sizes all model arrays on the way. A run
// loads the area twice: for the settings and again for the simulation itself.
// False, with a message in the log, when the file cannot be used.
bool LoadAreaInputFile(const std::string& fileName);

// The same for the file alone: 1, or -1 without a file, -2 when it is no area input or its sizes are wrong, -4 when a
// default wall is unknown, -5 when it needs more memory than there is. Raises std::runtime_error when a part of the
// file is missing.
int LoadModelINX(const std::string& fileName);

// What the loader leaves for the gridding
extern bool IsFull3DDesign;  // solid cells and faces come from the area input

// Georeference of the area
extern std::array<float, 2> GeorefLowerLeft;  // easting and northing of the lower left corner, m
extern int UTMZone;                           // -1 = unknown
extern std::string ProjectionSystem;

}  // namespace quorvel
