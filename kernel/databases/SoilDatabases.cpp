#include "kernel/databases/SoilDatabases.h"

#include "kernel/databases/ItemReader.h"
#include "kernel/databases/Legend.h"

namespace quorvel {

namespace {

constexpr tDatabaseKind Soils{SoilProperties, 999, 5000, " soils out of "};
constexpr tDatabaseKind Profiles{ProfileProperties, 999, 2000, " soil profiles out of "};

constexpr float HeatCapacityOfConcrete = 2.2e6F;  // J/(m³ K)

void SetWaterParametersOfLoam(tSoilDataRec& soil) {
  soil.ns = 0.451f;
  soil.nfc = 0.24f;
  soil.nwilt = 0.155f;
  soil.matpot = -0.478f;
  soil.hydro_lf = 7e-6f;
  soil.b = 5.39f;
}

}  // namespace

tSoilDB::tSoilDB(tPostMessageProc postMessage) : tDatabaseOf(Soils, std::move(postMessage)) {}

void tSoilDB::ReadRecord(const tItemReader& item, const tDBIndex& entry, tSoilDataRec& soil) const {
  soil.code = entry.ID;
  soil.name = entry.name;
  item.Read("versiegelung", soil.versiegelung);
  item.Read("ns", soil.ns);
  item.Read("nfc", soil.nfc);
  item.Read("nwilt", soil.nwilt);
  item.Read("matpot", soil.matpot);
  item.Read("hydro_lf", soil.hydro_lf);
  item.Read("volumenw", soil.volumenw);
  item.Read("b", soil.b);
  item.Read("waerme_lf", soil.waerme_lf);
  item.Read("Group", soil.groupstring);
  item.Read("Color", soil.color);
  item.Read("AddValue1", soil.AddValue1);
  item.Read("AddValue2", soil.AddValue2);
  soil.hydro_lf = static_cast<float>(soil.hydro_lf * 1e-6);
  soil.volumenw = static_cast<float>(soil.volumenw * 1e6);
}

bool tSoilDB::CheckValidity() {
  for (int p = 0; p < NumDBUsed; ++p) {
    tSoilDataRec& soil = Data[p];
    const std::string item = ItemText(p, CodeOf(p));
    if (soil.versiegelung == 1 && !(soil.volumenw > 0)) {
      Echo(item + ": This soil has an invalid heat capacity (volumenw<=0) value. Set to that of concrete !!",
           "sterror");
      soil.volumenw = HeatCapacityOfConcrete;
    }
    if (soil.versiegelung != 0) continue;
    bool valid = true;
    const auto require = [&](bool condition, const std::string& problem) {
      if (condition) return;
      Echo(item + ": This soil has an invalid " + problem + " value. Error needs fixing !!", "sterror");
      valid = false;
    };
    require(soil.ns > 0, "saturation (ns<=0)");
    require(soil.nfc > 0, "field capacity (nfc<=0)");
    require(soil.nwilt > 0, "wilting point (nwilt<=0)");
    require(soil.matpot < 0, "matrix potential (ns>=0)");
    require(soil.hydro_lf > 0, "hydraulic conductivity (hydro_lf=0)");
    require(soil.b > 0, "b");
    if (valid) continue;
    Echo("** One or more parameters of " + item + " are invalid.       **", "sterror");
    Echo("** To continue, I set this soil to \"LOAM\" and go ahead... **", "sterror");
    SetWaterParametersOfLoam(soil);
  }
  return true;
}

std::string tSoilDB::ListText(int position) const {
  const tSoilDataRec& soil = Data[position];
  const std::string type = " Soil type: ";
  switch (soil.versiegelung) {
    case 0:
      return type + "natural soil" + (soil.waerme_lf > 0 ? " (heat cond. given)" : "");
    case 1:
      return type + "artificial soil";
    case 2:
      return type + "water body";
    default:
      return type;
  }
}

tProfileDB::tProfileDB(tPostMessageProc postMessage) : tDatabaseOf(Profiles, std::move(postMessage)) {}

void tProfileDB::ReadRecord(const tItemReader& item, const tDBIndex& entry, tProfileDataRec& profile) const {
  profile.Code = entry.ID;
  profile.typeName = entry.name;
  item.Read("z0_Length", profile.z0_length);
  item.Read("soilprofil", profile.soilprofil);
  item.Read("Albedo", profile.albedo);
  item.Read("Emissivität", profile.emissivitaet);
  item.Read("ExtraID", profile.ExtraID);
  item.Read("Irrigated", profile.Isirrigated);
  item.Read("Color", profile.color);
  item.Read("Group", profile.groupstring);
  item.Read("AddValue1", profile.AddValue1);
  item.Read("AddValue2", profile.AddValue2);
}

std::string tProfileDB::ListText(int position) const {
  std::string text = " Soils: [";
  for (int layer = 0; layer < 10; ++layer) text += Data[position].soilprofil[layer] + "-";
  return text + "(...)]";
}

void tProfileDB::WriteDB2SLDFile(const std::string& filename) const {
  WriteLegend(filename, "Automatically generated from Soil Profile Database", kind_.FirstNumber, NumDBUsed,
              [this](int p) {
                return tLegendItem{Data[p].typeName, Data[p].color, 0, Data[p].groupstring};
              });
}

}  // namespace quorvel
