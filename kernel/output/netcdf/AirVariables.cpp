#include "kernel/netcdf/Units.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/netcdf/Catalogue.h"
#include "kernel/output/netcdf/PairQuantities.h"

namespace quorvel {

namespace {

using namespace units;
using enum NetCDFType;

// Missing in solid cells, where the pair has a number.
tQuantity OnlyInAir(const tQuantity& quantity) { return {quantity.text, quantity.valueAt, InAir}; }

tQuantity InGrams(const tQuantity& micrograms) {
  return {micrograms.text, [valueAt = micrograms.valueAt](int i, int j, int k) { return valueAt(i, j, k) / 1e6; }};
}

}  // namespace

tCatalogue AirVariables() {
  const PairQuantities air(AtmosphereQuantities()), plants(VegetationQuantities());
  return {
      {{VAR_FIXED_INDEX_OBJECTS, "Objects", "Objects", Index, Int}, air("Objects ( )")},
      {{VAR_FIXED_INDEX_U, "U", "Wind Component U", MPerS}, OnlyInAir(air("Flow u (m/s)"))},
      {{VAR_FIXED_INDEX_V, "V", "Wind Component V", MPerS}, OnlyInAir(air("Flow v (m/s)"))},
      {{VAR_FIXED_INDEX_W, "W", "Wind Component W", MPerS}, OnlyInAir(air("Flow w (m/s)"))},
      {{VAR_FIXED_INDEX_WINDSPD, "WindSpd", "Wind Speed", MPerS}, OnlyInAir(air("Wind Speed (m/s)"))},
      {{VAR_FIXED_INDEX_WINDSPDCHANGE, "WindSpdChange", "Wind Speed Change", Percent},
       OnlyInAir(air("Wind Speed Change (%)"))},
      {{VAR_FIXED_INDEX_WINDDIR, "WindDir", "Wind Direction", Degree}, OnlyInAir(air("Wind Direction (deg)"))},
      {{VAR_FIXED_INDEX_PRESSPERT, "PressPert", "Pressure Perturbation", Number},
       OnlyInAir(air("Pressure Perturbation (Diff)"))},
      {{VAR_FIXED_INDEX_T, "T", "Potential Air Temperature", Celsius}, air("Potential Air Temperature (°C)")},
      {{VAR_FIXED_INDEX_TDELTA, "TDelta", "Air Temperature Delta", Kelvin}, air("Air Temperature Delta (K)")},
      {{VAR_FIXED_INDEX_TCHANGE, "TChange", "Air Temperature Change", KPerHour}, air("Air Temperature Change (K/h)")},
      {{VAR_FIXED_INDEX_QSPEC, "SpecHum", "Specific Humidity", GPerKg}, OnlyInAir(air("Spec. Humidity (g/kg)"))},
      {{VAR_FIXED_INDEX_QREL, "RelHum", "Relative Humidity", Percent}, air("Relative Humidity (%)")},
      {{VAR_FIXED_INDEX_TKE, "TKE", "Turbulent Kinetic Energy", M2PerM3}, air("TKE (m²/m³)")},
      {{VAR_FIXED_INDEX_DISS, "Dissipation", "Dissipation", M2PerM3}, air("Dissipation (m³/m³)")},
      {{VAR_FIXED_INDEX_VERTEX, "VertExchCoefImp", "Vertical Exchange Coefficient. Impuls", M2PerS},
       air("Vertical Exchange Coef. Impuls (m²/s)")},
      {{VAR_FIXED_INDEX_HORIZEX, "HorExchCoefImp", "Horizontal Exchange Coefficient Impuls", M2PerS},
       air("Horizontal Exchange Coef. Impuls (m²/s)")},
      {{VAR_FIXED_INDEX_SWDIR, "QSWDir", "Direct Shortwave Radiation", WPerM2}, air("Direct Sw Radiation (W/m²)")},
      {{VAR_FIXED_INDEX_SWDIFF, "QSWDiff", "Diffuse Shortwave Radiation", WPerM2}, air("Diffuse Sw Radiation (W/m²)")},
      {{VAR_FIXED_INDEX_SWREFLTOTAL, "QSWRefl", "Reflected Shortwave Radiation", WPerM2},
       air("Reflected Sw Radiation (W/m²)")},
      {{VAR_FIXED_INDEX_LOCMIXLEN, "LocalMixLength", "Local Mixing Length", Metre}, air("Local Mixing Length (m)")},
      {{VAR_FIXED_INDEX_MRT, "TMRT", "Mean Radiant Temperature", Celsius}, air("Mean Radiant Temp. (°C)")},
      {{VAR_FIXED_INDEX_TKENORM, "TKENorm1D", "Turbulent Kinetic Energy normalized 1D", Number},
       air("TKE normalised 1D ( )")},
      {{VAR_FIXED_INDEX_DISSNORM, "DissipationNorm1D", "Dissipation normalized 1D", Number},
       air("Dissipation normalised 1D ( )")},
      {{VAR_FIXED_INDEX_KMNORM, "KmNorm1D", "Km normalized 1D", Number}, air("Km normalised 1D ( )")},
      {{VAR_FIXED_INDEX_TKEPROD, "TKEMechTurbProd", "Turbulent Kinetic Energy - Mechanical Turbulence Production",
        Number},
       air("TKE Mechanical Turbulence Prod. ( )")},
      {{VAR_FIXED_INDEX_DIVRLWTEMPCHANGE, "DivRlwTempChange", "Longwave Radiative Flux Divergence", KPerHour},
       air("Div Rlw Temp change (K/h)")},
      {{VAR_FIXED_INDEX_BUILDNR, "BuildingNumber", "Building Number", Index, Int}, air("Building Number ()")},
      {{VAR_FIXED_INDEX_LAD, "LAD", "Vegetation LAD", M2PerM3}, air("Vegetation LAD (m²/m³)")},
      {{VAR_FIXED_INDEX_STOMRES, "StomataResistance", "Stomata Resistance", SPerM}, air("Stomata Resistance (s/m)")},
      {{VAR_FIXED_INDEX_CO2MG, "CO2mg", "CO2 Concentration in mg", MgPerM3}, air("CO2 (mg/m3)")},
      {{VAR_FIXED_INDEX_CO2PPM, "CO2ppm", "CO2 Concentration in ppm", Ppm}, air("CO2 (ppm)")},
      {{VAR_FIXED_INDEX_PLANTCO2FLUX, "PlantCO2Flux", "Plant CO2 Flux", MgPerM2S}, air("Plant CO2 Flux (mg/m²s)")},
      {{VAR_FIXED_INDEX_TFLUX, "TFluxAtVeg", "Temperature Flux", KMPerS}, air("Temperature Flux (K*m/s)")},
      {{VAR_FIXED_INDEX_VFLUX, "VapourFluxAtVeg", "Vapour Flux", GMPerKgS}, air("Vapour Flux (g/kg*m/s)")},
      {{VAR_FIXED_INDEX_LEAFWATER, "WaterOnLeaves", "Water on Leaves", GPerM2}, air("Water on Leafes (g/m²)")},
      {{VAR_FIXED_INDEX_LEAFTEMP, "LeafTemp", "Leaf Temperature", Celsius}, air("Leaf Temperature (°C)")},
      {{VAR_FIXED_INDEX_PLANTINDEX, "PlantIndex", "Plant Index", Index}, plants("Plant Index ( )")},
      {{VAR_FIXED_INDEX_PLANTTYPEID, "PlantTypeID", "Plant Type ID", Index}, plants("Plant Type ID ()")},
      {{VAR_FIXED_INDEX_WINDSPDVEG, "WindSpdAtVeg", "Wind Speed at Vegetation", MPerS},
       plants("Wind Speed at Vegetation (m/s)")},
      {{VAR_FIXED_INDEX_WINDSPDCHANGEVEG, "WindSpdChangeAtVeg", "Wind Speed Change at Vegetation", Percent},
       plants("Wind Speed Change at Vegetation (%)")},
      {{VAR_FIXED_INDEX_WINDDIRVEG, "WindDirAtVeg", "Wind Direction at Vegetation", Degree},
       plants("Wind Direction at Vegetation (deg)")},
      {{VAR_FIXED_INDEX_LOCALDRAGVEG, "LocalDragAtVeg", "Local Drag at Vegetation", NPerM3},
       plants("Local Drag at Vegetation (N/m³)")},
      {{VAR_FIXED_INDEX_HORIZDRAGVEG, "HorizDragAtVeg", "Horizontal Drag at Vegetation", Newton},
       plants("Horizontal Drag at Vegetation (N)")},
      {{VAR_FIXED_INDEX_HORIZDRAGVEGSUM, "HorizDragAtVegVertSum", "Horizontal Drag at Vegetation Vertical Sum", Newton},
       plants("Horizontal Drag at Vegetation Vertical Sum (N)")},
      {{VAR_FIXED_INDEX_TVEG, "AirTempAtVeg", "Air Temperature at Vegetation", Celsius},
       plants("Air Temperature at Vegetation (°C)")},
      {{VAR_FIXED_INDEX_SPECHUMVEG, "SpecHumAtVeg", "Specific Humidity at Vegetation", GPerKg},
       plants("Spec. Humidity at Vegetation (g/kg)")},
      {{VAR_FIXED_INDEX_RELHUMVEG, "RelHumAtVeg", "Relative Humidity at Vegetation", Percent},
       plants("Relative Humidity at Vegetation (%)")},
      {{VAR_FIXED_INDEX_TKEVEG, "TKEAtVeg", "Turbulent Kinetic Energy at Vegetation", M2PerM3},
       plants("TKE at Vegetation (m²/m³)")},
      {{VAR_FIXED_INDEX_SWDIRVEG, "QSWDirAtVeg", "Direct Shortwave Radiation at Vegetation", WPerM2},
       plants("Direct Sw Radiation (W/m²)")},
      {{VAR_FIXED_INDEX_SWDIFVEG, "QSWDiffAtVeg", "Diffuse Shortwave Radiation at Vegetation", WPerM2},
       plants("Diffuse Sw Radiation (W/m²)")},
      {{VAR_FIXED_INDEX_SWREFLVEG, "QSWReflAtVeg", "Reflected Shortwave Radiation at Vegetation", WPerM2},
       plants("Reflected Sw Radiation (W/m²)")},
      {{VAR_FIXED_INDEX_TMRTVEG, "TMRTAtVeg", "Mean Radiant Temperature at Vegetation", Celsius},
       plants("Mean Radiant Temp. (°C)")},
      {{VAR_FIXED_INDEX_AERODYNRESIST, "AerodynamicResistance", "Aerodynamic Resistance", SPerM},
       plants("Aerodynamic Resistance (s/m)")},
      {{VAR_FIXED_INDEX_PLANTISOPRFLUX, "PlantIsopreneFlux", "Plant Isoprene Flux", MgPerCellHour},
       plants("Plant Isoprene Flux (mg/cell*h)")},
      {{VAR_FIXED_INDEX_PAR, "PAR", "Photosynthetically Active Radiation", UmolPerM2S},
       plants("PAR (micro mol m-2 s-1)")},
  };
}

tCatalogue RadiationVariables() {
  const PairQuantities radiation(RadiationQuantities());
  return {
      {{VAR_FIXED_INDEX_SWDIR_REL, "QSWDirRelative", "Shortwave Radiation Direct Relative", WPerM2},
       radiation("Q_sw Direct Relative ()")},
      {{VAR_FIXED_INDEX_SW_REFL_UPPER, "QSWDirReflUpper", "Shortwave Radiation Reflected Upper Hemisphere", WPerM2},
       radiation("Q_sw Reflected Upper Hemisphere (W/m²)")},
      {{VAR_FIXED_INDEX_LW_UPPER, "QLWReflUpper", "Longwave Radiation Upper Hemisphere", WPerM2},
       radiation("Q_lw  Upper Hemisphere (W/m²)")},
      {{VAR_FIXED_INDEX_SW_REFL_LOWER, "QSWDirReflLower", "Shortwave Radiation Reflected Lower Hemisphere", WPerM2},
       radiation("Q_sw Reflected Lower Hemisphere (W/m²)")},
      {{VAR_FIXED_INDEX_LW_LOWER, "QLWReflLower", "Longwave Radiation  Lower Hemisphere", WPerM2},
       radiation("Q_lw  Lower Hemisphere (W/m²)")},
      {{VAR_FIXED_INDEX_SVF_UP_SKY, "SVFUpSky", "ViewFactor Up Sky", Fraction}, radiation("ViewFactor Up Sky ( )")},
      {{VAR_FIXED_INDEX_SVF_UP_BUILD, "SVFUpBuild", "ViewFactor Up Buildings", Fraction},
       radiation("ViewFactor Up Buildings ( )")},
      {{VAR_FIXED_INDEX_SVF_UP_VEG, "SVFUpVeg", "ViewFactor Up Vegetation", Fraction},
       radiation("ViewFactor Up Vegetation ( )")},
      {{VAR_FIXED_INDEX_SVF_UP_SOIL, "SVFUpSoil", "ViewFactor Up Soil", Fraction}, radiation("ViewFactor Up Soil ( )")},
      {{VAR_FIXED_INDEX_SVF_DOWN_SKY, "SVFDownSky", "ViewFactor Down Sky", Fraction},
       radiation("ViewFactor Down Sky ( )")},
      {{VAR_FIXED_INDEX_SVF_DOWN_BUILD, "SVFDownBuild", "ViewFactor Down Buildings", Fraction},
       radiation("ViewFactor Down Buildings ( )")},
      {{VAR_FIXED_INDEX_SVF_DOWN_VEG, "SVFDownVeg", "ViewFactor Down Vegetation", Fraction},
       radiation("ViewFactor Down Vegetation ( )")},
      {{VAR_FIXED_INDEX_SVF_DOWN_SOIL, "SVFDownSoil", "ViewFactor Down Soil", Fraction},
       radiation("ViewFactor Down Soil ( )")},
  };
}

tCatalogue SprayVariables() {
  const PairQuantities air(AtmosphereQuantities());
  return {
      {{VAR_FIXED_INDEX_SPRAYSOURCE, "SpraySource", "Spray Source", GPerM3}, InGrams(air("Spray source (ug/s)"))},
      {{VAR_FIXED_INDEX_SPRAYCONC, "SprayConc", "Spray Concentration", GPerM3},
       InGrams(air("Spray concentration (ug/m³)"))},
      {{VAR_FIXED_INDEX_SPRAYEVAPO, "SprayEvapo", "Spray Evaporation", GPerM3S},
       InGrams(air("Spray evaporation (ug/(m³s)"))},
      {{VAR_FIXED_INDEX_SPRAYCOOL, "SprayCooling", "Spray Cooling", KPerS}, air("Spray cooling (K/s)")},
  };
}

}  // namespace quorvel
