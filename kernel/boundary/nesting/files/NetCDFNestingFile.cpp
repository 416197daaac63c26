#include "kernel/boundary/nesting/files/NetCDFNestingFile.h"

#include "kernel/netcdf/Units.h"

namespace quorvel {

NetCDFBlock tNetCDFNestingFile::BlockOf(tInflowBorder border, const std::vector<std::size_t>& shape) const {
  NetCDFBlock block{std::vector<std::size_t>(shape.size()), shape};
  const std::size_t across = shape.size() - (RunsAlongI(border) ? 2 : 1);
  if (border == fRear || border == fRight) block.start[across] = shape[across] - 1;
  block.count[across] = 1;
  return block;
}

tVariable TerrainVariable() { return {VAR_FIXED_INDEX_ZTOPO, "ZTopo", "Height Topography", units::Metre}; }

// The temperature is in K, whatever its attribute says: files of other producers rely on both.
std::vector<tProfileVariable> ProfileVariables() {
  using enum tInflowProfile::Row;
  using namespace units;
  constexpr tUnit MuchUgPerM3{UgPerM3.text, 0, 1000000};
  return {
      {T, {VAR_FIXED_INDEX_T, "T", "Potential Air Temperature", Celsius}},
      {WindU, {VAR_FIXED_INDEX_U, "U", "Wind Component U", MPerS}},
      {WindV, {VAR_FIXED_INDEX_V, "V", "Wind Component V", MPerS}},
      {WindW, {VAR_FIXED_INDEX_W, "W", "Wind Component W", MPerS}},
      {Qspec, {VAR_FIXED_INDEX_QSPEC, "SpecHum", "Specific Humidity", GPerKg}},
      {TKE, {VAR_FIXED_INDEX_TKE, "TKE", "Turbulent Kinetic Energy", M2PerM3}},
      {Object, {VAR_FIXED_INDEX_OBJECTS, "Objects", "Objects", Index}},
      {Ri, {VAR_FIXED_INDEX_RI, "Ri", "Richardson Number", Number}},
      {Km, {VAR_FIXED_INDEX_VERTEX, "VertExchCoefImp", "Vertical Exchange Coefficient. Impuls", M2PerS}},
      {Eps, {VAR_FIXED_INDEX_DISS, "Dissipation", "Dissipation", M2PerM3}},
      {TChange, {VAR_FIXED_INDEX_DIVRLWTEMPCHANGE, "DivRlwTempChange", "Longwave Radiative Flux Divergence", KPerHour}},
      {KmLimit, {VAR_FIXED_INDEX_KMLIMIT, "KMLim", "KM Limit", M2PerS}},
      {MixLength, {VAR_FIXED_INDEX_LOCMIXLEN, "LocalMixLength", "Local Mixing Length", Metre}},
      {KH, {VAR_FIXED_INDEX_KH, "KH", "Exchange Coefficient Heat", Number}},
      {UserPollu, {VAR_FIXED_INDEX_USER_CONC, "UserConc", "User Pollutant Concentration", UgPerM3}},
      {NO, {VAR_FIXED_INDEX_NO_CONC, "NOConc", "NO Concentration", MuchUgPerM3}},
      {NO2, {VAR_FIXED_INDEX_NO2_CONC, "NO2Conc", "NO2 Concentration", UgPerM3}},
      {O3, {VAR_FIXED_INDEX_O3_CONC, "OzoneConc", "Ozone Concentration", UgPerM3}},
      {PM10, {VAR_FIXED_INDEX_PM10_CONC, "PMCoarseConc", "PM10 Concentration", UgPerM3}},
      {PM25, {VAR_FIXED_INDEX_PM2_5_CONC, "PM25Conc", "PM2.5 Concentration", UgPerM3}},
      {C5H8, {VAR_FIXED_INDEX_ISOPRENE_CONC, "IsopreneConc", "Isoprene Concentration", UgPerM3}},
      {RO2, {VAR_FIXED_INDEX_C5H9O3_CONC, "C5H9O3Conc", "C5H9O3 Concentration", UgPerM3}},
      {HO2, {VAR_FIXED_INDEX_HO2_CONC, "HO2Conc", "HO2 Concentration", UgPerM3}}};
}

std::array<const char*, 3> SkyAttributes(tDataOrigin origin) {
  if (origin == fQuorvel) return {"QSWDirHor", "QSWDiffHor", "QLWSky"};
  return {"CloudsLow", "CloudsMedium", "CloudsHigh"};
}

}  // namespace quorvel
