#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/database/DataID.h"
#include "common/system/Field.h"
#include "kernel/model/grid/GridCell.h"

namespace quorvel {

// Three letters for the kind of an object, "CDV" for a cooling device and "VLO" for an air filter, and the identifier
// of its type.
using tObjectID = std::string;
std::string KindOfObject(const tObjectID& ID);

// A technical installation that stands in a column of the grid and acts on the air around it.
class tQuorObject {
 public:
  tQuorObject(const tObjectID& ID, int i, int j);
  virtual ~tQuorObject() = default;
  tQuorObject(const tQuorObject&) = delete;
  tQuorObject& operator=(const tQuorObject&) = delete;

  // Marks its cells in ObjectGrid.
  virtual void AddTo3DGrid() = 0;
  // Lists the air cells beside the object, each as often as it borders one of the object's cells.
  void FindNeighbourCells();
  // One update of its physics.
  virtual void UpdateObject() = 0;

  // The title line of its status file, and its values for a row there.
  virtual std::string StatusHeader() const = 0;
  virtual std::string StatusValues() = 0;

  tObjectID fID;
  std::string FName;
  int fposI, fposJ;
  float fFluxT = 0;  // heat source in each of its cells, K/s
  float fFluxQ = 0;  // moisture source in each of its cells, g/kg per s
  int fGridsOccupied = 0;
  float fVolumeOccupied = 0;  // m³
  std::vector<tGridCell> fNeighborCells;

 protected:
  tQuorDataID TypeID() const { return fID.substr(3); }
  // Marks the air cells between two heights above the roof or the ground that the object stands on.
  void OccupyCells(double bottom, double top);
};

// What stands in the columns and cells. Sized only when the run has objects (ObjectsActive): ask the switch first.
extern Field2<tObjectID> ObjectIDGrid;   // empty = none. By MarkColumn
extern Field3<tQuorObject*> ObjectGrid;  // null = none. By GridObjects
extern Field3<double> ObjectTFluxGrid;   // K/s. By UpdateObjects
extern Field3<double> ObjectQFluxGrid;   // g/kg per s. By UpdateObjects

class tQuorObjectsManager {
 public:
  int ListCount() const { return static_cast<int>(fItemList.size()); }
  tQuorObject* GetObject(int n) const;  // null outside the list
  void Add(std::unique_ptr<tQuorObject> object);

  // Removes all objects and frees their grids, for a new run.
  void ClearObjectGrids();
  // Puts an object into a column: the next GridObjects creates it.
  void MarkColumn(int i, int j, const tObjectID& ID);
  void GridObjects();
  void ListInventory() const;

  void UpdateObjects();
  // Add the sources of an object to its cells.
  void SetObjectTFlux(const tQuorObject& object);
  void SetObjectQFlux(const tQuorObject& object);

 private:
  std::vector<std::unique_ptr<tQuorObject>> fItemList;
};

tQuorObjectsManager& GetObjectsManager();

}  // namespace quorvel
