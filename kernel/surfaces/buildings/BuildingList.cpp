#include "kernel/surfaces/buildings/BuildingList.h"

#include <algorithm>

#include "common/keyedfile/DataXStorage.h"
#include "common/text/Strings.h"
#include "kernel/model/RunInfo.h"

namespace quorvel {

namespace {

std::string Cut(const std::string& id) { return FirstCharacters(id, 6); }

}  // namespace

int tBuildingList::GetBuildingInfoSection(TDataXStorage* reader) {
  Clear();
  if (!reader) return -1;
  const int count = reader->Collectelements("Buildinginfo");
  for (int n = 0; n < count; ++n) {
    const auto id = [&](const char* tag, const char* defaultID) {
      return Cut(reader->GetTagValueAsString(n, tag, defaultID));
    };
    Buildinginfo.push_back({.InternalNr = reader->GetTagValueAsInt(n, "BuildingInternalNr", 1),
                            .Name = reader->GetTagValueAsString(n, "BuildingName", "(none)"),
                            .WallMaterial = id("BuildingWallMaterial", "000000"),
                            .RoofMaterial = id("BuildingRoofMaterial", "000000"),
                            .GreeningFacade = id("BuildingFacadeGreening", ""),
                            .GreeningRoof = id("BuildingRoofGreening", "")});
    const tBuildinginfo& info = Buildinginfo.back();
    if (!info.GreeningFacade.empty() || !info.GreeningRoof.empty()) GreeningsPresent = true;
  }
  return count;
}

void tBuildingList::WriteBuildingInfoSection(TDataXStorage* writer) const {
  if (!writer) return;
  for (const auto& info : Buildinginfo) {
    writer->InitNewElement("Buildinginfo");
    writer->AddTagAsInt("BuildingInternalNr", info.InternalNr);
    writer->AddTagAsString("BuildingName", info.Name);
    writer->AddTagAsString("BuildingWallMaterial", info.WallMaterial);
    writer->AddTagAsString("BuildingRoofMaterial", info.RoofMaterial);
    writer->AddTagAsString("BuildingFacadeGreening", info.GreeningFacade);
    writer->AddTagAsString("BuildingRoofGreening", info.GreeningRoof);
    writer->FinalizeElement();
  }
}

void tBuildingList::Clear() { Buildinginfo.clear(); }

void tBuildingList::SetDefaultMaterial(const std::string& wallMaterial, const std::string& roofMaterial) {
  Default_WallMaterial = Cut(wallMaterial), Default_RoofMaterial = Cut(roofMaterial);
}

void tBuildingList::SetDefaultGreening(const std::string& facadeGreening, const std::string& roofGreening) {
  Default_GreeningFacade = Cut(facadeGreening), Default_GreeningRoof = Cut(roofGreening);
}

int tBuildingList::getListIndex(int buildingNr) const {
  const auto found = std::ranges::find(Buildinginfo, buildingNr, &tBuildinginfo::InternalNr);
  return found == Buildinginfo.end() ? -1 : static_cast<int>(found - Buildinginfo.begin());
}

tBuildinginfo tBuildingList::GetBuildingInfo(int number, bool returnDefault) const {
  if (const int n = getListIndex(number); n >= 0) return Buildinginfo[n];
  tBuildinginfo info;
  info.InternalNr = number;
  if (returnDefault) {
    info.WallMaterial = Default_WallMaterial, info.RoofMaterial = Default_RoofMaterial;
    info.GreeningFacade = Default_GreeningFacade, info.GreeningRoof = Default_GreeningRoof;
  }
  return info;
}

void tBuildingList::SetBuildingInfo(const tBuildinginfo& info) {
  if (const int n = getListIndex(info.InternalNr); n >= 0)
    Buildinginfo[n] = info;
  else
    Buildinginfo.push_back(info);
}

void tBuildingList::RemoveBuilding(int number) {
  if (const int n = getListIndex(number); n >= 0) Buildinginfo.erase(Buildinginfo.begin() + n);
}

void tBuildingList::prepareRenumber(int oldNumber, int newNumber) {
  if (const int n = getListIndex(oldNumber); n >= 0) Buildinginfo[n].Helper = newNumber;
}

void tBuildingList::DoRenumber() {
  for (auto& info : Buildinginfo) info.InternalNr = info.Helper;
}

}  // namespace quorvel
