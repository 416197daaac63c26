#include "kernel/databases/GreeningDatabase.h"

#include <algorithm>
#include <numeric>

#include "kernel/databases/ItemReader.h"
#include "kernel/databases/Legend.h"

namespace quorvel {

namespace {

constexpr tDatabaseKind Greenings{GreeningProperties, 900, 11000, " Greenings out of "};

}  // namespace

tGreeningDB::tGreeningDB(tPostMessageProc postMessage) : tDatabaseOf(Greenings, std::move(postMessage)) {}

void tGreeningDB::ReadRecord(const tItemReader& item, const tDBIndex& entry, tGreeningDataRec& greening) const {
  greening.ID = entry.ID;
  greening.Name = entry.name;
  item.Read("HasSubstrate", greening.hasSubstrate);
  item.Read("SimplePlantID", greening.SimplePlantID);
  item.Read("SoilID", greening.soilID);
  item.Read("ThicknessLayers", greening.sthicknessLayer);
  item.Read("LAI", greening.LAI);
  item.Read("subEmissivity", greening.SubstrateEmis);
  item.Read("subAlbedo", greening.SubstrateAlbedo);
  item.Read("subWaterCoeff", greening.WateringCoefficient);
  item.Read("SimplePlantThickness", greening.SimplePlantThickness);
  item.Read("LeafAngleDistribution", greening.LeafAngleDistribution);
  item.Read("AirGap", greening.AirGap);
  item.Read("Color", greening.color);
  item.Read("Group", greening.groupstring);
  item.Read("AddValue1", greening.AddValue1);
  item.Read("AddValue2", greening.AddValue2);
}

bool tGreeningDB::CheckValidity() {
  for (int p = 0; p < NumDBUsed; ++p) {
    const std::string error = " Error: " + ItemText(p, p) + " ** ";
    tGreeningDataRec& greening = Data[p];
    Require(greening.SimplePlantThickness >= 0.01, greening.SimplePlantThickness, 0.01f,
            error + "Thickness smaller then 1 cm, reset to 1 cm");
    RequireThickness(greening.sthicknessLayer, error);
    Require(IsFraction(greening.LeafAngleDistribution), greening.LeafAngleDistribution, 0.5f,
            error + "Leaf Angle Distribution must be between 0 and 1, reset to 0.5");
    if (!greening.hasSubstrate) continue;
    Require(IsFraction(greening.SubstrateEmis), greening.SubstrateEmis, 0.95f,
            error + "Substrate Emissivity must be between 0 and 1, reset to 0.95");
    Require(IsFraction(greening.SubstrateAlbedo), greening.SubstrateAlbedo, 0.5f,
            error + "Substrate Albedo must be between 0 and 1, reset to 0.5");
    Require(IsFraction(greening.WateringCoefficient), greening.WateringCoefficient, 0.5f,
            error + "Substrate Water Availability must be between 0 and 1, reset to 0.5");
  }
  return true;
}

void tGreeningDB::CalcNonPersistentItems(const tPlantDB& aSimplePlantDB, const tSoilDB& aSoilDB) {
  for (int p = 0; p < NumDBUsed; ++p) {
    tGreeningDataRec& greening = Data[p];
    greening.SimplePlantIndex = std::max(0, aSimplePlantDB.GetDBIndexbyID(greening.SimplePlantID));
    for (int layer = 0; layer < tGreeningDataRec::Layers; ++layer)
      greening.substrateIndex[layer] = std::max(0, aSoilDB.GetDBIndexbyID(greening.soilID[layer]));
    greening.thicknessSum = std::accumulate(greening.sthicknessLayer.begin(), greening.sthicknessLayer.end(), 0.0f);
  }
}

std::string tGreeningDB::ListText(int position) const {
  const tGreeningDataRec& greening = Data[position];
  std::string text = " SimplePlant: [" + greening.SimplePlantID + "] Soil Substrate: |";
  for (const tQuorDataID& soil : greening.soilID) text += soil + "|";
  return text;
}

void tGreeningDB::WriteDB2SLDFile(const std::string& filename) const {
  WriteLegend(filename, "Automatically generated from Database", kind_.FirstNumber, NumDBUsed, [this](int p) {
    return tLegendItem{Data[p].Name, Data[p].color, 40, Data[p].groupstring};
  });
}

}  // namespace quorvel
