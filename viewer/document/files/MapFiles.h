#pragma once

#include <string>

#include "viewer/document/VistrelMap.h"

namespace quorvel {

// Saving and loading as the user's commands do it: with the overlay's metafile and the camera path that belong to the
// map. Each tells the user what went wrong, and returns whether it succeeded. A file that can't be read leaves the open
// map as it is. The caller sets MapFileName and MapChanged; only when the memory runs out in the middle of a load is
// the map's file name taken away, so that the torso can't be saved over a sound map.

bool SaveMapFile(const std::string& name, TVistrelMap& map);
bool LoadMapFile(const std::string& name, bool StyleOnly, TVistrelMap& map);  // VSMX
bool LoadMapOldFormat(const std::string& name, bool StyleOnly);               // VSM, into GlobalMap

// Either of them, by the file's extension, into GlobalMap.
bool LoadAnyMapFile(const std::string& name, bool StyleOnly);

}  // namespace quorvel
