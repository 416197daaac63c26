#include "kernel/runcontrol/reports/AreaPlan.h"

#include <string>

#include "common/text/Numbers.h"
#include "kernel/model/Log.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

bool AnyLevel(bool (*isPlant)(int, int, int), int i, int j) {
  for (int k = 1; k <= NZ - 1; ++k)
    if (isPlant(i, j, k)) return true;
  return false;
}

char PlanCharacter(int i, int j) {
  if (HasReceptor(i, j)) return 'R';
  if (BuildingBottom(i, j) != 0) return '=';
  if (BuildingHeight(i, j) != 0) return '#';
  if (AnyLevel(Is3DPlantCell, i, j)) return '*';
  if (AnyLevel(IsSimplePlantCell, i, j)) return '~';
  return '.';
}

void ListReceptors() {
  PostLogLine("*");
  PostLogLine("----- List of Receptors defined in Area : -----");
  PostLogLine("      Nr   ID   X,Y", fStSmall);
  int number = 0;
  for (const tReceptor& receptor : ReceptorList) {
    const std::string name = std::string(receptor.name.size() < 2 ? 2 - receptor.name.size() : 0, ' ') + receptor.name;
    PostLogLine("      " + IntText(number++, 2) + "   " + name + " " + IntText(receptor.i - NestingGrids, 3) + "," +
                    IntText(receptor.j - NestingGrids, 3),
                fStSmall);
  }
  PostLogLine("----------------------------------------------");
  PostLogLine("Total: " + IntText(number) + " Receptors");
}

char SourceMapCharacter(int i, int j) {
  const bool building = BuildingHeight(i, j) != 0, raised = BuildingBottom(i, j) != 0;
  if (building) return raised ? '=' : '#';
  if (raised) return '?';
  return SourceIndexGrid(i, j) >= 0 ? '*' : '.';
}

// Draws the area without its nesting border into the log, a character for each column, north at the top.
void DrawAreaMap(char (*characterOf)(int i, int j)) {
  const std::string border = std::string(13, ' ') + std::string(NX - 2 * NestingGrids, '_') + " ";
  PostLogLine(border, fStGraph);
  for (int j = NY - NestingGrids; j > NestingGrids; --j) {
    std::string row = std::string(12, ' ') + "|";
    for (int i = NestingGrids + 1; i <= NX - NestingGrids; ++i) row += characterOf(i, j);
    PostLogLine(row + "| ", fStGraph);
  }
  PostLogLine(border, fStGraph);
}

}  // namespace

void WriteAreaPlan() {
  PostLogLine("*");
  PostLogLine("$$ This is how the present constellation looks like : ");
  DrawAreaMap(PlanCharacter);
  PostLogLine(" \"#\" Building, \"=\" Overhanging Building, \"~\" Simple Plant \"*\" 3D Plant \"R\" Receptor",
              fStGraph);
  if (!ReceptorList.empty()) ListReceptors();
}

void LogSourceMap() {
  PostLogLine("*");
  PostLogLine(" Defined Sources:");
  DrawAreaMap(SourceMapCharacter);
  PostLogLine(" \"#\" Building, \"=\" Overhanging Building, \"*\" Source ", fStGraph);
}

}  // namespace quorvel
