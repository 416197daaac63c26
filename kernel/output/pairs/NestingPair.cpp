#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/ObjectCode.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/TopicWriters.h"

namespace quorvel {

namespace {

// A profile begins at the terrain and goes on in the one-dimensional column. Between the two, as many of its positions
// as the terrain has levels hold nothing.
struct tProfileQuantity {
  std::string text;
  tCellValue inCell;
  std::function<double(int level)> inColumn = [](int) { return Missing; };
};

std::function<double(int)> LevelOf(const std::vector<double>& profile, double factor = 1) {
  return [&profile, factor](int level) { return profile[level] * factor; };
}

double FrictionVelocity(int i, int j, int k) {
  return CalcUStarFromK(KmVert(i, j, k), DZ[k] * 0.5, UWind(i, j, k), VWind(i, j, k));
}

double ObukhovLength(int i, int j, int k) {
  const double gradient = (PotTemp(i, j, k + 1) - PotTemp(i, j, k - 1)) / (ZLevel[k + 1] - ZLevel[k - 1]);
  const double heatFlux = static_cast<float>(-gradient * KhVert(i, j, k) * RhoCp);
  if (heatFlux == 0) return 0;
  const double uStar = static_cast<float>(FrictionVelocity(i, j, k));
  return -(RhoCp * PotTemp(i, j, k) * uStar * uStar * uStar) / (KappaVK * Gravity * heatFlux);
}

tCellValue Concentration(int species) {
  if (SourcesActive) return ConcentrationOf(species);
  return [](int, int, int) { return Missing; };
}

// Above the terrain; the top of the grid has the same height in all columns.
double Height(int i, int j, int k) { return k == NZ ? ZLevel[NZ] : ZLevel[k] - ZFace[TerrainCellsOfColumn(i, j)]; }

std::vector<tProfileQuantity> ProfileQuantities() {
  const auto zero = [](int) { return 0.0; };
  return {
      {"Objects ( )", VegetationFileObjectCode, zero},
      {"Flow u (m/s)", ValueOf(UWind), LevelOf(U1D)},
      {"Flow v (m/s)", ValueOf(VWind), LevelOf(V1D)},
      {"Flow w (m/s)", ValueOf(WWind), zero},
      {"Air Temperature (K)", ValueOf(PotTemp), LevelOf(T1D)},
      {"Spec. Humidity (g/kg)", ValueOf(SpecHumField), LevelOf(Q1D)},
      {"TKE (m²/m³)", ValueOf(TKEField), LevelOf(TKE1D)},
      {"Dissipation (m³/m³)", ValueOf(DissipationField), LevelOf(Eps1D)},
      {"Richardson Number ()", ValueOf(Ri3D), LevelOf(Ri1D)},
      {"Km - Vertical Exchange Coef. Impuls (m²/s)", ValueOf(KmVert), LevelOf(Km1D)},
      {"Div Rlw Temp change (K/h)", LongwaveHeatingAtCell, LevelOf(LwCooling1D, 3600)},
      {"Local Mixing Length (m)", ValueOf(MixingLength), LevelOf(MixingLength1D)},
      {"k_H (m2/s)", ValueOf(KhVert), LevelOf(Kh1D)},
      {"km_Limit (m2/s)", [](int, int, int k) { return KmLimit1D[k]; }, LevelOf(KmLimit1D)},
      {"Friction Velocity (m/s)", FrictionVelocity},
      {"M-O length (m)", ObukhovLength},
      {"User Pollutant Conc (µg/m3)", Concentration(SpUser)},
      {"NO Conc (µg/m3)", Concentration(SpNO)},
      {"NO2 Conc (µg/m3)", Concentration(SpNO2)},
      {"O3 Conc (µg/m3)", Concentration(SpO3)},
      {"PM10 Conc (µg/m3)", Concentration(SpPMCoarse)},
      {"PM2.5 Conc (µg/m3)", Concentration(SpPM25)},
      {"C5H8 Conc (µg/m3)", Concentration(SpIsoprene)},
      {"RO2 Conc (µg/m3)", Concentration(SpRO2)},
      {"HO2 Conc (µg/m3)", Concentration(SpHO2)},
      {"Height (m)", Height, LevelOf(ZLevel)},
  };
}

// One layer each, though the header has only one size for all variables.
std::vector<tQuantity> ColumnQuantities() {
  return {
      {"DEM (m)", ValueOf(TerrainHeight)},
      {"TSurface (K)", OnSurface(ValueOf(PotTemp))},
      {"q Surface (g/kg)", OnSurface(ValueOf(SpecHumField))},
      {"Direct Radiation (W/m2)", [](int, int, int) { return DirectSWTop; }},
      {"Diffuse Radiation (W/m2)", [](int i, int j, int) { return DiffuseSWAtCell(i, j, NZ); }},
      {"Longwave Radiation (W/m2)", [](int, int, int) { return LWDownTop; }},
  };
}

tQuantity ByPosition(const tProfileQuantity& quantity) {
  return {quantity.text, [&quantity](int i, int j, int position) -> double {
            if (position > NZ) return quantity.inColumn(position);
            const int k = position + TerrainCellsOfColumn(i, j);
            return k <= NZ ? quantity.inCell(i, j, k) : Missing;
          }};
}

}  // namespace

void WriteNestingQDX(const std::string& name, const std::string& title, tSimFileState state) {
  CalcRichardson3D();
  CalcMixingLength3D();
  const std::vector<tProfileQuantity> profiles = ProfileQuantities();
  const std::vector<tQuantity> layers = ColumnQuantities();
  const tResultCells positions{0, NZ1D}, layer{0, 1};
  TQDXFile header = ResultHeader(fcNestingData, "_NST_", title, state, positions);
  header.simdate = ModelDateStr2018();
  for (const tProfileQuantity& quantity : profiles) header.nameVars.push_back(quantity.text);
  for (const tQuantity& quantity : layers) header.nameVars.push_back(quantity.text);
  header.numberVars = static_cast<int>(header.nameVars.size());

  WriteResultPair(NestingFolder, name, header, [&](FileReplacement& file) {
    std::vector<float> values;
    const auto write = [&](const tQuantity& quantity, const tResultCells& cells) {
      CollectValues(quantity, cells, values);
      WriteFloats(file, values);
    };
    for (const tProfileQuantity& quantity : profiles) write(ByPosition(quantity), positions);
    for (const tQuantity& quantity : layers) write(quantity, layer);
  });
}

}  // namespace quorvel
