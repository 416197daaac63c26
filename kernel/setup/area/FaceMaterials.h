#pragma once

#include <string>

namespace quorvel {

// Put the walls and greenings of the area input on the faces of a cell, walls first. An empty identifier leaves its
// face as it is; an unknown wall becomes the default item, an unknown greening or one without a wall none.
void AssignWallMaterials(int i, int j, int k, const std::string& idX, const std::string& idY, const std::string& idZ,
                         bool isSingleWall);
void AssignGreeningMaterials(int i, int j, int k, const std::string& idX, const std::string& idY,
                             const std::string& idZ);

}  // namespace quorvel
