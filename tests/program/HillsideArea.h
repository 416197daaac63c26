#pragma once

#include <string>

#include "common/text/Numbers.h"
#include "tests/kernel/KeyedText.h"
#include "tests/program/SmallProject.h"

namespace quorvel {

// An area of 10 x 10 x 10 cells of 3 m, designed cell by cell. All counts from 0.
namespace hillside {

// Two steps up to the east.
inline int TerrainCells(int i) { return i >= 8 ? 2 : i >= 6 ? 1 : 0; }

// It stands at the foot of the slope and on its first step; its top floor overhangs to the west.
inline bool IsHouse(int i, int j, int k) {
  return (j == 4 || j == 5) && i >= (k == 2 ? 3 : 4) && i <= 6 && k >= TerrainCells(i) && k <= 2;
}

inline std::string WallsOfCell(int i, int j, int k) {
  const auto between = [&](int ni, int nj, int nk) -> std::string {
    const bool inAir = k >= TerrainCells(i) && nk >= TerrainCells(ni);
    return inAir && IsHouse(i, j, k) != IsHouse(ni, nj, nk) ? "000000" : "";
  };
  const std::string walls = between(i - 1, j, k) + "," + between(i, j - 1, k) + "," + between(i, j, k - 1);
  return walls == ",," ? "" : walls;
}

inline std::string Cells(const std::string& key, const std::string& lines) {
  return "<" + key + " type=\"sparematrix-3D\" dataI=\"10\" dataJ=\"10\" zlayers=\"10\" defaultValue=\"\">\n" + lines +
         "</" + key + ">\n";
}

// A line for every cell that has a value.
template <class Value>
std::string Lines(const Value& valueOf) {
  std::string lines;
  for (int i = 0; i < Columns; ++i)
    for (int j = 0; j < Columns; ++j)
      for (int k = 0; k < Columns; ++k)
        if (const std::string value = valueOf(i, j, k); !value.empty())
          lines += IntText(i) + "," + IntText(j) + "," + IntText(k) + "," + value + "\n";
  return lines;
}

inline std::string Tree(const std::string& i, const std::string& j) {
  return Element("3Dplants", Tag("rootcell_i", i) + Tag("rootcell_j", j) + Tag("plantID", "CHERRY") +
                                 Tag("name", "Cherry " + i) + Tag("observe", "1"));
}

}  // namespace hillside

// Besides slope and house: a green wall and roof, fences on the plain and on the top, a sun sail, a lawn, a road, two
// trees.
inline std::string HillsideArea() {
  using namespace hillside;
  const auto all = [](const char* value) -> Choice { return [value](int, int) { return value; }; };
  return DataFile(
      "INPX",
      Element("baseData", "") +
          Element("modelGeometry", Tag("grids-I", "10") + Tag("grids-J", "10") + Tag("grids-Z", "10") + Tag("dx", "3") +
                                       Tag("dy", "3") + Tag("dz-base", "3") + Tag("isFull3DDesign", "1")) +
          Element("nestingArea", Tag("numberNestinggrids", "2")) +
          Element("locationData", Tag("location_Latitude", "50") + Tag("modelRotation", "30")) +
          Element("defaultSettings", "") +
          Element("buildings2D", Matrix("zTop", all("0")) + Matrix("zBottom", all("0")) +
                                     Matrix("buildingNr", all("0")) + Matrix("fixedheight", all("0"))) +
          Element("dem", Matrix("terrainheight", [](int i, int) { return IntText(3 * TerrainCells(i)); })) +
          Element("simpleplants2D", Matrix("ID_plants1D", [](int, int j) { return j == 0 ? "000000" : ""; })) +
          Element("sources2D", Matrix("ID_sources", [](int, int j) { return j == 1 ? "ROAD08" : ""; })) +
          Element("soils2D", Matrix("ID_soilprofile", all("000000"))) + Tree("3", "2") + Tree("9", "9") +
          Element("modelGeometry3D", Tag("grids3D-I", "10") + Tag("grids3D-J", "10") + Tag("grids3D-K", "10")) +
          Element("dem3D",
                  Cells("terrainflag", Lines([](int i, int, int k) { return k < TerrainCells(i) ? "1" : ""; }))) +
          Element("buildings3D", Cells("buildingFlagAndNr",
                                       Lines([](int i, int j, int k) { return IsHouse(i, j, k) ? "1,1" : ""; }))) +
          Element("WallDB", Cells("ID_wallDB", Lines(WallsOfCell))) +
          Element("SingleWallDB", Cells("ID_singlewallDB", "1,2,0,WOOFEN,,\n8,2,2,,GLASSC,\n2,7,1,,,SUNSAI\n")) +
          Element("GreeningDB", Cells("ID_GreeningDB", "4,4,0,IVYTRE,,\n5,5,3,,,EXTROO\n")));
}

}  // namespace quorvel
