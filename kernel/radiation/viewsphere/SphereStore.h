#pragma once

#include <array>
#include <vector>

#include "common/system/Field.h"
#include "kernel/model/grid/GridCell.h"
#include "kernel/radiation/ViewDirections.h"

namespace quorvel {

// How the view spheres lie in memory: some 20 bytes for each direction of a cell. The angles and weights of the
// directions are kept once for each resolution.

struct tSphereDirection {
  tTraceAngle angle;
  int ring;
  int sector;                      // of the pedestrians' eight sectors
  std::array<double, 6> weight{};  // in the halves of the view, by tViewDir; 0 = not in that half
};
using tSphereDirections = std::vector<tSphereDirection>;

// Everything that a direction can end on has a number.
enum tSeenKind { SeenNothing, SeenSky, SeenColumn, SeenWall, SeenBuilding };
struct tSeenObject {
  tSeenKind kind = SeenNothing;
  tGridCell2D column{-1, -1};  // of the ground
  int index = -1;              // position in WallElements; for a face without an element the building
};
int NumberOfSeenObjects();
int NumberOf(const tSeenObject& object);
tSeenObject SeenObjectOf(int number);

// What a direction of a cell sees.
struct tSeen {
  double transmission = 0;  // of the leaves on the way
  int object = 0;           // number of the object
  int leaves = 0;           // number of the first cell with leaves on the way, 0 = none
};

// The spheres of one level, indexed (i, j, direction). Solid cells see nothing.
struct tSphereLevel {
  const tSphereDirections* directions = nullptr;
  Field3<tSeen> seen;
  Field3<float> distance;  // to what is seen, m
};

// Written by CalcIndexedViewSphere.
extern std::vector<tSphereLevel> SphereLevels;  // by level
extern std::vector<tGridCell> LeafCells;        // cells with leaves by number, in the order of i, j and k

// What an object or a cell with leaves sends out in all directions, W/m².
struct tSource {
  double SW = 0, LW = 0;
};
// By number, as the last radiation update found them.
extern std::vector<tSource> ObjectSources, LeafSources;
tSource SourceOf(const tSeenObject& object);
tSource SourceOfLeaves(const tGridCell& cell);

}  // namespace quorvel
