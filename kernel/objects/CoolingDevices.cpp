#include "kernel/objects/CoolingDevices.h"

#include "common/text/Numbers.h"
#include "kernel/model/Constants.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/BalanceSearch.h"
#include "kernel/numerics/Emission.h"
#include "kernel/numerics/LatentHeat.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/numerics/SurfaceLayer.h"

namespace quorvel {

// --- Types -----------------------------------------------------------------------------------------------------------

void tCoolingDev_DBItem::Read(const TDataXStorage& file, int occurrence) {
  // What a file leaves out keeps its value.
  const auto read = [&](const char* tag, float& value) { value = file.GetTagValueAsFloat(occurrence, tag, value); };
  fID = FullDataID(file.GetTagValueAsString(occurrence, "ID", ""));
  fName = file.GetTagValueAsString(occurrence, "Description", "");
  read("zTop", fztop);
  read("zBottom", fzbottom);
  read("SurfaceCooler", fSurfaceCooler);
  read("Ventilation", fVentilationSpeed);
  read("AlbedoBox", fAlbedoBox);
  read("EmmissivityBox", fEmisBox);
  read("RoughnessBox", fRoughnessBox);
  read("EmmissivityAbsorber", fEmisAbsorber);
  read("RoughnessAbsorber", fRoughnessAbsorber);
  read("WateringAbsorber", fWateringAbsorber);
  read("SurfaceAbsorber", fSurfaceAbsorber);
  fMinTempRequired = static_cast<float>(file.GetTagValueAsFloat(occurrence, "minTemp", 21) + ZeroCelsius);
  read("maxrF", fMaxRFAllowed);
}

tCoolingDev_Armarium& GetCoolingDevDB() {
  static tCoolingDev_Armarium database;
  return database;
}

void tCoolingDev_Armarium::CoolingDev2ObjectGrid() const {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      if (GetObjectDBIndex(SimplePlantID(i, j)) == Missing) continue;
      GetObjectsManager().MarkColumn(i, j, "CDV" + SimplePlantID(i, j));
      SimplePlantID(i, j).clear();
    }
}

// --- Devices ---------------------------------------------------------------------------------------------------------

tCoolingDevObject::tCoolingDevObject(const tObjectID& ID, int i, int j) : tQuorObject(ID, i, j) {
  static int created = 0;
  FName = "CoolingDevice " + std::to_string(created++) + " " + fID + " @" + ColumnText(i, j);
}

void tCoolingDevObject::AddTo3DGrid() {
  OccupyCells(getDBInfo().fzbottom, getDBInfo().fztop);
  double volume = 0;
  for (int k = 1; k <= NZ; ++k)
    if (ObjectGrid(fposI, fposJ, k) == this) {
      ++fGridsOccupied;
      volume += DX[fposI] * DY[fposJ] * DZ[k];
    }
  fVolumeOccupied = static_cast<float>(volume);
}

void tCoolingDevObject::UpdateObject() {
  if (fNeighborCells.empty()) return;
  CalcAverages();
  FindCoverTemperature();
  FindAbsorberState();
  CalcSources();
}

void tCoolingDevObject::CalcAverages() {
  double T = 0, q = 0, wind = 0, shortwave = 0, longwave = 0;
  for (const tGridCell& n : fNeighborCells) {
    T += PotTemp(n.i, n.j, n.k);
    q += SpecHumField(n.i, n.j, n.k);
    wind += WindSpeedAtCell(n.i, n.j, n.k);
    shortwave +=
        0.5 * DirectSW(n.i, n.j, n.k) + DiffuseSWAtCell(n.i, n.j, n.k) + RadiationFields[ViewUp](n.i, n.j, n.k);
    longwave += LWFluxes[ViewUp](n.i, n.j, n.k);
  }
  const double count = static_cast<double>(fNeighborCells.size());
  fAverageT = static_cast<float>(T / count);
  fAverageq = static_cast<float>(q / count);
  fAverageWindSpeed = static_cast<float>(wind / count);
  fAverageQkw = static_cast<float>(shortwave / count);
  fAverageQlw = static_cast<float>(longwave / count);
  fAveragerH = static_cast<float>(fAverageq / CalcQSat(fAverageT) * 100);
}

void tCoolingDevObject::FindCoverTemperature() {
  const tCoolingDev_DBItem& type = getDBInfo();
  const double z = DX[fposI] / 2;
  fKHBox = static_cast<float>(CalcKhNeutral(z, fAverageWindSpeed, type.fRoughnessBox));
  fHCBox = static_cast<float>(fKHBox * RhoCp / z);
  const auto balance = [&](double T) {
    return type.fAlbedoBox * fAverageQkw + type.fEmisBox * fAverageQlw - CalcEmission(type.fEmisBox, T) -
           fHCBox * (T - fAverageT);
  };
  fTBox = static_cast<float>(FindBalanceTemperature(fTBox, 0.25, CompareEpsilon, balance).temperature);
  fLWBox = static_cast<float>(CalcEmission(type.fEmisBox, fTBox));
}

// The absorber receives the longwave radiation of the cover and the ventilated air.
void tCoolingDevObject::FindAbsorberState() {
  const tCoolingDev_DBItem& type = getDBInfo();
  const double z = DX[fposI] / 2;
  fKHAbsorber = static_cast<float>(CalcKhNeutral(z, type.fVentilationSpeed, type.fRoughnessAbsorber));
  fHCAbsorber = static_cast<float>(fKHAbsorber * RhoCp / z);
  const auto humidity = [&](double T) {
    return type.fWateringAbsorber * CalcQSat(T) + (1 - type.fWateringAbsorber) * fAverageq;
  };
  const auto balance = [&](double T) {
    return type.fEmisAbsorber * fLWBox - CalcEmission(type.fEmisAbsorber, T) - fHCAbsorber * (T - fAverageT) -
           CalcLatentHeatFlux(T, fKHAbsorber * (humidity(T) - fAverageq) / z);
  };
  fTAbsorber = static_cast<float>(FindBalanceTemperature(fTBox, 0.25, CompareEpsilon, balance).temperature);
  fqAbsorber = static_cast<float>(humidity(fTAbsorber));
}

void tCoolingDevObject::CalcSources() {
  const tCoolingDev_DBItem& type = getDBInfo();
  fIsActive = fAverageT >= type.fMinTempRequired && fAveragerH <= type.fMaxRFAllowed;
  fFluxT = fFluxQ = fWaterFluxact = 0;
  if (!fIsActive) return;
  const double exchange = type.fSurfaceCooler * fKHAbsorber / (DX[fposI] / 2);  // m³/s
  fFluxT = static_cast<float>(-exchange * (fAverageT - fTAbsorber) / fVolumeOccupied);
  fFluxQ = static_cast<float>(-exchange * (fAverageq - fqAbsorber) / fVolumeOccupied);
  fWaterFluxact = static_cast<float>(exchange * (fAverageq - fqAbsorber) * AirDensity);
  GetObjectsManager().SetObjectTFlux(*this);
  GetObjectsManager().SetObjectQFlux(*this);
}

std::string tCoolingDevObject::StatusHeader() const {
  return "# simtime date time T.average(°C) q.average(g/kg) rH.average (%) Qkw.average(W/m2) Qlw.average(W/m2) "
         "WindSpeed.average(m/s) TBoxCover(°C) TAbsorber(°C) qAbsorber(g/kg) Flux_T_Atmos(K/s) Flux_Q_Atmos(g/kg*s) "
         "Flux_Q_Cooler(g/s) Active?";
}

std::string tCoolingDevObject::StatusValues() {
  return FixedText(fAverageT - ZeroCelsius, 5, 2) + " " + FixedText(fAverageq, 5, 2) + " " +
         FixedText(fAveragerH, 2, 3) + " " + FixedText(fAverageQkw, 4, 3) + " " + FixedText(fAverageQlw, 4, 3) + " " +
         FixedText(fAverageWindSpeed, 4, 3) + " " + FixedText(fTBox - ZeroCelsius, 5, 2) + " " +
         FixedText(fTAbsorber - ZeroCelsius, 6, 2) + " " + FixedText(fqAbsorber, 5, 2) + " " + FixedText(fFluxT, 4, 3) +
         "  " + FixedText(fFluxQ, 4, 3) + " " + FixedText(fWaterFluxact, 4, 3) + " " + (fIsActive ? "1" : "0");
}

}  // namespace quorvel
