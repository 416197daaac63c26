#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <map>
#include <tuple>
#include <utility>

#include "common/results/ResultValues.h"
#include "common/text/Numbers.h"
#include "kernel/boundary/forcing/ForcingFile.h"
#include "kernel/model/Constants.h"
#include "tests/kernel/Weather.h"
#include "tests/program/Installation.h"
#include "tests/program/SmallProject.h"

namespace quorvel {
namespace {

// What a user reads from the results of whole runs must agree with what everybody knows of a summer's day.

class Physics : public Kernel {
 protected:
  void Simulate(const std::string& area, const std::string& startTime, const std::string& hours,
                const std::string& sections = "") {
    root.Write("ws/house/area.INX", area);
    root.Write("ws/house/day.vozo", SmallDescription(startTime, hours, sections));
    ASSERT_EQ(RunFile("day.vozo"), 0) << log;
  }

  // The results of a topic by time of day, "13.00.00".
  std::map<std::string, ResultValues> Results(const std::string& folder) {
    std::map<std::string, ResultValues> results;
    for (const auto& entry : std::filesystem::directory_iterator(root / ("ws/house/day_output/" + folder))) {
      TQDXFile header;
      if (entry.path().extension() == ".QDX" && header.ReadFile(entry.path().string()) == 0 &&
          header.SimFileState == fsNormal)
        results.emplace(header.simtime, ResultValues(header));
    }
    return results;
  }
};

// From sunrise to evening over asphalt, bare loam, water and grass.
TEST_F(Physics, SummerDayOverFourGrounds) {
  const struct Ground {
    const char *name, *profile, *plant;
    int i, j;  // a column in the middle of its quarter
  } grounds[] = {{"asphalt", "ASPHAL", "", 2, 2},
                 {"loam", "000000", "", 7, 2},
                 {"water", "WATER0", "", 2, 7},
                 {"grass", "000000", "000000", 7, 7}};
  const auto groundAt = [&](int i, int j) -> const Ground& { return grounds[(i >= 5) + 2 * (j >= 5)]; };
  Simulate(SmallArea(
               NoBuilding, [&](int i, int j) { return groundAt(i, j).plant; },
               [&](int i, int j) { return groundAt(i, j).profile; }),
           "04:00:00", "15");

  std::map<std::string, std::pair<double, std::string>> hottest;
  std::map<std::string, double> coolest;
  for (const auto& [time, result] : Results("surface"))
    for (const Ground& ground : grounds) {
      const int n = ground.j * Columns + ground.i;
      const auto at = [&, &result = result](const char* name) { return result.Variable(name)[n]; };
      const double surface = at("T Surface");
      if (!hottest.contains(ground.name) || surface > hottest[ground.name].first)
        hottest[ground.name] = {surface, time};
      if (!coolest.contains(ground.name) || surface < coolest[ground.name]) coolest[ground.name] = surface;

      // What the surface takes in of light and heat it gives to air, soil and evaporation. The light has just been
      // renewed, the fluxes are those of the light ten minutes before.
      if (std::string(ground.name) == "water") continue;  // takes light in below its surface
      const double light =
          (at("Q_Sw Direct Horizontal") + at("Q_Sw Diffuse Horizontal") + at("Q_Sw Reflected Received Horizontal")) *
          (1 - at("Surface Albedo"));
      EXPECT_NEAR(light + at("Q_Lw budget"), at("Sensible heat flux") + at("Latent heat flux") + at("Soil heat Flux"),
                  35)
          << ground.name << " at " << time;
    }

  EXPECT_GT(hottest["asphalt"].first, hottest["loam"].first + 3);
  EXPECT_GT(hottest["loam"].first, hottest["grass"].first + 3);
  EXPECT_GT(hottest["grass"].first, hottest["water"].first);
  EXPECT_GT(hottest["asphalt"].first - coolest["asphalt"], 20);
  EXPECT_LT(hottest["water"].first - coolest["water"], 4);
  EXPECT_GE(hottest["asphalt"].second, "12.");
  EXPECT_LT(hottest["asphalt"].second, "16.");
}

// A house in a wind from the west, at two in the afternoon.
TEST_F(Physics, HouseInWindAndSun) {
  Simulate(
      SmallArea([](int i, int j) { return i >= 4 && i <= 5 && j >= 4 && j <= 5 ? "9" : "0"; }, NoPlant, DefaultSoil),
      "13:00:00", "1");
  const auto air = Results("atmosphere"), ground = Results("surface");
  ASSERT_FALSE(air.empty());
  const auto wind = [&](int i, int j) {
    return air.rbegin()->second.Variable("Wind Speed")[j * Columns + i];  // the lowest level
  };
  const auto surface = [&](int i, int j) { return ground.rbegin()->second.Variable("T Surface")[j * Columns + i]; };
  EXPECT_LT(wind(6, 4), 0.6 * wind(1, 4)) << "behind the house";
  EXPECT_GT(wind(5, 2), wind(6, 4)) << "beside it";
  EXPECT_NEAR(wind(5, 2), wind(5, 7), 0.1 * wind(5, 2)) << "both sides alike";
  EXPECT_LT(surface(5, 6), surface(1, 1) - 5) << "the shade lies to the north";
}

// Nothing but level ground: no place differs from another beside it, across the wind.
TEST_F(Physics, LevelGroundIsTheSameEverywhere) {
  Simulate(SmallArea(NoBuilding, NoPlant, DefaultSoil), "12:00:00", "1");
  const auto results = Results("atmosphere");
  ASSERT_FALSE(results.empty());
  const ResultValues& air = results.rbegin()->second;
  for (const auto& [name, tolerance] : std::map<std::string, double>{
           {"Potential Air Temperature", 0.1}, {"Spec. Humidity", 0.1}, {"Wind Speed", 0.05}}) {
    const float* values = air.Variable(name);
    ASSERT_TRUE(values) << name;
    for (int k = 0; k < 10; ++k)
      for (int i = 0; i < Columns; ++i) {
        const auto at = [&](int j) { return values[(k * Columns + j) * Columns + i]; };
        for (int j = 1; j < Columns; ++j) EXPECT_NEAR(at(j), at(0), tolerance) << name << " " << i << " " << k;
      }
  }
}

// Nor does the air change along the wind: the mixing at the ground stays that of the logarithmic law.
TEST_F(Physics, LevelGroundIsTheSameAlongTheWind) {
  const struct {
    bool splitCells;
    const char* terrain;
    int firstLevel;  // of air, from 0
  } cases[] = {{false, "0", 0}, {true, "0", 0}, {false, "6", 2}};
  for (const auto& [splitCells, terrain, k] : cases) {
    SCOPED_TRACE(testing::Message() << "split " << splitCells << ", terrain " << terrain);
    Simulate(SmallArea(NoBuilding, NoPlant, DefaultSoil, splitCells, terrain), "06:00:00", "1");
    const auto results = Results("atmosphere");
    ASSERT_FALSE(results.empty());
    for (const char* name : {"Vertical Exchange Coef. Impuls", "Wind Speed"}) {
      const float* values = results.rbegin()->second.Variable(name);
      ASSERT_TRUE(values) << name;
      const float* row = values + (k * Columns + 5) * Columns;
      for (int i = 3; i < Columns - 1; ++i) EXPECT_NEAR(row[i], row[2], 0.15 * row[2]) << name << " " << i;
    }
  }
}

// Where the column of a grid turned by so many quarters lies on the unturned one.
std::pair<int, int> TurnedBack(int i, int j, int quarters) {
  for (int n = 0; n < quarters; ++n) i = std::exchange(j, Columns - 1 - i);
  return {i, j};
}

// A forced wind that holds for half an hour and then turns from west to south does so inside too, and not before.
TEST_F(Physics, ForcedWindReachesTheInside) {
  tFOFile weather;
  weather.fTimesteps = {Weather(MakeDateTime(2021, 6, 23, 12), 290, 8, 3, 270),
                        Weather(MakeDateTime(2021, 6, 23, 12, 30), 290, 8, 3, 270),
                        Weather(MakeDateTime(2021, 6, 23, 13), 290, 8, 3, 180)};
  weather.SaveToFile(root / "ws/house/turning.fox");
  for (const char* nudging : {"0", "1"}) {
    SCOPED_TRACE(testing::Message() << "nudging " << nudging);
    Simulate(SmallArea(NoBuilding, NoPlant, DefaultSoil), "12:00:00", "1",
             Element("FullForcing", Tag("fileName", "turning.fox") + Tag("forceWind", "1") + Tag("nudging", nudging)) +
                 Element("OutputSettings", Tag("mainFiles", "30")));
    auto results = Results("atmosphere");
    ASSERT_TRUE(results.contains("12.30.00"));
    const int middle = (3 * Columns + 5) * Columns + 5;  // 10.5 m above the ground
    const auto expectWind = [&](const ResultValues& air, double u, double v) {
      EXPECT_NEAR(air.Variable("Flow u")[middle], u, 0.4);
      EXPECT_NEAR(air.Variable("Flow v")[middle], v, 0.4);
    };
    expectWind(results.at("12.30.00"), 3, 0);
    expectWind(results.rbegin()->second, 0, 3);
  }
}

// A house, a tree, a lawn, a road, and a slope at the border, on a plateau of some height. On a turned grid they keep
// their places on the map, where the road leads 20 degrees south of east.
std::string PlaceOnPlateau(int height, const std::string& levels, int border = 2, int quarters = 0) {
  const auto matrix = [=](const std::string& name, const Choice& choice) {
    return Matrix(name, [&](int i, int j) { return std::apply(choice, TurnedBack(i, j, quarters)); });
  };
  const auto [treeI, treeJ] = TurnedBack(7, 3, 4 - quarters);
  const Choice zero = [](int, int) { return "0"; };
  const auto house = [](int i, int j) { return (i == 4 || i == 5) && (j == 4 || j == 5); };
  return DataFile(
      "INPX",
      Element("baseData") +
          Element("modelGeometry", Tag("grids-I", "10") + Tag("grids-J", "10") + Tag("grids-Z", "12") + Tag("dx", "3") +
                                       Tag("dy", "3") + Tag("dz-base", "3") + levels) +
          Element("nestingArea", Tag("numberNestinggrids", IntText(border))) +
          Element("dem",
                  matrix("terrainheight", [=](int i, int j) { return IntText(height + (i >= 7 && j >= 6 ? 3 : 0)); })) +
          Element("locationData", Tag("modelRotation", IntText(20 + 90 * quarters)) + Tag("location_Latitude", "50") +
                                      Tag("location_Longitude", "15")) +
          Element("defaultSettings") +
          Element("buildings2D", matrix("zTop", [=](int i, int j) { return house(i, j) ? "6" : "0"; }) +
                                     matrix("buildingNr", [=](int i, int j) { return house(i, j) ? "1" : "0"; }) +
                                     Matrix("zBottom", zero) + Matrix("fixedheight", zero)) +
          Element("simpleplants2D",
                  matrix("ID_plants1D", [](int i, int j) { return i <= 3 && j >= 7 ? "000000" : ""; })) +
          Element("3Dplants", Tag("rootcell_i", IntText(treeI + 1)) + Tag("rootcell_j", IntText(treeJ + 1)) +
                                  Tag("plantID", "CHERRY")) +
          Element("soils2D", matrix("ID_soilprofile", [](int, int j) { return j == 1 ? "ASPHAL" : "000000"; })));
}

// The same place has the same climate at 0 m and on a plateau, where the inflow is 1 K cooler, and on any levels.
TEST_F(Physics, SamePlaceOnAnyLevels) {
  const std::string split = Tag("useSplitting", "1");
  const std::string growing = Tag("useTelescoping_grid", "1") + Tag("verticalStretch", "10");
  const struct {
    int plateau;  // m
    std::string levels;
  } grids[] = {{0, ""}, {0, split}, {0, growing}, {6, ""}, {6, split}};
  const struct {
    const char *place, *quantity;
    int i, j;
    double tolerance;
  } cases[] = {{"road", "T Surface", 2, 1, 1.5},
               {"road", "Sensible heat flux", 2, 1, 40},
               {"lawn", "T Surface", 1, 8, 1.5},
               {"lawn", "Latent heat flux", 1, 8, 25},
               {"slope", "T Surface", 8, 8, 1.5},
               {"slope", "Latent heat flux", 8, 8, 25},
               {"open ground", "T Surface", 2, 5, 1.5},
               {"open ground", "T Air Rudida", 2, 5, 1.3},
               {"open ground", "Wind Speed Rudida", 2, 5, 0.4},
               {"open ground", "TMRT Rudida", 2, 5, 1}};
  std::vector<double> plain;
  for (const auto& [plateau, levels] : grids) {
    SCOPED_TRACE(testing::Message() << plateau << " m " << levels);
    Simulate(PlaceOnPlateau(plateau, levels), "13:00:00", "1");
    const auto results = Results("surface");
    ASSERT_FALSE(results.empty());
    std::vector<double> values;
    for (const auto& c : cases) values.push_back(results.rbegin()->second.Variable(c.quantity)[c.j * Columns + c.i]);
    if (plain.empty()) plain = values;
    for (std::size_t n = 0; n < values.size(); ++n)
      EXPECT_NEAR(values[n], plain[n], cases[n].tolerance) << cases[n].place << ", " << cases[n].quantity;
  }
}

// The same place has the same climate on a grid that is turned, even where house and slope are near its borders. Its
// walls are compared from the coolest to the hottest.
TEST_F(Physics, SamePlaceOnTurnedGrids) {
  const struct {
    int border;  // cells
    std::map<std::string, float> tolerances;
  } places[] = {
      {2, {{"Wind Speed", 0.05F}, {"Potential Air Temperature", 0.08F}, {"Spec. Humidity", 0.12F}, {"TKE", 0.015F}}},
      {0, {{"Wind Speed", 0.05F}, {"Potential Air Temperature", 0.13F}, {"Spec. Humidity", 0.15F}, {"TKE", 0.02F}}}};
  for (const auto& [border, tolerances] : places) {
    std::map<std::string, std::vector<float>> unturned;
    const auto compare = [&](const std::string& name, const std::vector<float>& values, float tolerance) {
      const std::vector<float>& expected = unturned.try_emplace(name, values).first->second;
      EXPECT_THAT(values, testing::Pointwise(testing::FloatNear(tolerance), expected)) << name;
    };
    for (const int quarters : {0, 1, 2, 3}) {
      SCOPED_TRACE(testing::Message() << border << " cells of border, " << quarters << " quarters");
      Simulate(PlaceOnPlateau(0, "", border, quarters), "13:00:00", "1");
      const auto air = Results("atmosphere"), facades = Results("buildings/dynamic");
      ASSERT_FALSE(air.empty() || facades.empty());
      for (const auto& [name, tolerance] : tolerances) {
        const float* values = air.rbegin()->second.Variable(name);
        std::vector<float> onMap(11 * Columns * Columns);
        for (int k = 0; k < 11; ++k)
          for (int i = 0; i < Columns; ++i)
            for (int j = 0; j < Columns; ++j) {
              const auto [mapI, mapJ] = TurnedBack(i, j, quarters);
              onMap[(k * Columns + mapJ) * Columns + mapI] = values[(k * Columns + j) * Columns + i];
            }
        compare(name, onMap, tolerance);
      }
      const ResultValues& facade = facades.rbegin()->second;
      const float* T = facade.Variable("Wall: Temperature Node 1/ outside");
      std::vector<float> walls(T, T + facade.Header().GetLayerSize());
      std::erase(walls, float(Missing));
      std::ranges::sort(walls);
      compare("walls", walls, 0.15F);
    }
  }
}

}  // namespace
}  // namespace quorvel
