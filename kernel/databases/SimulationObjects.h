#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// A technical installation that stands in a column of the grid and acts on the air around it. Its identifier is a
// three-letter kind ("CDV" cooling device, "VLO" air filter) and the identifier of its type.
class tQuorObject {
 public:
  tQuorObject(const std::string& id, int i, int j);
  virtual ~tQuorObject();

  virtual void UpdateObject() = 0;
  virtual void SaveObject() = 0;                              // appends a line to the status file
  virtual void InitStatusFile(const std::string& aName) = 0;  // creates it

  void FindNeighbourCells();

  std::string fID, FName;
  int fposI, fposJ;
  float fFluxT = 0;  // K/s
  float fFluxQ = 0;  // g/kg per s
  int fGridsOccupied = 0;
  float fVolumeOccupied = 0;  // m³
};

// An air-filter installation.
class tVLRObject : public tQuorObject {
 public:
  tVLRObject(const std::string& id, int i, int j);
  void UpdateObject() override;
  void SaveObject() override;
  void InitStatusFile(const std::string& aName) override;

  float ActDeposition = 0;  // current deposition velocity, m/s
};

// Grids of the objects, sized only when the run has objects (ObjectsActive): ask the switch first.
extern Field3<tQuorObject*> ObjectGrid;  // the object in a cell
extern Field3<double> ObjectTFluxGrid;   // K/s. By UpdateObjects
extern Field3<double> ObjectQFluxGrid;   // g/kg per s. By UpdateObjects

class tQuorObjectsManager {
 public:
  int ListCount() const { return static_cast<int>(fItemList.size()); }
  tQuorObject* GetObject(int n) const;  // null outside the list

  void ClearObjectGrids();
  void GridObjects();
  void UpdateObjects();
  void SaveObjects();
  void InitStatusFiles(const std::string& aName);
  void ListInventory() const;

 private:
  std::vector<std::unique_ptr<tQuorObject>> fItemList;
};

tQuorObjectsManager& GetObjectsManager();

// Databases of the installations: the run loads them, then marks the columns of the area input that name a type.
bool LoadCoolingDevices(const std::string& path);
bool LoadAirFilters(const std::string& path);
void PlaceCoolingDevices();
void PlaceAirFilters();

}  // namespace quorvel
