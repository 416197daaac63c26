#include "kernel/radiation/ViewFactors.h"

#include "kernel/model/CpuSettings.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/ViewDirections.h"
#include "kernel/radiation/WallSides.h"

namespace quorvel {

Field3<tUpperViewshed> ViewShedGrid;
Field3<tViewshed> ViewShedGridDown;
tFaceViewsheds FaceViewShedGrid;

void tFaceViewsheds::Clear() {
  index_.Fill(0);
  records_.resize(1);
}

void tFaceViewsheds::AddCell(int i, int j, int k) {
  if (index_(i, j, k) != 0) return;
  index_(i, j, k) = static_cast<int>(records_.size());
  records_.emplace_back();
}

namespace {

constexpr int DirectionStep = 10;  // degrees
constexpr int UpAndDown = 1 << ViewUp | 1 << ViewDown;
constexpr int AllHalves = (1 << 6) - 1;

void Add(tUpperViewshed& sum, const tUpperViewshed& view) {
  sum.Sky += view.Sky, sum.Soil += view.Soil, sum.Vegetation += view.Vegetation, sum.Building += view.Building;
  sum.Sky_onlyBldg += view.Sky_onlyBldg;
}

void Divide(tUpperViewshed& sum, int count) {
  if (count == 0) return;
  sum.Sky /= count, sum.Soil /= count, sum.Vegetation /= count, sum.Building /= count;
  sum.Sky_onlyBldg /= count;
}

// A mean view for each half of the sphere, by tViewDir.
struct HalfViews {
  std::array<tUpperViewshed, 6> sum;
  std::array<int, 6> count{};

  void Add(int halves, const tUpperViewshed& view) {
    for (int half = 0; half < 6; ++half)
      if (halves >> half & 1) quorvel::Add(sum[half], view), ++count[half];
  }
  void FinishMean() {
    for (int half = 0; half < 6; ++half) Divide(sum[half], count[half]);
  }
};

struct DirectionPath {
  tRayPath path;
  int halves;
};

// The ways from the cells of one level in all directions, by rings.
std::vector<std::vector<DirectionPath>> PathsFrom(int level) {
  static const tViewRings rings = MakeViewRings(DirectionStep, DirectionStep);
  std::vector<std::vector<DirectionPath>> paths(rings.size());
  ParallelForUneven(0, static_cast<int>(rings.size()) - 1, [&](int ring) {
    for (const tTraceAngle& direction : rings[ring])
      paths[ring].push_back({tRayPath(level, direction), HalvesOfView(direction)});
  });
  return paths;
}

struct CellView {
  HalfViews halves;
  double diffuse = 0;  // share of the sky's diffuse light that leaves let pass
};

// Looks around from a cell. Every ring of directions weighs the same in the view of a half.
CellView LookAround(int i, int j, const std::vector<std::vector<DirectionPath>>& paths, int wantedHalves) {
  CellView view;
  int upwards = 0;
  for (const auto& ring : paths) {
    HalfViews ofRing;
    for (const auto& [path, halves] : ring) {
      const tSight sight = TraceRayViewshed(path, i, j);
      ofRing.Add(halves & wantedHalves, sight);
      if (halves >> ViewUp & 1) view.diffuse += sight.Diffuse, ++upwards;
    }
    ofRing.FinishMean();
    for (int half = 0; half < 6; ++half)
      if (ofRing.count[half] > 0) view.halves.Add(1 << half, ofRing.sum[half]);
  }
  view.halves.FinishMean();
  view.diffuse /= upwards;
  return view;
}

// The face of a solid cell that carries a single wall has no view of its own: the air cell before it keeps that.
bool StaysEmpty(const tWallSide& side) {
  const auto [i, j, k] = side.cell;
  return AirCell(i, j, k) != 1 && FaceFields[FaceOfViewDir(side.viewDir)].SingleWall(i, j, k);
}

void MakeRecordsOfFaces() {
  FaceViewShedGrid.Clear();
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k)
        if (AirCell(i, j, k) == 1)
          ForEachWallSide(
              i, j, k, [](const tWallSide& side) { FaceViewShedGrid.AddCell(side.cell.i, side.cell.j, side.cell.k); });
}

void CalcViewFactorsCell(int i, int j, int k, const std::vector<std::vector<DirectionPath>>& paths) {
  if (AirCell(i, j, k) != 1) {
    ViewShedGrid(i, j, k) = {}, ViewShedGridDown(i, j, k) = {};
    DiffuseSWFactor(i, j, k) = 0;
    return;
  }
  bool hasWalls = false;
  ForEachWallSide(i, j, k, [&](const tWallSide&) { hasWalls = true; });
  const CellView view = LookAround(i, j, paths, hasWalls ? AllHalves : UpAndDown);

  const auto& halves = view.halves.sum;
  ViewShedGrid(i, j, k) = halves[ViewUp], ViewShedGridDown(i, j, k) = halves[ViewDown];
  const double openSky = halves[ViewUp].Sky_onlyBldg;
  DiffuseSWFactor(i, j, k) = (AdvCanopyRadTransfer ? view.diffuse : openSky) * openSky;
  ForEachWallSide(i, j, k, [&](const tWallSide& side) {
    if (!StaysEmpty(side))
      FaceViewShedGrid.Record(side.cell.i, side.cell.j, side.cell.k, side.face) = halves[side.viewDir];
  });
}

// The surface of the terrain sees what the air above it sees.
void CopyToTerrainSurface() {
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j) {
      const int k = TerrainLevel(i, j);
      ViewShedGrid(i, j, k) = ViewShedGrid(i, j, k + 1);
      ViewShedGridDown(i, j, k) = ViewShedGridDown(i, j, k + 1);
    }
  });
}

}  // namespace

void AllocViewFactorFields() {
  const int ni = NXAlloc + 1, nj = NYAlloc + 1, nk = NZAlloc + 1;
  ViewShedGrid.Resize(ni, nj, nk);
  ViewShedGridDown.Resize(ni, nj, nk);
  FaceViewShedGrid.Resize(ni, nj, nk);
}

void ResetViewFactorFields() {
  ViewShedGrid.Fill({});
  ViewShedGridDown.Fill({});
  FaceViewShedGrid.Clear();
}

void CalcViewFactors() {
  ShowHeader3("");
  ShowHeader2(CPUSettings.UseMultiCore ? "Calculating 3D View factors (Parallel)..."
                                       : "Calculating 3D View factors...");
  RayGrid.Update();
  MakeRecordsOfFaces();
  for (int k = 1; k <= NZ; ++k) {
    const auto paths = PathsFrom(k);
    ParallelForUneven(1, NX, [&](int i) {
      for (int j = 1; j <= NY; ++j) CalcViewFactorsCell(i, j, k, paths);
    });
  }
  CopyToTerrainSurface();
}

}  // namespace quorvel
