#include <cstdio>

#include "common/system/Files.h"
#include "common/text/Numbers.h"
#include "common/workspace/Installation.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"
#include "kernel/output/solaraccess/SolarAccessFiles.h"
#include "kernel/radiation/solaraccess/SolarAccess.h"

namespace quorvel {

namespace {

// In the exponent notation that the readers of the file know: " 2.00000000000000E+0000".
std::string ExponentText(double value) {
  char mantissa[40];
  std::snprintf(mantissa, sizeof mantissa, "%.14E", value);
  std::string text = mantissa;
  text.insert(text.find('E') + 2, "00");
  return std::string(text.size() < 23 ? 23 - text.size() : 0, ' ') + text;
}

std::vector<std::string> InformationLines(const std::string& title) {
  const std::string rotation = FixedText(ModelRotation, 2, 2);
  return {"\\ Type of .SD-Filei (1=XY-Grid 2=XY-Diagram 3=Horizont 4=Building analysis 5=Text format)",
          "2",
          "\\ Number of Grids X and Y",
          "365  {= days}",
          "144  {= 24 h with dt 10 min}",
          "\\ Grid resolution in m",
          ExponentText(GridSpacingX),
          "\\ Min and max of data ",
          "0",
          "100",
          "\\ Title ",
          title,
          "\\ Title data key ",
          "Direct radiation",
          "\\ Data unit ",
          "%",
          "\\ Simulation date (optional)",
          " ",
          "\\ Simulation time (optional)",
          " ",
          " \\ Rotation out of grid north",
          rotation,
          "\\ -----------------------------------------------------------",
          rotation,
          "\\ created with " + ProductBanner};
}

}  // namespace

void CalcSolarAccessReceptors() {
  if (!OutputSolarAccess || ReceptorList.empty()) return;
  const std::vector<tSunSeries> series = CalcSolarPointAnalysis();
  for (std::size_t r = 0; r < series.size(); ++r) {
    const auto& [name, i, j] = ReceptorList[r];
    const std::string fileName = OutputBaseName + "_SAPOINT at " + name;
    const std::string title = "Solar analysis at receptor " + name + " (" + ColumnText(i, j) + ")";
    WatchValues(series[r], title);
    WriteResultFile(SolarAccessFolder, fileName + ".SD", [&](const std::string& path) {
      WriteFileBytes(path, {reinterpret_cast<const char*>(series[r].data()), series[r].size() * sizeof(float)});
    });
    WriteResultLines(SolarAccessFolder, fileName + ".SI", InformationLines(title));
  }
}

}  // namespace quorvel
