#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/results/QDXFile.h"
#include "common/system/Files.h"
#include "tests/viewer/base/Bytes.h"

namespace quorvel {

inline void WriteFloats(const std::string& path, const std::vector<float>& values) {
  WriteFileBytes(path, Bytes(values));
}

// A result to write: by default 3 x 2 x 4 cells whose values spell their place, variable 1 at (2, 1, 3) being 1213.
struct ResultPair : TQDXFile {
  explicit ResultPair(std::vector<std::string> variables = {"Air Temperature (°C)"}) {
    nameVars = std::move(variables);
    filetype = 2;
    fileContent = fcAtmosphere;
    SimBaseID = "Park_AT_";
    Title = "Park";
    sizedx = {1, 2, 3};
    sizedy = {4, 5};
    sizedz = {1, 2, 6, 7};
  }

  // The layer k counts in the order of the file. Variable 0 is the object block of a facade file, whose values grow by
  // a quarter from wall to wall.
  std::function<float(int v, int i, int j, int k)> value = [](int v, int i, int j, int k) {
    return 1000 * v + 100 * i + 10 * j + k;
  };

  // Returns the header's path.
  std::string Write(const std::string& folder, const std::string& date = "01.07.2025",
                    const std::string& time = "12.00.00") {
    GridsI = sizedx.size(), GridsJ = sizedy.size(), GridsK = sizedz.size();
    numberVars = nameVars.size();
    simdate = date, simtime = time;
    const std::string stamp = date.substr(6) + "-" + date.substr(3, 2) + "-" + date.substr(0, 2) + "_" + time;
    const std::string name = folder + "/" + SimBaseID + marker + stamp;
    CreateFolder(folder);
    WriteFile(name + ".QDX");

    std::vector<float> values;
    for (int v = filetype == 3 ? 0 : 1; v <= numberVars; ++v)
      for (int n = 0; n < GridsI * GridsJ * GridsK; ++n)
        for (int wall = 0; wall < (v == 0 ? 1 : DataPerVariable); ++wall)
          values.push_back(value(v, n % GridsI, n / GridsI % GridsJ, n / (GridsI * GridsJ)) + 0.25f * wall);
    WriteFloats(name + ".QDT", values);
    return name + ".QDX";
  }

  std::string marker;  // of a special output
};

inline ResultPair FacadePair() {
  ResultPair pair({"Wall (°C)", "Flux (W/m²)"});
  pair.filetype = pair.DataPerVariable = 3;
  pair.fileContent = fcFacade;
  return pair;
}

}  // namespace quorvel
