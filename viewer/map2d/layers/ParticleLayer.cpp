#include "viewer/map2d/layers/ParticleLayer.h"

#include <algorithm>
#include <cmath>

#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

constexpr int MostHalfSide = 100;  // of a particle; larger ones only hide the map

}  // namespace

// What all steps of one drawing need to know of the map.
struct TParticlelayer::Area {
  GridLines columns, rows;
  std::vector<TMapPoint> inletCells;

  TMapPoint CellOf(const TParticle2D& particle) const {
    const TMapPoint cell{columns.CellAt(particle.x), rows.CellAt(particle.y)};
    return cell.x < 0 || cell.y < 0 ? NoCell : cell;
  }
};

TParticlelayer::Area TParticlelayer::SurveyArea() const {
  constexpr std::size_t MaxInletCells = 1000;
  Area area{Layout.ColumnLines(), Layout.RowLines(), {}};
  if (ParticleInlet != FromSpecialCells) return area;
  for (int j = 0; j < Layout.y_grids; ++j) {
    for (int i = Layout.x_grids - 1; i >= 0; --i) {
      if (assignedSpeciallayer->Data(i, j) != double(ParticleInletspecialID)) continue;
      if (area.inletCells.size() == MaxInletCells) area.inletCells.pop_back();
      area.inletCells.push_back({i, j});
    }
  }
  return area;
}

void TParticlelayer::ResetLayerSettings() {
  static_cast<ParticleSettings2D&>(*this) = {};
  Visible = false;
}

int TParticlelayer::RandomBelow(double limit) {
  if (!(limit >= 1)) return 0;
  return std::uniform_int_distribution(0, static_cast<int>(std::min(limit, 1e9)) - 1)(random_);
}

void TParticlelayer::initParticle(TParticle2D& particle, const Area& area) {
  const float width = area.columns.Extent(), height = area.rows.Extent();
  if (ParticleInlet == FromSpecialCells) {
    if (area.inletCells.empty()) return;
    const TMapPoint cell = area.inletCells[RandomBelow(area.inletCells.size())];
    particle.x = area.columns[cell.x + 1];
    particle.y = area.rows[cell.y + 1];
  } else if (ParticleInlet >= Anywhere && ParticleInlet <= FromBottom) {
    particle.x = ParticleInlet == FromLeft ? 0 : ParticleInlet == FromRight ? width : RandomBelow(width);
    particle.y = ParticleInlet == FromTop ? 0 : ParticleInlet == FromBottom ? height : RandomBelow(height);
  }
  particle.alive = true;
}

void TParticlelayer::moveParticle(TParticle2D& particle, const Area& area, float dt) {
  TMapPoint cell = area.CellOf(particle);
  if (cell == NoCell) {
    particle.alive = false;
    if (ParticleReplaceFinished) initParticle(particle, area);
    cell = area.CellOf(particle);
  }
  particle.alive = particle.alive && cell != NoCell;
  if (!particle.alive) return;
  particle.gridX = cell.x;
  particle.gridY = cell.y;

  const auto flowAt = [&](TMapPoint at) {
    return std::pair(assignedVectorlayer->Data(at.x, at.y), assignedVectorlayer->Data2(at.x, at.y));
  };
  auto [u, v] = flowAt(cell);
  if (ParticleNoZeroField && std::abs(u) < 0.0001 && std::abs(v) < 0.0001) {
    initParticle(particle, area);
    cell = area.CellOf(particle);
    if (cell != NoCell) std::tie(u, v) = flowAt(cell);
  }
  const double range = particleRandomRange;
  const auto gust = [&] { return static_cast<float>(1 + (RandomBelow(2 * range) - range) / 100); };
  particle.x += u * dt * gust();
  particle.y -= v * dt * gust();
}

void TParticlelayer::drawParticle(const TParticle2D& particle) {
  if (!particle.alive) return;
  const int i = particle.gridX, j = particle.gridY;
  if (ParticleNoZeroField && assignedVectorlayer->Data(i, j) == 0 && assignedVectorlayer->Data2(i, j) == 0) return;
  const double x = Layout.MapCore.x1 + RoundToPage(particle.x * Layout.pixel_XUnit);
  const double y = Layout.MapCore.y1 + RoundToPage(particle.y * Layout.Pixel_Yunit);
  if (!Layout.MapCore.Contains(x, y)) return;  // its last step took it off the map
  const double half = std::clamp(particlesize, 0, MostHalfSide);
  Layout.mycanvas->Mark(QRectF(x - half, y - half, 2 * half, 2 * half),
                        useDatalayercolor ? assignedDatalayer->GetDataColor(i, j) : particlecolor);
}

void TParticlelayer::InitParticles() {
  const Area area = SurveyArea();
  for (int p = 1; p <= ParticlesInUse(); ++p) initParticle(Particle[p], area);
}

void TParticlelayer::AnimateParticles() {
  const Area area = SurveyArea();
  for (int p = 1; p <= ParticlesInUse(); ++p) {
    moveParticle(Particle[p], area, Particle_Dt);
    drawParticle(Particle[p]);
  }
}

void TParticlelayer::DrawTrajectoryLayer() {
  // Of all particles, or a mistyped length or size would freeze the viewer.
  constexpr int MostMarks = 10'000'000;
  constexpr double MostInk = 1e9;
  if (!ShowTrajectory) return;
  if (useDatalayercolor && assignedDatalayer->Legend.autoscale) assignedDatalayer->FindMinMax();
  const Area area = SurveyArea();
  const double side = std::max(2 * std::clamp(particlesize, 0, MostHalfSide), 1);
  const double marks = std::min<double>(MostMarks, MostInk / (side * side));
  const int steps = std::min(ParticleAnimationLoops, static_cast<int>(marks / ParticlesInUse()));
  for (int p = 1; p <= ParticlesInUse(); ++p) {
    initParticle(Particle[p], area);
    for (int step = 0; step < steps; ++step) {
      moveParticle(Particle[p], area, Particle_Dt);
      drawParticle(Particle[p]);
    }
  }
}

}  // namespace quorvel
