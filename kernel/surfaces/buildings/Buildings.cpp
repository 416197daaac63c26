#include "kernel/surfaces/buildings/Buildings.h"

#include <unordered_map>

#include "common/text/Numbers.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/Mean.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/model/grid/GridLoops.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/WallFaces.h"

namespace quorvel {

Field3<int> BuildingNrGrid;
Field2<int> BuildingNrGrid2D;
Field2<std::uint8_t> FixedHeight;

std::vector<TBuildingModelstate> BuildingStates;
int BuildingCount = 0;
tBuildingList AreaBuildingList;

double LastBuildingUpdateTime = 0;
float MeanWallTemperature = 293;
Field3<double> AirConHeatSource;

namespace {

// Calls body(building cell, air cell beside it, direction of the face between them) for the envelopes of all buildings.
// The border of the grid and the faces on the ground don't count.
template <class Body>
void ForEachAirNeighbour(const Body& body) {
  for (int i = 2; i <= NX - 1; ++i)
    for (int j = 2; j <= NY - 1; ++j)
      for (int k = 1; k <= NZ - 1; ++k) {
        if (!IsBuildingCell(i, j, k)) continue;
        for (int viewDir = ViewEast; viewDir <= ViewUp; ++viewDir) {
          const tGridCell n = CellInFront({i, j, k}, viewDir);
          if (n.k > 0 && AirCell(n.i, n.j, n.k)) body(tGridCell{i, j, k}, n, FaceOfViewDir(viewDir));
        }
      }
}

void ListBuildings() {
  for (int n = 1; n <= BuildingCount; ++n) {
    const TBuildingModelstate& state = BuildingStates[n];
    PostLogLine('[' + std::to_string(n) + "]: Bldg. " + std::to_string(state.orgBuildingNr) + " \"" + state.name +
                    "\": Envelope surface= " + FixedText(state.Facadesurface, 2, 2) +
                    " m², Volume= " + FixedText(state.volume, 2, 2) + " m³",
                fStSmall);
  }
}

// Compares the number of elements with that of the faces between buildings and air.
void CheckWallInventory() {
  PostLogLine("******* Debug Data for new wall model ******");
  const int elements = static_cast<int>(WallElements.size());
  for (int n = 0; n < elements; ++n) WallElements[n].PromptDebugData(n, true);
  PostLogLine("******* Debug Data for new wall model: Done  ******");
  int faces = 0;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ - 1; ++k)
        for (int viewDir = ViewEast; viewDir <= ViewUp && IsBuildingCell(i, j, k); ++viewDir) {
          const tGridCell n = CellInFront({i, j, k}, viewDir);
          if (n.k > 0 && !IsOutsideModelArea2D(n.i, n.j) && AirCell(n.i, n.j, n.k)) ++faces;
        }
  if (faces == elements)
    PostLogLine(":: OK: Number of walls equals in new an old system (=" + std::to_string(faces) + ")");
  else
    PostLogLine("::HINT: Number new walls :" + std::to_string(elements) +
                " Number old walls: " + std::to_string(faces) + "!!!");
}

}  // namespace

void AllocateBuildingArrays() {
  const int ni = NXAlloc + 1, nj = NYAlloc + 1, nk = NZAlloc + 2;
  BuildingNrGrid.Resize(ni, nj, nk);
  WallFacesOfColumn.Resize(ni, nj);
  BuildingNrGrid2D.Resize(ni, nj);
  FixedHeight.Resize(ni, nj);
  if (AirConHeat) AirConHeatSource.Resize(ni, nj, NZAlloc + 1);
}

void RenumberBuildings() {
  std::unordered_map<int, int> positions;  // in BuildingStates, by the number in the area input
  BuildingStates.assign(1, {});
  ForEachCell([&](int i, int j, int k) {
    int& number = BuildingNrGrid(i, j, k);
    if (number <= 0) {
      number = 0;
      return;
    }
    const auto [building, isNew] = positions.emplace(number, static_cast<int>(BuildingStates.size()));
    if (isNew) BuildingStates.emplace_back().orgBuildingNr = number;
    number = building->second;
  });
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      const auto building = positions.find(BuildingNrGrid2D(i, j));
      BuildingNrGrid2D(i, j) = building == positions.end() ? 0 : building->second;
    }
  BuildingCount = static_cast<int>(positions.size());
}

void ResetBuildingFluxes(int building) {
  TBuildingModelstate& state = BuildingStates[building];
  state.Energyflux = {}, state.VapourFlux = {}, state.Tair_at_facade = 0;
}

void CalcBuildingVolumes() {
  for (auto& state : BuildingStates) state.volume = 0;
  ForEachCell([](int i, int j, int k) {
    if (const int building = BuildingNrGrid(i, j, k); building > 0)
      BuildingStates[building].volume += DZ[k] * GridSpacingX * GridSpacingY;
  });
  for (auto& state : BuildingStates) state.ispresent = state.volume > 0;
}

void CalcBuildingEnvelopes() {
  for (auto& state : BuildingStates) state.Facadesurface = state.surroundingAirVolume = 0;
  ForEachAirNeighbour([](const tGridCell& cell, const tGridCell& air, int direction) {
    TBuildingModelstate& state = BuildingStates[BuildingNrGrid(cell.i, cell.j, cell.k)];
    const double area = GetFaceArea(cell, direction);
    state.Facadesurface += area;
    state.surroundingAirVolume += area * GetSizeAcrossFace(air, direction);
  });
  for (int n = 1; n <= BuildingCount; ++n) {
    if (BuildingStates[n].Facadesurface > 0) continue;
    PostLogLine("?? Building #" + std::to_string(n) + ": FacadeSurface = 0. Reset to A=4.", fStError);
    BuildingStates[n].Facadesurface = 4;
  }
}

void SetIndoorTemperature(double temperature) {
  // Entry 0 is the room behind walls of buildings without a number.
  for (auto& state : BuildingStates) state.Temp = state.TempCompensateAirCon = temperature;
}

void SetupBuildings() {
  RenumberBuildings();
  ShowHeader3("Compling building information...");
  PostLogLine("$ Setting up and calculating buildings properties...");
  PostLogLine("  Calculating building volume...");
  ShowHeader3("Compling building information... Building volume");
  CalcBuildingVolumes();
  ShowHeader3("Compling building information... Building envelope");
  PostLogLine("  Calculating building envelope...");
  CalcBuildingEnvelopes();
  ListBuildings();
  SetupWallInventory();
  CheckWallInventory();
  CalcMeanWallTemperature();
  SetIndoorTemperature(IndoorTemp);
  LastBuildingUpdateTime = 0;
  if (AirConHeat) AirConHeatSource.Fill(0);
}

void FreeBuildingWalls() {
  WallElements.clear();
  WallElements.shrink_to_fit();
}

int GetOrgBuildingNr(int building) {
  return building >= 1 && building < static_cast<int>(BuildingStates.size()) ? BuildingStates[building].orgBuildingNr
                                                                             : Missing;
}

std::vector<double> GetBuildingMeans(double (*valueOf)(const TBuildingWall& wall)) {
  constexpr int FewWalls = 10;  // too few to speak for a building: it takes the mean over all walls
  std::vector<double> means(BuildingStates.size());
  std::vector<int> count(BuildingStates.size());
  double sumOfAll = 0;
  for (const TBuildingWall& wall : WallElements) {
    const double value = valueOf(wall);
    sumOfAll += value;
    if (wall.BuildingNr >= 0) means[wall.BuildingNr] += value, ++count[wall.BuildingNr];
  }
  const double meanOfAll = WallElements.empty() ? 0 : sumOfAll / static_cast<double>(WallElements.size());
  for (std::size_t n = 0; n < means.size(); ++n) means[n] = count[n] > FewWalls ? means[n] / count[n] : meanOfAll;
  return means;
}

double GetBuildingMeanLWEmitted(int building) {
  return GetBuildingMeans([](const TBuildingWall& wall) { return wall.GetLWEmitted(); })[building];
}

double GetBuildingMeanSWReflected(int building) {
  return GetBuildingMeans([](const TBuildingWall& wall) { return wall.GetSWReflected(); })[building];
}

double GetBuildingMeanWallTemperature(int building) {
  return GetBuildingMeans([](const TBuildingWall& wall) { return wall.Twallnodes[0]; })[building];
}

double CalcMeanWallTemperature() {
  Mean mean;
  for (int n = 0; n < static_cast<int>(WallElements.size()); ++n) {
    const TBuildingWall& wall = WallElements[n];
    const tGridCell& cell = wall.WallCell;
    // Of a single wall's two elements only the one that its face names counts.
    if (wall.WallType == 2 || !IsInnerColumn(cell.i, cell.j) || GetFaceWallElementIndex(cell, wall.WallType) != n)
      continue;
    mean.Add(wall.Twallnodes[0]);
  }
  MeanWallTemperature = static_cast<float>(mean.ValueOr(293));
  return MeanWallTemperature;
}

}  // namespace quorvel
