#include "tests/kernel/Ground.h"

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

tSoilDataRec Loam() {
  tSoilDataRec soil;
  soil.code = "0000LO";
  soil.ns = 0.451f, soil.nfc = 0.24f, soil.nwilt = 0.155f, soil.matpot = -0.478f, soil.hydro_lf = 7e-6f, soil.b = 5.39f;
  soil.volumenw = 1.212e6f;
  return soil;
}

tSoilDataRec Asphalt() {
  tSoilDataRec soil;
  soil.code = "0000AS", soil.versiegelung = 1;
  soil.volumenw = 2.251e6f, soil.waerme_lf = 0.9f;
  return soil;
}

tSoilDataRec WaterSoil() {
  tSoilDataRec soil;
  soil.code = "0000WW", soil.versiegelung = 2;
  return soil;
}

void DefineGround(std::initializer_list<tSoilDataRec> soils) {
  ResetDatabases();
  int n = 0;
  for (const tSoilDataRec& soil : soils) {
    SoilDB.Data[n] = soil;
    ProfileDB.Data[n].Code = soil.code;
    ProfileDB.Data[n].soilprofil.fill(soil.code);
    SoilDB.index[n].ID = ProfileDB.index[n].ID = soil.code;
    ++n;
  }
  SoilDB.NumDBUsed = ProfileDB.NumDBUsed = n;
  LayGround(0);
}

void LayGround(int n, int i, int j) {
  ProfileIndex(i, j) = n;
  ProfileID(i, j) = ProfileDB.Data[n].Code;
  SealedSurface(i, j) = SoilDB.Data[n].versiegelung == 1;
  SurfEmissivity(i, j) = 0.95;
  SurfAlbedo(i, j) = 0.2;
  for (int k = 1; k <= SoilLayers; ++k) SoilType(i, j, k) = n;
}

void LayGround(int n) {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) LayGround(n, i, j);
}

}  // namespace quorvel
