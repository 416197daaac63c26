#include "kernel/netcdf/Units.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/netcdf/Catalogue.h"
#include "kernel/output/netcdf/PairQuantities.h"

namespace quorvel {

namespace {

using namespace units;
using enum NetCDFType;

tCatalogue On(tLevels levels, tCatalogue rows) {
  for (tOutputVariable& row : rows) row.levels = levels;
  return rows;
}

}  // namespace

tCatalogue SurfaceVariables() {
  const PairQuantities surface(SurfaceQuantities());
  const tCatalogue rows{
      {{VAR_FIXED_INDEX_GRIDINDEX, "GridIndex", "Index Surface Grid", Index, Int}, surface("Index Surface Grid ()")},
      {{VAR_FIXED_INDEX_SOILPROFILETYPE, "SoilProfileType", "Soil Profile Type", Index, Int},
       surface("Soil Profile Type ()")},
      {{VAR_FIXED_INDEX_ZTOPO, "ZTopo", "Height Topography", Metre, Int}, surface("z Topo (m)")},
      {{VAR_FIXED_INDEX_DEMOFFSET, "DEMOffset", "Terrain Height as Vertical Grid Cell Count", Index, Int},
       {"Terrain cells", [](int i, int j, int) { return TerrainCellsOfColumn(i, j); }}},
      {{VAR_FIXED_INDEX_INCLINATION, "Inclination", "Surface Inclination", Degree}, surface("Surface inclination (°)")},
      {{VAR_FIXED_INDEX_EXPOSITION, "Exposition", "Surface Exposition", Degree}, surface("Surface exposition (°)")},
      {{VAR_FIXED_INDEX_SHADOWFLAG, "ShadowFlag", "Shadow Flag", Fraction, Int}, surface("Shadow Flag ()")},
      {{VAR_FIXED_INDEX_TSURF, "TSurf", "Surface Temperature", Celsius}, surface("T Surface (°C)")},
      {{VAR_FIXED_INDEX_TSURFDIFF, "TSurfDiff", "Surface Temperature Difference", Kelvin},
       surface("T Surface Diff. (K)")},
      {{VAR_FIXED_INDEX_TSURFCHANGE, "TSurfChange", "Surface Temperature Change", KPerHour},
       surface("T Surface Change (K/h)")},
      {{VAR_FIXED_INDEX_QSURF, "QSurf", "Specific Humidity Surface", GPerKg}, surface("q Surface (g/kg)")},
      {{VAR_FIXED_INDEX_UVSURF, "UVSurf", "Wind above Surface", MPerS}, surface("uv above Surface (m/s)")},
      {{VAR_FIXED_INDEX_SENSHFLUX, "SensHeatFlux", "Sensible Heat Flux", WPerM2}, surface("Sensible heat flux (W/m2)")},
      {{VAR_FIXED_INDEX_EXCHANGECOEFFHEAT, "ExchCoeffHeat", "Exchange Coefficient Heat", M2PerS},
       surface("Exchange Coeff. Heat (m2/s)")},
      {{VAR_FIXED_INDEX_LHFLUX, "LatentHeatFlux", "Latent Heat Flux", WPerM2}, surface("Latent heat flux (W/m2)")},
      {{VAR_FIXED_INDEX_SOILHFLUX, "SoilHeatFlux", "Soil Heat Flux", WPerM2}, surface("Soil heat Flux (W/m2)")},
      {{VAR_FIXED_INDEX_QSWDIR_HORIZONTAL, "QSWDirHor", "Shortwave Radiation Direct Horizontal", WPerM2},
       surface("Q_Sw Direct Horizontal (W/m2)")},
      {{VAR_FIXED_INDEX_QSWDIF_HORIZONTAL, "QSWDiffHor", "Shortwave Radiation Diffuse Horizontal", WPerM2},
       surface("Q_Sw Diffuse Horizontal (W/m2)")},
      {{VAR_FIXED_INDEX_QSREFL_HORIZONTAL, "QSWReflRecHor", "Shortwave Radiation Reflected Received Horizontal",
        WPerM2},
       surface("Q_Sw Reflected Received Horizontal (W/m2)")},
      {{VAR_FIXED_INDEX_LAMBERTFACTOR, "LambertFact", "Lambert Factor", Fraction}, surface("Lambert Factor ()")},
      {{VAR_FIXED_INDEX_QLWEMIT, "QLWEmit", "Longwave Radiation Emitted", WPerM2}, surface("Q_Lw emitted (W/m2)")},
      {{VAR_FIXED_INDEX_QLWBUDGET, "QLWBudget", "Longwave Radiation Budget", WPerM2}, surface("Q_Lw budget (W/m2)")},
      {{VAR_FIXED_INDEX_QLWSUM, "QLWSumAllFluxes", "Longwave Radiation Sum All Fluxes", WPerM2},
       surface("Q_Lw Sum all Fluxes (W/m2)")},
      {{VAR_FIXED_INDEX_WATERFLUX, "WaterFlux", "Water Flux", GPerM2S}, surface("Water Flux (g/m2s)")},
      {{VAR_FIXED_INDEX_SKYVIEWFACTOR, "SkyViewFactor", "Sky-View-Factor", Fraction}, surface("Sky-View-Faktor ()")},
      {{VAR_FIXED_INDEX_BUILDINGHEIGHT, "BuildingHeight", "Building Height", Metre}, surface("Building Height (m)")},
      {{VAR_FIXED_INDEX_ALBEDO, "Albedo", "Surface Albedo", Fraction}, surface("Surface Albedo ()")},
      {{VAR_FIXED_INDEX_DEPOSITIONSPEED, "DeposSpeed", "Deposition Speed", MmPerS}, surface("Deposition Speed (mm/s)")},
      {{VAR_FIXED_INDEX_MASSDEPOSED, "MassDeposed", "Mass Deposed", UgPerM2}, surface("Mass Deposed (µg/m2)")},
      {{VAR_FIXED_INDEX_ZNODERUDIDA, "ZNodeRudida", "Z Node Rudida Level", Index}, surface("z node Rudida ()")},
      {{VAR_FIXED_INDEX_ZRUDIDA, "ZRudida", "Z Height Rudida Level", Metre}, surface("z Rudida (m)")},
      {{VAR_FIXED_INDEX_TAIRRUDIDA, "TAirRudida", "Temperature Air Rudida Level", Celsius},
       surface("T Air Rudida (°C)")},
      {{VAR_FIXED_INDEX_QAIRRUDIDA, "QAirRudida", "Specific Humidity Air Rudida Level", GPerKg},
       surface("q Air Rudida (g/kg)")},
      {{VAR_FIXED_INDEX_TMRTRUDIDA, "TMRTRudida", "Mean Radiant Temperature Rudida Level", Celsius},
       surface("TMRT Rudida (°C)")},
      {{VAR_FIXED_INDEX_WINDSPDRUDIDA, "WindSpdRudida", "Wind Speed Rudida Level", MPerS},
       surface("Wind Speed Rudida (m/s)")},
      {{VAR_FIXED_INDEX_MASSRUDIDA, "MassRudida", "Mass Rudida Level", UgPerM3}, surface("Mass Rudida (ug/m3)")},
      {{VAR_FIXED_INDEX_RECEPTORS, "Receptors", "Receptors", Index}, surface("Receptors ()")},
  };
  return On(tLevels::Surface, rows);
}

tCatalogue SoilVariables() {
  const PairQuantities soil(SoilQuantities());
  const tCatalogue rows{
      {{VAR_FIXED_INDEX_SOILTEMP, "SoilTemp", "Soil Temperature", Celsius}, soil("Temperature (°C)")},
      {{VAR_FIXED_INDEX_SOILVOLWATERCONT, "SoilVolWaterContent", "Soil Volumetic Water Content", M3PerM3},
       soil("Volumetic Water Content (m3 H20/m3)")},
      {{VAR_FIXED_INDEX_RELSOILWETNESSTOSAT, "RelSoilWetnessRelToSat", "Relative Soil Wetness Related to Saturation",
        Percent},
       soil("Relative Soil Wetness related to sat (%)")},
      {{VAR_FIXED_INDEX_RELSOILWETNESSTOFCAP, "RelSoilWetnessRelToFieldCap",
        "Relative Soil Wetness Related to Average Field Capacity", Percent},
       soil("Relative Soil Wetness related to av. field capacity (%)")},
      {{VAR_FIXED_INDEX_RAD, "LocalRADNorm", "Local RAD (normalized)", M2PerM3},
       soil("Local RAD (normalized) (m²/m³)")},
      {{VAR_FIXED_INDEX_RADOWNER, "LocalRADOwner", "Local RAD Owner", Index, Int}, soil("Local RAD Owner ()")},
      {{VAR_FIXED_INDEX_ROOTWATERUPTAKE, "RootWaterUptake", "Root Water Uptake", GPerM3S},
       soil("Root Water Uptake (g H20/m3*1/s)")},
  };
  return On(tLevels::Soil, rows);
}

}  // namespace quorvel
