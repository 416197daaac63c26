#include "kernel/pollutants/PollutantFields.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/runcontrol/AreaPlan.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Log.h"

namespace quorvel {

namespace {

char MapCharacter(int i, int j) {
  const bool building = BuildingHeight(i, j) != 0, raised = BuildingBottom(i, j) != 0;
  if (building) return raised ? '=' : '#';
  if (raised) return '?';
  return SourceIndexGrid(i, j) >= 0 ? '*' : '.';
}

}  // namespace

void LogSourceMap() {
  PostLogLine("*");
  PostLogLine(" Defined Sources:");
  DrawAreaMap(MapCharacter);
  PostLogLine(" \"#\" Building, \"=\" Overhanging Building, \"*\" Source ", fStGraph);
}

}  // namespace quorvel
