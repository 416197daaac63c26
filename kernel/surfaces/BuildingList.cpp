#include "kernel/surfaces/BuildingList.h"

#include <algorithm>

#include "kernel/runcontrol/state/RunInfo.h"

namespace quorvel {

namespace {

std::string Cut(const std::string& id) { return id.substr(0, 6); }

}  // namespace

// PENDING
int tBuildingList::GetBuildingInfoSection(TDataXStorage*) { return -1; }
void tBuildingList::WriteBuildingInfoSection(TDataXStorage*) const {}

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
