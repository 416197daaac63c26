#include "kernel/setup/SoilLinking.h"

#include <algorithm>
#include <array>
#include <set>
#include <string>
#include <vector>

#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/greening/Greening.h"
#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

namespace {

bool DatabasesHoldRecords() {
  if (SoilDB.NumDBUsed == 0) PostLogLine("?? Fatal Error: Cannot open Soil Database (System) !", fStError);
  if (ProfileDB.NumDBUsed == 0) PostLogLine("?? Fatal Error: Cannot open Soil ProfileDatabase (System) !", fStError);
  return SoilDB.NumDBUsed > 0 && ProfileDB.NumDBUsed > 0;
}

void ReplaceUnknownSoils() {
  int replaced = 0;
  for (int n = 0; n < ProfileDB.NumDBUsed; ++n)
    for (tQuorDataID& soil : ProfileDB.Data[n].soilprofil) {
      if (SoilDB.GetDBIndexbyID(soil) != Missing) continue;
      PostLogLine("   !Warning: Soil ID [" + soil + "] referenced in profil " + Quoted(ProfileDB.Data[n].typeName) +
                      " is not defined in the SoilsDB. " + Quoted(SoilDB.Data[0].name) + " will be used instead !",
                  fStWarning);
      soil = SoilDB.Data[0].code;
      ++replaced;
    }
  PostLogLine(replaced > 0 ? "$$ Quorvel has replaced " + std::to_string(replaced) +
                                 " invalid links inbetween Soil ProfileDB and SoilsDB."
                           : "$$ All links inbetween the Soil ProfilsDB and SoilsDB are valid. :-) ");
}

void LinkProfiles() {
  PostLogLine("** Checking profils used in the Area Input File but not defined in Soil ProfileDB... ");
  constexpr std::size_t longestList = 2000;
  int replaced = 0;
  std::string list;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      int profile = ProfileDB.GetDBIndexbyID(ProfileID(i, j));
      if (profile == Missing) {
        if (list.size() < longestList) list += " \"" + ProfileID(i, j) + "\"@" + ColumnText(i, j);
        ProfileID(i, j) = ProfileDB.Data[0].Code;
        profile = 0;
        ++replaced;
      }
      ProfileIndex(i, j) = static_cast<std::uint16_t>(profile);
    }
  if (replaced > 0) {
    PostLogLine("$$ Quorvel has replaced " + std::to_string(replaced) + " invalid profiles in configuration.",
                fStError);
    PostLogLine("$$ Invalid profile list: " + Quoted("<Bad ID>") + "@Gridlocation (Truncated if too many errors):",
                fStSmall);
    PostLogLine("$$ " + list, fStSmall);
  } else {
    PostLogLine("$$ All profiles used in " + Quoted(InputFile) + "  are ok.");
  }
}

using tSoilsOfProfile = std::array<std::uint16_t, SoilLayers + 1>;  // by layer

std::vector<tSoilsOfProfile> SoilsOfProfiles() {
  std::vector<tSoilsOfProfile> soils(ProfileDB.NumDBUsed);
  for (int n = 0; n < ProfileDB.NumDBUsed; ++n)
    for (int layer = 1; layer <= SoilLayers; ++layer)
      soils[n][layer] = static_cast<std::uint16_t>(SoilDB.GetDBIndexbyID(ProfileDB.Data[n].soilprofil[layer - 1]));
  return soils;
}

void FillColumns() {
  const auto soils = SoilsOfProfiles();
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      const int n = ProfileIndex(i, j);
      const tProfileDataRec& profile = ProfileDB.Data[n];
      for (int layer = 1; layer <= SoilLayers; ++layer) SoilType(i, j, layer) = soils[n][layer];
      Z0Grid(i, j) = Rounded(profile.z0_length);
      SurfAlbedo(i, j) = Rounded(profile.albedo);
      SurfEmissivity(i, j) = Rounded(profile.emissivitaet);
      Irrigated(i, j) = profile.Isirrigated;
      SealedSurface(i, j) = SoilKindOfLayer(i, j, 1) == SealedSoil;
    }
}

}  // namespace

bool LinkSoilDatabases() {
  PostLogLine("$$ Linking Databases Soil -> Profile with -> " + Quoted(InputFile));
  if (!DatabasesHoldRecords()) return false;
  ReplaceUnknownSoils();
  LinkProfiles();
  PostLogLine("$$ Setting Datalinks, z0- length, Emissivity and Albedo...");
  FillColumns();
  // With a border of two cells or more these two columns have both of its profiles.
  ColumnZ0 = std::max(0.001, (Z0Grid(1, 1) + Z0Grid(2, 1)) / 2);
  PostLogLine("$$ Average z0 over nesting area:" + FixedText(ColumnZ0, 3));
  return true;
}

bool CheckUsedSoils() {
  std::set<int> used;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) used.insert(SoilType.Column(i, j) + 1, SoilType.Column(i, j) + SoilLayers + 1);
  for (const TBuildingWall& wall : WallElements)
    if (wall.Greening && wall.Greening->GreeningSubstrate) {
      const auto [i, j, k] = wall.WallCell;
      const auto& substrate = GreeningDB.Data[FaceFields[wall.WallType].GreeningDBIndex(i, j, k)].substrateIndex;
      used.insert(substrate.begin(), substrate.end());
    }
  std::erase_if(used, [](int soil) { return SoilDB.index[soil].fault.empty(); });
  for (const int soil : used)
    PostLogLine("!! " + SoilDB.index[soil].fault + ". The area uses it: the run is refused", fStError);
  return used.empty();
}

}  // namespace quorvel
