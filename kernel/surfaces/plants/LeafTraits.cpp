#include "kernel/surfaces/plants/LeafTraits.h"

#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"

namespace quorvel {

namespace {

LeafTraits TraitsOf(const tPlantListItem& plant) {
  if (plant.DBIndex < 0) return {};
  if (plant.PlantGeometry == 1) {
    const tPlantDataRec& record = PlantDB.Data[plant.DBIndex];
    return {record.CO2type, record.leafGeometry, record.Albedo, record.Transmittance};
  }
  if (plant.PlantGeometry == 3) {
    const tPlant3DDataRec& record = Plant3DDB.Data[plant.DBIndex];
    return {record.Co2type, record.leafgeometry, record.Albedo, record.Transmittance};
  }
  return {};
}

}  // namespace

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
  return shareOfBeam * DirectSW(i, j, k) + DiffuseSWAtCell(i, j, k) + RadiationFields[5](i, j, k) +
         RadiationFields[4](i, j, k);
}

}  // namespace quorvel
