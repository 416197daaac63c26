#pragma once

namespace quorvel {

// PENDING: the plants and the substrate on a wall
class tGreening {
 public:
  tGreening(int greeningDBIndex, int parentWall) : GreeningDBIndex(greeningDBIndex), ParentWallIdx(parentWall) {}

  int GreeningDBIndex;
  int ParentWallIdx;  // position in WallElements
};

}  // namespace quorvel
