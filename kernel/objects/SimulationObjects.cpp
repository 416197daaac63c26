#include "kernel/objects/SimulationObjects.h"

#include <algorithm>
#include <utility>

#include "common/text/Strings.h"
#include "kernel/databases/InventoryNumber.h"
#include "kernel/model/Log.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/objects/AirFilters.h"
#include "kernel/objects/CoolingDevices.h"

namespace quorvel {

Field2<tObjectID> ObjectIDGrid;
Field3<tQuorObject*> ObjectGrid;
Field3<double> ObjectTFluxGrid, ObjectQFluxGrid;

namespace {

constexpr std::size_t ObjectIDLength = 9;

// The solid level that an object stands on. Objects in the column of a raised building stand below it.
int LevelBelowObject(int i, int j) { return BuildingBottom(i, j) == 0 ? RoofOrGroundLevel(i, j) : TerrainLevel(i, j); }

std::unique_ptr<tQuorObject> CreateObject(const tObjectID& ID, int i, int j) {
  if (KindOfObject(ID) == "CDV") return std::make_unique<tCoolingDevObject>(ID, i, j);
  if (KindOfObject(ID) == "VLO") return std::make_unique<tVLRObject>(ID, i, j);
  return nullptr;
}

// An object stands in one column, so its cells do too.
void AddToCells(const tQuorObject& object, double source, Field3<double>& grid) {
  for (int k = 1; k <= NZ; ++k)
    if (ObjectGrid(object.fposI, object.fposJ, k) == &object) grid(object.fposI, object.fposJ, k) += source;
}

}  // namespace

std::string KindOfObject(const tObjectID& ID) { return ToUpper(ID.substr(0, 3)); }

// --- Objects ---------------------------------------------------------------------------------------------------------

tQuorObject::tQuorObject(const tObjectID& ID, int i, int j)
    : fID(FirstCharacters(ID, ObjectIDLength)), fposI(i), fposJ(j) {}

void tQuorObject::OccupyCells(double bottom, double top) {
  const double base = ZFace[LevelBelowObject(fposI, fposJ)];
  bottom = Rounded(bottom + base), top = Rounded(top + base);
  for (int k = 1; k <= NZ && ZFace[k - 1] < top; ++k)
    if (bottom <= ZFace[k] && AirCell(fposI, fposJ, k)) ObjectGrid(fposI, fposJ, k) = this;
}

void tQuorObject::FindNeighbourCells() {
  for (int k = 1; k <= NZ; ++k) {
    if (ObjectGrid(fposI, fposJ, k) != this) continue;
    for (const tGridCell& n :
         {tGridCell{fposI - 1, fposJ, k}, {fposI + 1, fposJ, k}, {fposI, fposJ - 1, k}, {fposI, fposJ + 1, k}})
      if (!IsOutsideModelArea2D(n.i, n.j) && CellKind(n.i, n.j, n.k) == 0) fNeighborCells.push_back(n);
  }
}

// --- Manager ---------------------------------------------------------------------------------------------------------

tQuorObjectsManager& GetObjectsManager() {
  static tQuorObjectsManager manager;
  return manager;
}

tQuorObject* tQuorObjectsManager::GetObject(int n) const {
  return n < 0 || n >= ListCount() ? nullptr : fItemList[n].get();
}

void tQuorObjectsManager::Add(std::unique_ptr<tQuorObject> object) {
  ObjectsActive = true;
  fItemList.push_back(std::move(object));
}

void tQuorObjectsManager::ClearObjectGrids() {
  ObjectsActive = false;
  fItemList.clear();
  ObjectIDGrid = {};
  ObjectGrid = {};
  ObjectTFluxGrid = {}, ObjectQFluxGrid = {};
}

void tQuorObjectsManager::MarkColumn(int i, int j, const tObjectID& ID) {
  ObjectIDGrid.Resize(NXAlloc + 1, NYAlloc + 1);
  ObjectIDGrid(i, j) = FirstCharacters(ID, ObjectIDLength);
}

void tQuorObjectsManager::GridObjects() {
  PostLogLine("Gridding Quorvel Objects");
  if (ObjectIDGrid.SizeI() == 0) return;
  ObjectGrid.Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  for (auto* sources : {&ObjectTFluxGrid, &ObjectQFluxGrid}) sources->Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      if (auto object = CreateObject(ObjectIDGrid(i, j), i, j)) {
        object->AddTo3DGrid();
        object->FindNeighbourCells();
        Add(std::move(object));
      }
}

void tQuorObjectsManager::ListInventory() const {
  PostLogLine("****** Quorvel ObjectManager V0.2 ******");
  for (int n = 0; n < ListCount(); ++n)
    PostLogLine(InventoryNumber(n) + "  " + fItemList[n]->fID + " " + fItemList[n]->FName, fStSmall);
  PostLogLine("---------------------------------------------");
  PostLogLine("Total: " + std::to_string(ListCount()) + " QUORObjects");
}

void tQuorObjectsManager::UpdateObjects() {
  ObjectTFluxGrid.Fill(0);
  ObjectQFluxGrid.Fill(0);
  for (const auto& object : fItemList) object->UpdateObject();
}

void tQuorObjectsManager::SetObjectTFlux(const tQuorObject& object) {
  AddToCells(object, object.fFluxT, ObjectTFluxGrid);
}

void tQuorObjectsManager::SetObjectQFlux(const tQuorObject& object) {
  AddToCells(object, object.fFluxQ, ObjectQFluxGrid);
}

}  // namespace quorvel
