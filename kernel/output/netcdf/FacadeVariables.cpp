#include "kernel/model/RunInfo.h"
#include "kernel/netcdf/Units.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/netcdf/Catalogue.h"
#include "kernel/output/netcdf/PairQuantities.h"
#include "kernel/surfaces/buildings/BuildingWall.h"

namespace quorvel {

namespace {

using namespace units;

// A quantity that has a variable for the faces of each direction.
struct FacadeRow {
  tVarIdx indexOfX;
  std::string name, longName;
  tUnit unit;
  tFaceQuantity quantity;
};

// Below 0.5 W/m²; the facade pair flags a wall below half of the light above the model.
double HasNoSun(const tFace& face) {
  const TBuildingWall* wall = face.Element();
  if (!wall) return Missing;
  return static_cast<float>(wall->WallMicroClimate.Rad_Sw_Dir) < 0.5;
}

std::vector<FacadeRow> WallRows() {
  const PairQuantities walls(WallQuantities());
  return {
      {VAR_FIXED_INDEX_X_WALL_SHADINGFLAG,
       "WallShadingFlag",
       "Wall Shading Flag",
       Fraction,
       {"Wall shading flag", HasNoSun}},
      {VAR_FIXED_INDEX_X_WALL_TEMPNODE1, "WallTempNode1Outside", "Wall: Temperature Node 1/ outside", Celsius,
       walls("Wall: Temperature Node 1/ outside (°C)")},
      {VAR_FIXED_INDEX_X_WALL_TEMPNODE2, "WallTempNode2", "Wall: Temperature Node 2", Celsius,
       walls("Wall: Temperature Node 2 (°C)")},
      {VAR_FIXED_INDEX_X_WALL_TEMPNODE3, "WallTempNode3", "Wall: Temperature Node 3", Celsius,
       walls("Wall: Temperature Node 3 (°C)")},
      {VAR_FIXED_INDEX_X_WALL_TEMPNODE4, "WallTempNode4", "Wall: Temperature Node 4", Celsius,
       walls("Wall: Temperature Node 4 (°C)")},
      {VAR_FIXED_INDEX_X_WALL_TEMPNODE5, "WallTempNode5", "Wall: Temperature Node 5", Celsius,
       walls("Wall: Temperature Node 5 (°C)")},
      {VAR_FIXED_INDEX_X_WALL_TEMPNODE6, "WallTempNode6", "Wall: Temperature Node 6", Celsius,
       walls("Wall: Temperature Node 6 (°C)")},
      {VAR_FIXED_INDEX_X_WALL_TEMPNODE7, "WallTempNode7Inside", "Wall: Temperature Node 7/ inside", Celsius,
       walls("Wall: Temperature Node 7/ inside (°C)")},
      {VAR_FIXED_INDEX_X_BUILDING_SUMHUMFLUX, "BuildingSumQFlux", "Building: Sum Humidity Flux at Facade", GPerM3S,
       walls("Building: Sum Humidity Flux at facade (g/s*m3)")},
      {VAR_FIXED_INDEX_X_WALL_LWEMITTED, "WallLWEmitted", "Wall: Longwave Radiation Emitted by Facade", WPerM2,
       walls("Wall: Longwave radiation emitted by facade (W/m2)")},
      {VAR_FIXED_INDEX_X_WALL_WINDSPD, "WallWindSpdInFrontOfFacade", "Wall: Wind Speed in Front of Facade", MPerS,
       walls("Wall: Wind Speed in front of facade (m/s)")},
      {VAR_FIXED_INDEX_X_WALL_AIRTEMP, "WallAirTempInFrontOfFacade", "Wall: Air Temperature in Front of Facade",
       Celsius, walls("Wall: Air Temperature in front of facade (°C)")},
      {VAR_FIXED_INDEX_X_WALL_SWRECEIVED, "WallSWReceived", "Wall: Shortwave Radiation Received at Facade", WPerM2,
       walls("Wall: Shortwave radiation received at facade (W/m2)")},
      {VAR_FIXED_INDEX_X_WALL_SWABSORBED, "WallSWDirAbsorbed", "Wall: Absorbed Direct Shortwave Radiation", WPerM2,
       walls("Wall: Absorbed direct shortwave radiation (W/m2)")},
      {VAR_FIXED_INDEX_X_WALL_LWINCOMING, "WallLWIncoming", "Wall: Incoming Longwave Radiation", WPerM2,
       walls("Wall: Incoming longwave radiation (W/m2)")},
      {VAR_FIXED_INDEX_X_WALL_SWREFLECTED, "WallSWReflected", "Wall: Reflected Shortwave Radiation Facade", WPerM2,
       walls("Wall: Reflected shortwave radiation facade (W/m2)")},
      {VAR_FIXED_INDEX_X_WALL_SHTRANSCOEFF, "WallSHTransCoeffOutside",
       "Wall: Sensible Heat Transmission Coefficient Outside", WPerM2K,
       walls("Wall: Sensible Heat transmission coefficient outside (W/m2K)")},
      {VAR_FIXED_INDEX_X_WALL_LWENERGYBALANCE, "WallLWEnergyBalance", "Wall: Longwave Energy Balance", WPerM2,
       walls("Wall: Longwave Energy Balance (W/m2)")},
      {VAR_FIXED_INDEX_X_BUILDING_TEMPINSIDE,
       "BuildingTempInside",
       "Building: Temperature of Building (inside)",
       Celsius,
       {"Indoor temperature", BuildingTemperatureAtFace}},
      {VAR_FIXED_INDEX_X_BUILDING_SWREFL, "BuildingSWReflected", "Building: Reflected Shortwave Radiation", WPerM2,
       walls("Building: Reflected shortwave radiation (W/m2)")},
      {VAR_FIXED_INDEX_X_BUILDING_LWEMIT, "BuildingLWEmit", "Building: Longwave Radiation Emitted", WPerM2,
       walls("Building: Longwave radiation emitted (W/m2)")},
  };
}

std::vector<FacadeRow> GreeningRows() {
  const PairQuantities greenings(GreeningQuantities());
  return {
      {VAR_FIXED_INDEX_X_GREENING_TLEAF, "GreeningTLeaves", "Greening: Temperature Leaves", Celsius,
       greenings("Greening: Temperature Leaves (°C)")},
      {VAR_FIXED_INDEX_X_GREENING_TAIRCANOPY, "GreeningTAirCanopy", "Greening: Air Temperature Canopy", Celsius,
       greenings("Greening: Air Temperature Canopy (°C)")},
      {VAR_FIXED_INDEX_X_GREENING_QSPECCANOPY, "GreeningQAirCanopy", "Greening: Air Humidity Canopy", GPerKg,
       greenings("Greening: Air Humidity Canopy (g/kg)")},
      {VAR_FIXED_INDEX_X_GREENING_LWEMIT, "GreeningLWEmit", "Greening: Longwave Radiation Emitted (two-side)", WPerM2,
       greenings("Greening: Longwave radiation emitted (two-side) (W/m2)")},
      {VAR_FIXED_INDEX_X_GREENING_WSPD, "GreeningWindSpdInFront", "Greening: Wind Speed in Front of Greening", MPerS,
       greenings("Greening: Wind Speed in front of greening (m/s)")},
      {VAR_FIXED_INDEX_X_GREENING_TAIRFRONT, "GreeningTAirFront", "Greening: Air Temperature in Front of Greening",
       Celsius, greenings("Greening: Air Temperature in front of greening (°C)")},
      {VAR_FIXED_INDEX_X_GREENING_SWRECEIVED, "GreeningSWReceived",
       "Greening: Shortwave Radiation Received at Greening", WPerM2,
       greenings("Greening: Shortwave radiation received at greening (W/m2)")},
      {VAR_FIXED_INDEX_X_GREENING_LWINCOMING, "GreeningLWIncoming", "Greening: Incoming Longwave Radiation (two-side)",
       WPerM2, greenings("Greening: Incoming longwave radiation (two-side) (W/m2)")},
      {VAR_FIXED_INDEX_X_GREENING_SWREFL, "GreeningSWReflected", "Greening: Reflected Shortwave Radiation", WPerM2,
       greenings("Greening: Reflected shortwave radiation (W/m2)")},
      {VAR_FIXED_INDEX_X_GREENING_TRANSPIRATIONFLUX, "GreeningTranspirationFlux", "Greening: Transpiration Flux",
       GPerM3S, greenings("Greening: Transpiration Flux (g/s*m3)")},
      {VAR_FIXED_INDEX_X_GREENING_STOMATARESIST, "GreeningStomataResistance", "Greening: Stomata Resistance", SPerM,
       greenings("Greening: Stomata Resistance (s/m)")},
      {VAR_FIXED_INDEX_X_GREENING_WATERACCESSFACT, "GreeningWaterAccessFactor", "Greening: Water Access Factor",
       Fraction, greenings("Greening: Water access factor ()")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_TEMPNODE1, "SubstrateTempNode1Outside", "Substrate: Temperature Node 1/ outside",
       Celsius, greenings("Substrate: Temperature Node 1/ outside (°C)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_TEMPNODE2, "SubstrateTempNode2", "Substrate: Temperature Node 2", Celsius,
       greenings("Substrate: Temperature Node 2 (°C)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_TEMPNODE3, "SubstrateTempNode3", "Substrate: Temperature Node 3", Celsius,
       greenings("Substrate: Temperature Node 3 (°C)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_TEMPNODE4, "SubstrateTempNode4", "Substrate: Temperature Node 4", Celsius,
       greenings("Substrate: Temperature Node 4 (°C)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_TEMPNODE5, "SubstrateTempNode5", "Substrate: Temperature Node 5", Celsius,
       greenings("Substrate: Temperature Node 5 (°C)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_TEMPNODE6, "SubstrateTempNode6", "Substrate: Temperature Node 6", Celsius,
       greenings("Substrate: Temperature Node 6 (°C)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_TEMPNODE7, "SubstrateTempNode7Inside", "Substrate: Temperature Node 7/ inside",
       Celsius, greenings("Substrate: Temperature Node 7/ inside (°C)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_QSURFACE, "SubstrateQSurface", "Substrate: Surface Humidity", GPerKg,
       greenings("Substrate: Surface humidity (g/kg)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_QFLUXSURFACE, "SubstrateQFluxSurface", "Substrate: Humidity Flux at Substrate",
       GPerM3S, greenings("Substrate: Humidity Flux at substrate (g/s*m3)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_LWEMIT, "SubstrateLWEmit", "Substrate: Longwave Radiation Emitted by Substrate",
       WPerM2, greenings("Substrate: Longwave radiation emitted by substrate (W/m2)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_WSPDFRONT, "SubstrateWindSpdFront", "Substrate: Wind Speed in Front of Substrate",
       MPerS, greenings("Substrate: Wind Speed in front of substrate (m/s)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_TAIRFRONT, "SubstrateTAirFront", "Substrate: Air Temperature in Front of Substrate",
       Celsius, greenings("Substrate: Air Temperature in front of substrate (°C)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_SWRECEIVED, "SubstrateSWReceived",
       "Substrate: Shortwave Radiation Received at Substrate", WPerM2,
       greenings("Substrate: Shortwave radiation received at substrate (W/m2)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_SWABSORBED, "SubstrateSWDirAbsorbed",
       "Substrate: Absorbed Direct Shortwave Radiation", WPerM2,
       greenings("Substrate: Absorbed direct shortwave radiation (W/m2)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_LWINCOMING, "SubstrateLWIncoming", "Substrate: Incoming Longwave Radiation", WPerM2,
       greenings("Substrate: Incoming longwave radiation (W/m2)")},
      {VAR_FIXED_INDEX_X_SUBSTRATE_SWREFL, "SubstrateSWReflected", "Substrate: Reflected Shortwave Radiation Substrate",
       WPerM2, greenings("Substrate: Reflected shortwave radiation substrate (W/m2)")},
  };
}

tOutputVariable OnFacesOf(int direction, const FacadeRow& row) {
  const char* const prefixes[] = {"XFac_", "YFac_", "ZFac_"};
  const auto valueAt = [direction, ofFace = row.quantity.valueAt](int i, int j, int k) -> double {
    const tFace face{i, j, k, direction};
    return face.HasWall() ? ofFace(face) : Missing;
  };
  return {{FacadeIndex(row.indexOfX, direction), prefixes[direction] + row.name,
           row.longName + " for the Specified Facade Direction Type", row.unit},
          {row.quantity.text, valueAt}};
}

}  // namespace

tCatalogue FacadeVariables() {
  std::vector<FacadeRow> rows = WallRows();
  if (GreeningsPresent) Append(rows, GreeningRows());
  tCatalogue list;
  for (int direction = 0; direction < 3; ++direction)
    for (const FacadeRow& row : rows) list.push_back(OnFacesOf(direction, row));
  return list;
}

}  // namespace quorvel
