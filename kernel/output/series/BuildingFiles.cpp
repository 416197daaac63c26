#include "kernel/output/series/BuildingFiles.h"

#include <functional>

#include "common/text/Numbers.h"
#include "kernel/model/Constants.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

using tVisitBuilding = std::function<void(int number, const TBuildingModelstate& building)>;

void ForEachBuilding(const tVisitBuilding& visit) {
  for (int n = 1; n <= BuildingCount; ++n)
    if (BuildingStates[n].ispresent) visit(n, BuildingStates[n]);
}

std::string SeriesName(const std::string& base, const TBuildingModelstate& building) {
  return base + " Building " + IntText(building.orgBuildingNr) + ".DAT";
}

std::string RowOf(const TBuildingModelstate& building) {
  const TEnergyFlux& energy = building.Energyflux;
  std::string row = SeriesTimeText() + " " + ResultText(building.Temp - ZeroCelsius, 5) + " " +
                    ResultText(building.Tair_at_facade / building.Facadesurface - ZeroCelsius, 4) + " " +
                    ResultText(energy.toIndoor, 4);
  for (const double sum : {energy.toIndoor, energy.conduction, energy.SWtransmitted, energy.SWfacadeIncoming,
                           energy.SWfacadeAbsorbed, energy.LWfacadeAbsorbed, energy.LWFacadeout, energy.Houtside,
                           building.VapourFlux.fromGreening, building.VapourFlux.fromSubstrate})
    row += " " + ResultText(sum / building.Facadesurface, 4);
  return row;
}

}  // namespace

void WriteBuildingList(const std::string& base) {
  std::vector<std::string> lines{"# BldgNr BuildingName Surface Volume"};
  ForEachBuilding([&](int number, const TBuildingModelstate& building) {
    lines.push_back(IntText(number) + " " + IntText(building.orgBuildingNr) + " " + building.name + " " +
                    ResultText(building.Facadesurface, 2) + " " + ResultText(building.volume, 2));
  });
  WriteResultLines(BuildingsStaticFolder, base + " Building List.DAT", lines);
}

void WriteBuildingFileHeaders(const std::string& base) {
  ForEachBuilding([&](int, const TBuildingModelstate& building) {
    WriteResultLines(
        BuildingsDynamicFolder, SeriesName(base, building),
        {"# simtime date time IndoorTemp Av_Tair_at_facade Energyflux.toIndoor.sum  "
         "Energyflux.toIndoor.average Energyflux.Conduction.average Energyflux.SW.transmission.average "
         "Shortwave.availabe Shortwave.absorbed Longwave.available Longwave.emittedFacade Sensible.outside "
         "Vapour.fromGreening Vapour.fromSubstrate"});
  });
}

void WriteBuildingTimeSeries(const std::string& base) {
  if (!OutputBuildings) return;
  ForEachBuilding([&](int, const TBuildingModelstate& building) {
    AppendToSeries(BuildingsDynamicFolder, SeriesName(base, building), {RowOf(building)});
  });
}

}  // namespace quorvel
