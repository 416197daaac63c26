#include "kernel/model/fields/SectorFields.h"

#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

Field3<tWindRelSectors> BoughwaySectorGrid;

void AllocateSectorFields() {
  BoughwaySectorGrid = {};
  if (BoughwayActive) BoughwaySectorGrid.Resize(NX + 1, NY + 1, NZ + 1);
}

}  // namespace quorvel
