#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "common/results/QDXFile.h"
#include "common/text/Strings.h"
#include "kernel/model/Clock.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/OutputFolders.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/FloatFile.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {

// A result pair as its readers see it.
struct ResultPair {
  TQDXFile header;
  std::vector<float> data;

  explicit ResultPair(const std::string& path) {
    EXPECT_EQ(header.ReadFile(path + ".QDX"), 0) << path;
    data = ReadFloats(path + ".QDT");
  }

  // The value of a variable, by its name without the unit, in a cell of the file; for facades of one of its faces.
  float At(const std::string& variable, int i, int j, int k = 1, int face = 0) const {
    const auto name = std::find_if(header.nameVars.begin(), header.nameVars.end(),
                                   [&](const std::string& text) { return Trim(text) == variable; });
    if (name == header.nameVars.end()) ADD_FAILURE() << "no variable " << variable;
    const auto place = ((k - 1) * header.GridsJ + j - 1) * header.GridsI + i - 1;
    return data.at(header.GetVariableStart(int(name - header.nameVars.begin()) + 1) + place * header.DataPerVariable +
                   face);
  }
};

// A small world whose results go to a folder of the test. All topics are off.
class OutputWorld : public testing::Test {
 protected:
  void SetUp() override { Start(8, 8, 6, 2); }

  void Start(int nx, int ny, int nz, double cellSize) {
    EmptyWorld(nx, ny, nz, cellSize);
    for (bool* topic :
         {&OutputAgents, &OutputAtmosphere, &OutputBuildings, &OutputObjects, &OutputFrondel, &OutputNesting,
          &OutputRadiation, &OutputSoil, &OutputSolarAccess, &OutputSurface, &OutputVegetation})
      *topic = false;
    SimName = "Test", OutputBaseName = "Run", SimOutputFolder = folder.Path();
    LogOf([] { EXPECT_TRUE(SetupOutputFolders()); });
  }

  // Files below the folder of the results, with their paths from there.
  std::vector<std::string> Files() const {
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.Path()))
      if (entry.is_regular_file()) files.push_back(std::filesystem::relative(entry.path(), folder.Path()));
    std::sort(files.begin(), files.end());
    return files;
  }

  TemporaryFolder folder;
};

}  // namespace quorvel
