#include <algorithm>
#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/numerics/Emission.h"
#include "kernel/radiation/viewsphere/SphereStore.h"
#include "kernel/radiation/viewsphere/ViewSphere.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/plants/LeafTraits.h"

namespace quorvel {

std::vector<tSource> ObjectSources, LeafSources;

namespace {

constexpr double SkyEmissivity = 0.95, SoilEmissivity = 0.95, LeafEmissivity = 0.97;

bool IsWall(const tIdxVF& direction) {
  return direction.objecttype_SoilWallSky == otBuilding || direction.objecttype_SoilWallSky == otSingleWall;
}

// The element of the wall that a direction ends on, if there is one.
const TBuildingWall* ElementOf(const tIdxVF& direction) {
  return IsWall(direction) && direction.ObjectIndex_SoilWall >= 0 ? &WallElements[direction.ObjectIndex_SoilWall]
                                                                  : nullptr;
}

tSeenObject ObjectOf(const tIdxVF& direction) {
  if (ElementOf(direction)) return {SeenWall, {-1, -1}, direction.ObjectIndex_SoilWall};
  if (IsWall(direction)) return {SeenBuilding, {-1, -1}, direction.buildNr};
  if (direction.objecttype_SoilWallSky == otSoil) return {SeenColumn, direction.StorageCell};
  return {direction.objecttype_SoilWallSky == otSky ? SeenSky : SeenNothing};
}

bool SeesLeaves(const tIdxVF& direction) {
  const auto [i, j, k] = direction.ObjectIndex_Vegetation;
  return direction.objecttype_Vegetation == otVeg && LADField(i, j, k) > 0;
}

}  // namespace

tSource SourceOf(const tSeenObject& object) {
  switch (object.kind) {
    case SeenNothing:
      return {};
    case SeenSky:
      return {0, LWDownTop};
    case SeenColumn: {
      const auto [i, j] = object.column;
      const bool computed = LWEmitted(i, j) >= 1;
      return {SurfSWReflected(i, j), computed ? LWEmitted(i, j) : CalcEmission(SoilEmissivity, SoilTempUpper)};
    }
    case SeenWall:
      return {WallElements[object.index].GetSWReflected(), WallElements[object.index].GetLWEmitted()};
    case SeenBuilding:
      return {GetBuildingMeanSWReflected(object.index), GetBuildingMeanLWEmitted(object.index)};
  }
  return {};
}

tSource SourceOfLeaves(const tGridCell& cell) {
  const auto [i, j, k] = cell;
  if (i < 0 || LADField(i, j, k) <= 0) return {};
  const int owner = PlantOwner(i, j, k);
  const LeafTraits leaf = owner < 0 ? LeafTraits{} : TraitsOf(PlantList[owner]);
  // Half of the reflected light goes up and half down; the warmth comes from both sides of the leaves.
  return {0.5 * leaf.albedo * LightAtLeaves(i, j, k), CalcEmission(LeafEmissivity, LeafTemp(i, j, k))};
}

int GetIVFObjectDBIndex(bool withOffsets, const tIdxVF& direction) {
  const auto index = [=](const tQuorvelDB& database, int position) {
    return withOffsets ? database.CodeOf(position) : position;
  };
  if (const TBuildingWall* wall = ElementOf(direction))
    return direction.objecttype_SoilWallSky == otBuilding ? index(WallDB, wall->LinkWallDBIndex)
                                                          : index(SingleWallDB, wall->LinkWallDBIndex);
  if (direction.objecttype_SoilWallSky == otSoil)
    return index(ProfileDB, ProfileIndex(direction.StorageCell.i, direction.StorageCell.j));
  return direction.objecttype_SoilWallSky == otVeg ? -1 : Missing;
}

double GetIVFSurfaceTemp(const tIdxVF& direction) {
  double temperature = 0;
  if (const TBuildingWall* wall = ElementOf(direction))
    temperature = wall->Twallnodes[0];
  else if (IsWall(direction))
    temperature = GetBuildingMeanWallTemperature(direction.buildNr);
  else if (direction.objecttype_SoilWallSky == otSoil)
    temperature = PotTemp(direction.StorageCell.i, direction.StorageCell.j, 0);
  else if (direction.objecttype_SoilWallSky == otSky)
    temperature = std::pow(LWDownTop / (SkyEmissivity * StefanBoltzmann), 0.25);

  double seen = temperature * direction.transfactor;
  if (SeesLeaves(direction)) {
    const auto [i, j, k] = direction.ObjectIndex_Vegetation;
    seen += LeafTemp(i, j, k) * (1 - direction.transfactor);
  }
  return seen;
}

double GetIVFSWReflected(const tIdxVF& direction) { return SourceOf(ObjectOf(direction)).SW * direction.transfactor; }
double GetIVFLWEmitted(const tIdxVF& direction) { return SourceOf(ObjectOf(direction)).LW * direction.transfactor; }

double GetIVFVegSWReflected(const tIdxVF& direction) {
  if (!SeesLeaves(direction)) return 0;
  const auto cell = std::lower_bound(
      LeafCells.begin(), LeafCells.end(), direction.ObjectIndex_Vegetation,
      [](const tGridCell& a, const tGridCell& b) { return std::tie(a.i, a.j, a.k) < std::tie(b.i, b.j, b.k); });
  return LeafSources[cell - LeafCells.begin()].SW * (1 - direction.transfactor);
}

double GetIVFVegLWEmitted(const tIdxVF& direction) {
  return SeesLeaves(direction) ? SourceOfLeaves(direction.ObjectIndex_Vegetation).LW * (1 - direction.transfactor) : 0;
}

}  // namespace quorvel
