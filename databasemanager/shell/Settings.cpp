#include "databasemanager/shell/Settings.h"

#include "common/keyedfile/DataXStorage.h"
#include "common/workspace/Workspace.h"

namespace quorvel {

namespace {

constexpr char ElementName[] = "Armarium-Settings";

struct Key {
  const char* tag;
  bool tManagerSettings::*setting;
  tQvCollectionID opens = qvNone;
};

using S = tManagerSettings;
constexpr Key Keys[] = {
    {"DeveloperModeAvailable", &S::DeveloperModeAvailable},
    {"OpenMaterials", &S::OpenMaterials, qvMaterials},
    {"OpenPlants3D", &S::OpenPlants3D, qvPlants3D},
    {"OpenPlants2D", &S::OpenPlants2D, qvPlants},
    {"OpenProfiles", &S::OpenProfiles, qvProfiles},
    {"OpenSoils", &S::OpenSoils, qvSoils},
    {"OpenWalls", &S::OpenWalls, qvWalls},
    {"OpenSources", &S::OpenSources, qvSources},
    {"OpenPlantsL", &S::OpenPlantsL, qvPlantsL},
    {"OpenSingleWalls", &S::OpenSingleWalls, qvSingleWalls},
    {"OpenLocations", &S::OpenLocations, qvLocations},
    {"ShowDatabaseIDs", &S::ShowDatabaseIDs},
    {"SortByItemID", &S::SortByItemID},
};

}  // namespace

bool* tManagerSettings::OpenSetting(tQvCollectionID kind) {
  for (const Key& key : Keys)
    if (key.opens == kind && kind != qvNone) return &(this->*key.setting);
  return nullptr;
}

tManagerSettings ReadSettings() {
  TDataXStorage file;
  file.InitXFileReader(tQvWorkspace::Filename_Config());
  file.Collectelements(ElementName);
  tManagerSettings settings;
  for (const Key& key : Keys) settings.*key.setting = file.GetTagValueAsBool(0, key.tag, true);
  return settings;
}

void WriteSettings(const tManagerSettings& settings) {
  TDataXStorage file;
  file.SetDataXFileMetadata({.ContentInfo = "SETTINGS", .Version = 1, .Remark = "Quor-Data"});
  file.InitXFileWriter(tQvWorkspace::Filename_Config());
  file.InitNewElement(ElementName);
  for (const Key& key : Keys) file.AddTagAsBool(key.tag, settings.*key.setting);
  file.FinalizeElement();
  file.FinalizeXDataFile();
}

}  // namespace quorvel
