#pragma once

#include <functional>
#include <string>

#include "tests/kernel/KeyedText.h"

namespace quorvel {

// The files of a project of 10 x 10 x 10 cells of 3 m on a summer's day.

inline constexpr int Columns = 10;
using Choice = std::function<std::string(int i, int j)>;  // by column, from 0

inline std::string NoBuilding(int, int) { return "0"; }
inline std::string NoPlant(int, int) { return ""; }
inline std::string DefaultSoil(int, int) { return "000000"; }

inline std::string Matrix(const std::string& name, const Choice& choice) {
  std::string text = "<" + name + " type=\"matrix-data\" dataI=\"10\" dataJ=\"10\">\n";
  for (int j = Columns - 1; j >= 0; --j)  // from north to south
    for (int i = 0; i < Columns; ++i) text += choice(i, j) + (i < Columns - 1 ? "," : "\n");
  return text + "</" + name + ">\n";
}

inline std::string SmallArea(const Choice& buildingTops, const Choice& plants, const Choice& soils,
                             bool splitCells = false, const std::string& terrain = "0") {
  const Choice none = [](int, int) { return "0"; };
  return DataFile(
      "INPX",
      Element("baseData", "") +
          Element("modelGeometry", Tag("grids-I", "10") + Tag("grids-J", "10") + Tag("grids-Z", "10") + Tag("dx", "3") +
                                       Tag("dy", "3") + Tag("dz-base", "3") +
                                       Tag("useSplitting", splitCells ? "1" : "0")) +
          Element("nestingArea", Tag("numberNestinggrids", terrain == "0" ? "2" : "0")) +
          Element("dem", Matrix("terrainheight", [&](int, int) { return terrain; })) +
          Element("locationData", Tag("location_Latitude", "50") + Tag("location_Longitude", "15") +
                                      Tag("locationTimeZone_Longitude", "15")) +
          Element("defaultSettings", "") +
          Element("buildings2D",
                  Matrix("zTop", buildingTops) + Matrix("zBottom", none) +
                      Matrix("buildingNr", [&](int i, int j) { return buildingTops(i, j) == "0" ? "0" : "1"; }) +
                      Matrix("fixedheight", none)) +
          Element("simpleplants2D", Matrix("ID_plants1D", plants)) +
          Element("soils2D", Matrix("ID_soilprofile", soils)));
}

inline std::string SmallDescription(const std::string& startTime, const std::string& hours,
                                    const std::string& sections = "") {
  return DataFile("VOZO",
                  Element("mainData", Tag("simName", "Day") + Tag("INXFile", "area.INX") + Tag("filebaseName", "Day") +
                                          Tag("startDate", "23.06.2021") + Tag("startTime", startTime) +
                                          Tag("simDuration", hours) + Tag("windSpeed", "2") + Tag("windDir", "270")) +
                      Element("TimeSteps", Tag("dt_step00", "5") + Tag("dt_step01", "5") + Tag("dt_step02", "5")) +
                      Element("Parallel", Tag("CPUdemand", "CPU=2")) + sections);
}

}  // namespace quorvel
