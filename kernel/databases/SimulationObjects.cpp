// PENDING: simulation objects. The loaders of their databases refuse every file.
#include "kernel/databases/SimulationObjects.h"

namespace quorvel {

Field3<tQuorObject*> ObjectGrid;
Field3<double> ObjectTFluxGrid, ObjectQFluxGrid;

tQuorObject::tQuorObject(const std::string& id, int i, int j) : fID(id), fposI(i), fposJ(j) {}
tQuorObject::~tQuorObject() = default;
void tQuorObject::FindNeighbourCells() {}

tVLRObject::tVLRObject(const std::string& id, int i, int j) : tQuorObject(id, i, j) {}
void tVLRObject::UpdateObject() {}
void tVLRObject::SaveObject() {}
void tVLRObject::InitStatusFile(const std::string&) {}

tQuorObject* tQuorObjectsManager::GetObject(int n) const {
  return n < 0 || n >= ListCount() ? nullptr : fItemList[n].get();
}
void tQuorObjectsManager::ClearObjectGrids() {}
void tQuorObjectsManager::GridObjects() {}
void tQuorObjectsManager::UpdateObjects() {}
void tQuorObjectsManager::SaveObjects() {}
void tQuorObjectsManager::InitStatusFiles(const std::string&) {}
void tQuorObjectsManager::ListInventory() const {}

tQuorObjectsManager& GetObjectsManager() {
  static tQuorObjectsManager manager;
  return manager;
}

bool LoadCoolingDevices(const std::string&) { return false; }
bool LoadAirFilters(const std::string&) { return false; }
void PlaceCoolingDevices() {}
void PlaceAirFilters() {}

}  // namespace quorvel
