#pragma once

#include <string>
#include <vector>

namespace quorvel {

class TDataXStorage;

// What the area input says of one building. Identifiers have up to 6 characters; an empty greening is none.
struct tBuildinginfo {
  int InternalNr = 0;  // as in the building numbers of the area input
  std::string Name;
  std::string WallMaterial, RoofMaterial;  // wall database
  std::string GreeningFacade, GreeningRoof;
  int Helper = 0;  // new number while renumbering
};

// The listed buildings of an area and what holds for all others. A number may occur twice; the first entry counts.
struct tBuildingList {
  std::vector<tBuildinginfo> Buildinginfo;
  std::string Default_WallMaterial, Default_RoofMaterial;
  std::string Default_GreeningFacade, Default_GreeningRoof;

  // Replaces the list by that of the area input open in `reader`; sets GreeningsPresent when a building has one.
  // Returns the number of entries, negative when there is nothing to read.
  int GetBuildingInfoSection(TDataXStorage* reader);
  // Adds the list to a keyed data file that is open for writing.
  void WriteBuildingInfoSection(TDataXStorage* writer) const;

  void Clear();  // the defaults stay
  void SetDefaultMaterial(const std::string& wallMaterial, const std::string& roofMaterial);
  void SetDefaultGreening(const std::string& facadeGreening, const std::string& roofGreening);

  int getListIndex(int buildingNr) const;  // -1 = not listed
  // The entry of a building, or one with the default identifiers (else empty ones) when it is not listed.
  tBuildinginfo GetBuildingInfo(int number, bool returnDefault) const;
  void SetBuildingInfo(const tBuildinginfo& info);  // replaces or appends
  void RemoveBuilding(int number);

  // Renumbers the list in two steps, so that numbers may be exchanged.
  void prepareRenumber(int oldNumber, int newNumber);
  void DoRenumber();
};

}  // namespace quorvel
