#include "kernel/databases/WallDatabases.h"

#include <algorithm>

#include "common/text/Numbers.h"
#include "kernel/databases/ItemReader.h"
#include "kernel/databases/Legend.h"

namespace quorvel {

namespace {

constexpr tDatabaseKind Materials{MaterialProperties, 999, 1000, " Materials out of "};
constexpr tDatabaseKind Walls{WallProperties, 999, 7000, " Walls out of "};
constexpr tDatabaseKind SingleWalls{SingleWallProperties, 999, 4000, " single walls out of "};

}  // namespace

tMaterialDB::tMaterialDB(tPostMessageProc postMessage) : tDatabaseOf(Materials, std::move(postMessage)) {}

void tMaterialDB::ReadRecord(const tItemReader& item, const tDBIndex& entry, tMaterialDataRec& material) const {
  material.ID = entry.ID;
  material.name = entry.name;
  item.Read("Absorption", material.absorption);
  item.Read("Transmission", material.transmission);
  item.Read("Reflection", material.reflection);
  item.Read("Emissivity", material.emissivity);
  item.Read("SpecificHeat", material.specificHeat);
  item.Read("ThermalConductivity", material.heattransmission);
  item.Read("Density", material.Density);
  item.Read("ExtraID", material.extraID);
  item.Read("Color", material.color);
  item.Read("Group", material.groupstring);
}

bool tMaterialDB::CheckValidity() {
  bool valid = true;
  for (int p = 0; p < NumDBUsed; ++p) {
    tMaterialDataRec& material = Data[p];
    const auto require = [&, item = ItemText(p, p)](bool condition, float& value, float repaired, const char* problem) {
      valid &= Require(condition, value, repaired, item + ": This  material has an invalid " + problem + " !!");
    };
    require(IsFraction(material.absorption), material.absorption, 0.6f, "absorption value. Fixed to 0.6");
    require(IsFraction(material.transmission), material.transmission, 0, "transmission value. Fixed to 0");
    require(IsFraction(material.reflection), material.reflection, 0.2f, "reflection value. Fixed to 0.2");
    require(IsFraction(material.emissivity), material.emissivity, 0.96f, "emissivity value. Fixed to 0.96");
    require(material.specificHeat > 0, material.specificHeat, 840, "specific heat value. Fixed to 840 (Stone)");
    require(material.heattransmission > 0, material.heattransmission, 0.44f,
            "heat transmission value. Fixed to 0.44 (Stone)");
    require(material.Density > 0, material.Density, 1500, "density value. Fixed to 1500 (Stone)");
  }
  return valid;
}

void tMaterialDB::WriteListTitle() const {
  Echo(" -------------------------------------", "st");
  Echo(" Wall Material Database: -------------", "st");
  Echo(" -------------------------------------", "st");
}

tWallDB::tWallDB(tPostMessageProc postMessage) : tDatabaseOf(Walls, std::move(postMessage)) {}

void tWallDB::ReadRecord(const tItemReader& item, const tDBIndex& entry, tWallDataRec& wall) const {
  wall.Code = entry.ID;
  wall.typeName = entry.name;
  item.Read("TypeID", wall.typeID);
  item.Read("CanBeGreened", wall.CanBeGreened);
  item.Read("RoughnessLength", wall.roughnessLength);
  item.Read("Color", wall.color);
  item.Read("Group", wall.groupstring);
  item.Read("Materials", wall.materialID);
  item.Read("ThicknessLayers", wall.thicknessLayer);
  item.Read("AddValue1", wall.addValue1);
  item.Read("AddValue2", wall.addValue2);
}

bool tWallDB::CheckValidity() {
  for (int p = 0; p < NumDBUsed; ++p) {
    const std::string error = " Error: " + ItemText(p, p) + " ** ";
    RequireThickness(Data[p].thicknessLayer, error);
    float& roughness = Data[p].roughnessLength;
    Require(roughness > 0, roughness, 0.02f, error + "Roughness length not defined, reset to 0.02 m");
  }
  return true;
}

void tWallDB::CalcNonPersistentItems(const tMaterialDB& aMaterialDB) {
  for (int p = 0; p < NumDBUsed; ++p) {
    tWallDataRec& wall = Data[p];
    wall.thicknessSum = 0;
    wall.transmissionWall = 1;
    for (int layer = 0; layer < tWallDataRec::Layers; ++layer) {
      wall.materialIndex[layer] = std::max(0, aMaterialDB.GetDBIndexbyID(wall.materialID[layer]));
      wall.thicknessSum += wall.thicknessLayer[layer];
      wall.transmissionWall *= aMaterialDB.Data[wall.materialIndex[layer]].transmission;
    }
  }
}

std::string tWallDB::ListText(int position) const {
  const tWallDataRec& wall = Data[position];
  std::string text = " Materials: |";
  for (const tQuorDataID& material : wall.materialID) text += material + "|";
  return text + " Thickness: " + FixedText(wall.thicknessSum, 4) +
         " m, Transmission: " + FixedText(wall.transmissionWall, 2);
}

void tWallDB::WriteDB2SLDFile(const std::string& filename) const {
  WriteLegend(filename, "Automatically generated from Database", kind_.FirstNumber, NumDBUsed, [this](int p) {
    return tLegendItem{Data[p].typeName, Data[p].color, Data[p].transmissionWall, Data[p].groupstring};
  });
}

tSingleWallDB::tSingleWallDB(tPostMessageProc postMessage) : tDatabaseOf(SingleWalls, std::move(postMessage)) {}

void tSingleWallDB::ReadRecord(const tItemReader& item, const tDBIndex& entry, tSingleWallDataRec& wall) const {
  wall.ID = entry.ID;
  wall.Name = entry.name;
  item.Read("Material", wall.MaterialID);
  item.Read("Thickness", wall.Thickness);
  item.Read("RoughnessLength", wall.Roughnesslength);
  item.Read("Color", wall.color);
  item.Read("Group", wall.groupstring);
}

bool tSingleWallDB::CheckValidity() {
  for (int p = 0; p < NumDBUsed; ++p) {
    const std::string error = " Error: " + ItemText(p, p) + " ** ";
    tSingleWallDataRec& wall = Data[p];
    Require(wall.Thickness >= 0.01, wall.Thickness, 0.01f, error + "Thickness smaller then 1 cm, reset to 1 cm");
    Require(wall.Roughnesslength > 0, wall.Roughnesslength, 0.02f,
            error + "Roughness length not defined, reset to 0.02 m");
  }
  return true;
}

void tSingleWallDB::CalcNonPersistentItems(const tMaterialDB& aMaterialDB) {
  for (int p = 0; p < NumDBUsed; ++p) {
    tSingleWallDataRec& wall = Data[p];
    wall.MaterialIndex = std::max(0, aMaterialDB.GetDBIndexbyID(wall.MaterialID));
    wall.transmissionWall = aMaterialDB.Data[wall.MaterialIndex].transmission;
  }
}

std::string tSingleWallDB::ListText(int position) const { return " Material: |" + Data[position].MaterialID + "|"; }

void tSingleWallDB::WriteDB2SLDFile(const std::string& filename) const {
  WriteLegend(filename, "Automatically generated from Database", kind_.FirstNumber, NumDBUsed, [this](int p) {
    return tLegendItem{Data[p].Name, Data[p].color, Data[p].transmissionWall, Data[p].groupstring};
  });
}

}  // namespace quorvel
