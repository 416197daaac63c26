#include "kernel/output/pairs/RuzazeduFiles.h"

#include "kernel/model/Clock.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/FaceQuantity.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/ObjectCode.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/pollutants/Ruzazedu.h"
#include "kernel/radiation/SkyRadiation.h"

namespace quorvel {

namespace {

constexpr const char* RuzazeduMaterialName = "(undefined material)";

std::vector<std::string> SpectrumLines() {
  std::vector<std::string> lines{"#WL.start WL.end WL.center  Effiency"};
  const tSpectrum& spectrum = RuzazeduEfficiencySpectrum;
  for (std::size_t n = 1; n < spectrum.size(); ++n) {
    const double start = spectrum[n - 1].wavelength, end = spectrum[n].wavelength;
    lines.push_back(ResultText(start, 3) + " " + ResultText(end, 3) + " " + ResultText((start + end) / 2, 3) + " " +
                    ResultText(spectrum[n].value, 3));
  }
  return lines;
}

std::string HourLine(DateTime time) {
  const tSunVector sun = CalcSunPosition(time);
  std::string line = TimeToHMSStr(time) + " " + ResultText(sun.height, 2);
  if (sun.height <= 0) return line + "--- No sun ---- ";
  const double vapourPressure = VapourPressureForRadiation(SpecHum2500m), horizontal = SinDeg(sun.height);
  double direct, diffuse, used, photons, diffusePhotons;
  CalcShortwaveRadiation(sun, TurbidityCoefficient, vapourPressure, direct, diffuse);
  CalcSpectralSolarRadiation(sun, TurbidityCoefficient, vapourPressure, used, photons, diffusePhotons);
  for (const double value :
       {direct, direct * horizontal, diffuse, used, used * horizontal, photons * 3600, photons * horizontal * 3600})
    line += " " + ResultText(value, 2);
  return line;
}

std::vector<std::string> DayLines() {
  std::vector<std::string> lines{
      "#Time S_height  Qkw_solar_dir Qkw_solar_dirhor  Qkw_solar_diff Q_kw_Material Q_kw_Material_hor  I_Material "
      "I_Material_hor"};
  const DateTime midnight = std::chrono::floor<std::chrono::days>(ModelDateTime);
  for (int hour = 0; hour < 24; ++hour) lines.push_back(HourLine(midnight + std::chrono::hours(hour)));
  return lines;
}

// µg/(m² s)
tCellValue Removal(int species) { return ValueOf(RuzazeduSink[species]); }
double NOxRemoval(int i, int j, int k) { return RuzazeduSink[SpNO](i, j, k) + RuzazeduSink[SpNO2](i, j, k); }

// cm/s
tCellValue DepositionVelocity(int species) {
  return [removal = Removal(species), concentration = ConcentrationOf(species)](int i, int j, int k) {
    return removal(i, j, k) / (concentration(i, j, k) + MinValue) * 100;
  };
}

tCellValue AtTerrain(const tCellValue& valueAt) {
  return [=](int i, int j, int) { return valueAt(i, j, TerrainLevel(i, j)); };
}

tFaceValue InFront(const tCellValue& valueAt) {
  return [=](const tFace& face) -> double {
    if (!face.HasWall()) return Missing;
    const tGridCell own{face.i, face.j, face.k};
    const auto [i, j, k] = IsBuildingCell(own.i, own.j, own.k) ? GetFaceNeighbour(own, face.direction) : own;
    return valueAt(i, j, k);
  };
}

double WallFlag(const tFace& face) {
  return face.HasWall() ? IsRuzazeduWall({face.i, face.j, face.k}, face.direction) : Missing;
}

void WriteRuzazeduSurfaceQDX(const std::string& name, const std::string& title, tSimFileState state) {
  WriteResultPair(RuzazeduSurfaceFolder, name, SurfaceHeader("_PHFX_", title, state),
                  {{"z Topo (m)", ValueOf(TerrainHeight)},
                   {"Shadow Flag", [](int i, int j, int) { return ShadowFlag(i, j) == 1 ? 1 : 2; }},
                   {"T Surface (K)", OnSurface(ValueOf(PotTemp))},
                   {"T Surface Diff. (K)", SurfaceTemperatureDelta},
                   {"T Surface Change (K/h)", OnSurface(TemperatureChangeAtCell)},
                   {"q Surface (g/kg)", OnSurface(ValueOf(SpecHumField))},
                   {"uv above Surface (m/s)", AboveSurface(HorizontalWindSpeedAtCell)},
                   {"Sensible heat flux (W/m²)", ValueOf(SensHeatFlux)},
                   {"Exchange Coeff. Heat (m²/s)", OnSurface(ValueOf(KhVert))},
                   {"Latent heat flux (W/m²)", ValueOf(LatHeatFlux)},
                   {"Soil heat Flux (W/m²)", ValueOf(SoilHeatFlux)},
                   {"Sw Direct Radiation (W/m²)", AboveSurface(ValueOf(DirectSW))},
                   {"Sw Diffuse Radiation (W/m²)", [](int, int, int) { return DiffuseSWTop; }},
                   {"Lambert Factor", ValueOf(LambertFactor)},
                   {"Ruzazedualytic active", [](int i, int j, int) { return IsRuzazeduGround(i, j); }},
                   {"NO flux (µg/m²s)", AtTerrain(Removal(SpNO))},
                   {"NO2 flux (µg/m²s)", AtTerrain(Removal(SpNO2))},
                   {"NOx flux (µg/m²s)", AtTerrain(NOxRemoval)}});
}

void WriteRuzazeduFacadeQDX(const std::string& name, const std::string& title, tSimFileState state) {
  WriteFacePair(RuzazeduBuildingsFolder, name, ResultHeader(fcFacade, "_PHBLDG_", title, state),
                {{"Wall shading flag ()", InFront([](int i, int j, int k) { return DirectSW(i, j, k) != 0 ? 2 : 1; })},
                 {"Wall ruzazedu flag ()", WallFlag},
                 {"uvw in front of facade (m/s)", InFront(WindSpeedAtCell)},
                 {"NO in front of facade (µg/m³)", InFront(ConcentrationOf(SpNO))},
                 {"NO2 in front of facade (µg/m³)", InFront(ConcentrationOf(SpNO2))},
                 {"NO flux (µg/m²s)", InFront(Removal(SpNO))},
                 {"NO2 flux (µg/m²s)", InFront(Removal(SpNO2))},
                 {"vd NO (cm/s)", InFront(DepositionVelocity(SpNO))},
                 {"vd NO2 (cm/s)", InFront(DepositionVelocity(SpNO2))},
                 {"NOx flux (µg/m²s)", InFront(NOxRemoval)}},
                RuzazeduFileObjectCode);
}

}  // namespace

void WriteRuzazeduMaterialProfile() {
  const std::string name = std::string("Materialprofil ") + RuzazeduMaterialName;
  WriteResultLines(RuzazeduFolder, name + ".dat", SpectrumLines());
  WriteResultLines(RuzazeduFolder, name + " at " + ModelDateStr() + ".dat", DayLines());
}

void WriteRuzazeduData(const std::string& name, tSimFileState state) {
  const std::string time = ModelTimeStr() + " " + ModelDateStr();
  WriteRuzazeduSurfaceQDX(OutputBaseName + "_PHFX_" + time, name, state);
  WriteRuzazeduFacadeQDX(OutputBaseName + "_PHBLDG_" + time, name, state);
}

}  // namespace quorvel
