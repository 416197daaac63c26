#include "kernel/boundary/SurfaceHumidity.h"

#include <algorithm>
#include <map>
#include <string>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/SoilMoisture.h"

namespace quorvel {

namespace {

// What the area input and the databases tell about the ground of a column before the soils are linked to the grid.
struct GroundOfProfile {
  const tSoilDataRec& soil;
  bool irrigated;

  explicit GroundOfProfile(const tProfileDataRec& profile)
      : soil(SoilDB.Data[std::max(0, SoilDB.GetDBIndexbyID(profile.soilprofil[0]))]), irrigated(profile.Isirrigated) {}
  explicit GroundOfProfile(const std::string& profileID)
      : GroundOfProfile(ProfileDB.Data[std::max(0, ProfileDB.GetDBIndexbyID(profileID))]) {}

  double Humidity(double T, double airHumidity) const {
    const double water = StartWaterContent(soil, SoilWaterUpper);
    return HumidityOverGround(static_cast<tSoilKind>(soil.versiegelung), irrigated, T, water, soil.nfc, airHumidity);
  }
};

}  // namespace

double CalcInitialSurfaceHumidity(double surfaceTemp, double airHumidity) {
  std::map<std::string, int> columns;  // by profile
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) ++columns[ProfileID(i, j)];
  double sum = 0;
  for (const auto& [profile, count] : columns)
    sum += count * GroundOfProfile(profile).Humidity(surfaceTemp, airHumidity);
  return sum / (double(NX) * NY);
}

}  // namespace quorvel
