#pragma once

#include "databasemanager/items/Kinds.h"

namespace quorvel {

struct tManagerSettings {
  bool DeveloperModeAvailable = true;
  // The windows that open at the start.
  bool OpenMaterials = true, OpenPlants3D = true, OpenPlants2D = true, OpenProfiles = true, OpenSoils = true;
  bool OpenWalls = true, OpenSources = true, OpenPlantsL = true, OpenLocations = true, OpenSingleWalls = true;
  bool ShowDatabaseIDs = true, SortByItemID = true;

  bool* OpenSetting(tQvCollectionID kind);  // none for greenings, whose window always opens
};

// The file lies in the base-data folder. What it lacks is true.
tManagerSettings ReadSettings();
void WriteSettings(const tManagerSettings& settings);

}  // namespace quorvel
