#include "kernel/output/series/InflowProfile.h"

#include <cmath>
#include <utility>
#include <vector>

#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/model/Constants.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"

namespace quorvel {

namespace {

// What produces and moves turbulence at a level, m²/s³ and m³/s³; nothing at the top.
struct Production {
  double shear = 0, buoyancy = 0, transport = 0;
};

Production ProductionAt(int k) {
  if (k == NZ1D) return {};
  const auto gradient = [k](const std::vector<double>& profile) {
    return (profile[k + 1] - profile[k - 1]) / (ZLevel[k + 1] - ZLevel[k - 1]);
  };
  const double dudz = gradient(U1D), dvdz = gradient(V1D);
  return {.shear = Km1D[k] * (dudz * dudz + dvdz * dvdz),
          .buoyancy = -Gravity * ThermalExpansion * Kh1D[k] * gradient(T1D),
          .transport = KE1D[k] * gradient(TKE1D)};
}

std::string LevelLine(int k) {
  const Production production = ProductionAt(k);
  const double length = CLength * std::pow(TKE1D[k], 1.5) / (Eps1D[k] + MinValue);
  const std::pair<double, int> columns[] = {{ZLevel[k], 2},
                                            {U1D[k], 4},
                                            {V1D[k], 4},
                                            {T1D[k], 3},
                                            {Q1D[k], 5},
                                            {Ri1D[k], 2},
                                            {Km1D[k], 2},
                                            {TKE1D[k], 4},
                                            {Eps1D[k], 4},
                                            {production.shear, 4},
                                            {production.buoyancy, 4},
                                            {production.transport, 4},
                                            {LwCooling1D[k] * 3600, 3},
                                            {KmLimit1D[k], 2},
                                            {MixingLength1D[k], 2}};
  std::string line;
  for (const auto& [value, decimals] : columns) line += ResultText(value, decimals) + " ";
  return line + " " + ResultText(length, 3);
}

}  // namespace

void WriteInflowProfile(const std::string& suffix) {
  std::vector<std::string> lines{
      "# Z U V T q Ri Km.vert E Eps E.prod E.therm E.Trans Rlw.warming Km.limit L.diag L.prog"};
  for (int k = 1; k <= NZ1D; ++k) lines.push_back(LevelLine(k));
  lines.push_back("% Surface Inflow Conditions: --- ");
  lines.push_back("% T=" + ResultText(TSurfRef - ZeroCelsius, 4));
  lines.push_back("% q=" + ResultText(QSurfMean, 4));
  lines.push_back("% Incoming radiation: --- ");
  lines.push_back("% sw direct=" + ResultText(DirectSWTop, 4) + "W/m2");
  lines.push_back("% sw diffuse=" + ResultText(DiffuseSWTop, 4) + "W/m2");
  lines.push_back("% lw=" + ResultText(LWDownTop, 4) + "W/m2");

  WriteResultLines(InflowFolder, "Inflow_" + OutputBaseName + "_" + suffix + ".1D", lines);
}

}  // namespace quorvel
