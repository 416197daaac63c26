#include "kernel/surfaces/plants/LeafTraits.h"

#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/GridLogic.h"

namespace quorvel {

LeafTraits TraitsOf(const tPlantDataRec& simplePlant) {
  return {simplePlant.CO2type, simplePlant.leafGeometry, simplePlant.Albedo, simplePlant.Transmittance};
}

LeafTraits TraitsOf(const tPlantListItem& plant) {
  if (plant.DBIndex < 0) return {};
  if (plant.PlantGeometry == SimplePlant) return TraitsOf(PlantDB.Data[plant.DBIndex]);
  if (plant.PlantGeometry == Plant3D) {
    const tPlant3DDataRec& record = Plant3DDB.Data[plant.DBIndex];
    return {record.Co2type, record.leafgeometry, record.Albedo, record.Transmittance};
  }
  return {};
}

PlantLeaves::PlantLeaves() {
  ofPlant_.reserve(PlantList.size());
  for (const tPlantListItem& plant : PlantList) ofPlant_.push_back(TraitsOf(plant));
}

double ResistanceInUnitWind(tLeafGeometry geometry) {
  switch (geometry) {
    case LT_GRASS:
      return 200 * std::sqrt(0.02);
    case LT_CONIFER:
      return 87 * std::sqrt(0.02);
    default:
      return 200 * std::sqrt(0.15);
  }
}

double LightAtLeaves(int i, int j, int k, double shareOfBeam) {
  return shareOfBeam * DirectSW(i, j, k) + DiffuseSWAtCell(i, j, k) + RadiationFields[ViewUp](i, j, k) +
         RadiationFields[ViewDown](i, j, k);
}

}  // namespace quorvel
