#include "kernel/output/partners/BuildingExport.h"

#include <algorithm>
#include <array>
#include <map>

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/surfaces/buildings/BuildingWall.h"

namespace quorvel {

namespace {

using Wall = const TBuildingWall&;

double SkyViewFactor(Wall wall) {
  const auto& [i, j, k] = wall.WallCell;
  return FaceViewShedGrid(i, j, k, FaceOfViewDir(wall.ViewDir)).Sky;
}

double WindPressure(Wall wall) {
  const auto& [i, j, k] = wall.FreeCell;
  const double normal = (*std::array{&UWind, &VWind, &WWind}[FaceOfViewDir(wall.ViewDir)])(i, j, k);
  return 0.613 * normal * normal;
}

double Shading(Wall wall) {
  const tMicroclimate& air = wall.WallMicroClimate;
  return DirectSWTop * air.lambert > 0 ? 1 - std::min(air.Rad_Sw_Dir, DirectSWTop) / DirectSWTop : 1;
}

// Six columns, one for each orientation.
struct ColumnGroup {
  const char* name;
  double (*valueOf)(Wall wall);
  const char* meanName = nullptr;  // of a seventh with the mean of the six
  bool byArea = true;              // else all elements count alike
};

constexpr ColumnGroup Groups[] = {
    {"AirTempInFrontOfFacade", [](Wall w) { return w.WallMicroClimate.Tair - ZeroCelsius; },
     "AirTempInFrontOfAllFacades_MEAN"},
    {"RelativeAirHumidityInFrontOfFacade",
     [](Wall w) { return CalcRelativeHumidity(w.WallMicroClimate.qAir, w.WallMicroClimate.Tair); },
     "RelativeAirHumidityInFrontOfAllFacades_MEAN"},
    {"DirectShortwaveIncomingOnFacade",
     [](Wall w) { return w.WallMicroClimate.Rad_Sw_Dir * w.WallMicroClimate.lambert; }},
    {"DiffuseShortwaveIncomingOnFacade", [](Wall w) { return w.WallMicroClimate.Rad_SW_Diff; }},
    {"LongwaveIncomingOnFacade", [](Wall w) { return w.WallMicroClimate.Rad_LW_Input; }},
    {"ReflectedShortwaveIncomingOnFacade", [](Wall w) { return w.WallMicroClimate.Rad_SW_Reflected_Input; }},
    {"SkyViewFactorOfFacade", SkyViewFactor},
    {"AirPressureOnFacade", WindPressure},
    {"WallShadingAtFacade", Shading, nullptr, false},
    {"WindSpeedInFrontOfFacade", [](Wall w) { return w.WallMicroClimate.WindSpeed_AtSurface; },
     "WindSpeedInFrontOfAllFacades_MEAN"},
};

constexpr std::pair<tViewDir, const char*> Orientations[] = {{ViewUp, "_TOP"},      {ViewDown, "_BOT"},
                                                             {ViewNorth, "_NORTH"}, {ViewEast, "_EAST"},
                                                             {ViewSouth, "_SOUTH"}, {ViewWest, "_WEST"}};

struct OrientationSums {
  int elements = 0;
  double area = 0;
  std::array<double, std::size(Groups)> ofGroup{};
};
using BuildingSums = std::array<OrientationSums, 6>;  // by tViewDir

std::string HeaderLine() {
  std::string line = "Date,Time,";
  for (const ColumnGroup& group : Groups) {
    for (const auto& [direction, suffix] : Orientations)
      line += group.name + std::string(direction == ViewNorth && group.meanName ? "_North" : suffix) + ",";
    if (group.meanName) line += group.meanName + std::string(",");
  }
  for (const auto& [direction, suffix] : Orientations)
    line += "FacadeSurfaceAreaInSquareMeters" + std::string(suffix) + ",";
  return line;
}

// 17 significant digits, then zeros up to the 17th decimal.
std::string Field(double value) {
  constexpr int digits = 17;
  const int wholeDigits = std::abs(value) < 1 ? 0 : std::ssize(FixedText(std::trunc(std::abs(value)), 0));
  const int decimals = std::max(digits - wholeDigits, 1);
  return ResultText(value, decimals) + std::string(digits - decimals, '0') + ",";
}

std::string Row(const BuildingSums& building) {
  std::string row = ModelDateISOStr() + "," + ReplaceAll(ModelTimeStr(), ".", "-") + ",";
  for (std::size_t n = 0; n < std::size(Groups); ++n) {
    double sum = 0;
    int present = 0;
    for (const auto& [direction, suffix] : Orientations) {
      const OrientationSums& faces = building[direction];
      const double mean =
          faces.area > 0 ? faces.ofGroup[n] / (Groups[n].byArea ? faces.area : faces.elements) : Missing;
      if (faces.area > 0) sum += mean, ++present;
      row += Field(mean);
    }
    if (Groups[n].meanName) row += Field(sum != 0 ? sum / present : Missing);
  }
  for (const auto& [direction, suffix] : Orientations) row += Field(building[direction].area);
  return row;
}

std::map<int, BuildingSums> SumsOfListedBuildings() {
  std::map<int, BuildingSums> buildings;
  for (const int number : BPSBuildingNumbers) buildings[number] = {};
  for (Wall wall : WallElements) {
    const auto building = buildings.find(wall.BuildingNr_ORIG);
    if (building == buildings.end() || wall.ViewDir < ViewEast || wall.ViewDir > ViewUp) continue;
    OrientationSums& faces = building->second[wall.ViewDir];
    ++faces.elements;
    faces.area += wall.CellArea;
    for (std::size_t n = 0; n < std::size(Groups); ++n)
      faces.ofGroup[n] += Groups[n].valueOf(wall) * (Groups[n].byArea ? wall.CellArea : 1);
  }
  return buildings;
}

}  // namespace

void ExportBuildingCSV() {
  for (const auto& [number, building] : SumsOfListedBuildings()) {
    const std::string name = "CSV_Building_" + IntText(number) + ".csv";
    if (FileExists(BuildingsBPSFolder + "/" + name))
      AppendToSeries(BuildingsBPSFolder, name, {Row(building)});
    else
      WriteResultLines(BuildingsBPSFolder, name, {HeaderLine(), Row(building)});
  }
}

}  // namespace quorvel
