#include "kernel/radiation/viewsphere/SphereStore.h"

#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

std::vector<tSphereLevel> SphereLevels;
std::vector<tGridCell> LeafCells;

namespace {

// The first number of each kind.
int FirstOf(tSeenKind kind) {
  switch (kind) {
    case SeenColumn:
      return 2;
    case SeenWall:
      return 2 + NX * NY;
    case SeenBuilding:
      return 2 + NX * NY + static_cast<int>(WallElements.size());
    default:
      return kind;
  }
}

}  // namespace

int NumberOfSeenObjects() { return FirstOf(SeenBuilding) + BuildingCount + 1; }

int NumberOf(const tSeenObject& object) {
  switch (object.kind) {
    case SeenColumn:
      return FirstOf(SeenColumn) + (object.column.i - 1) * NY + object.column.j - 1;
    case SeenWall:
    case SeenBuilding:
      return FirstOf(object.kind) + object.index;
    default:
      return object.kind;
  }
}

tSeenObject SeenObjectOf(int number) {
  if (number >= FirstOf(SeenBuilding)) return {SeenBuilding, {-1, -1}, number - FirstOf(SeenBuilding)};
  if (number >= FirstOf(SeenWall)) return {SeenWall, {-1, -1}, number - FirstOf(SeenWall)};
  if (number < FirstOf(SeenColumn)) return {tSeenKind(number)};
  const int column = number - FirstOf(SeenColumn);
  return {SeenColumn, {column / NY + 1, column % NY + 1}};
}

}  // namespace quorvel
