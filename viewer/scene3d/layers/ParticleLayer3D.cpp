#include "viewer/scene3d/layers/ParticleLayer3D.h"

#include "viewer/scene3d/geometry/Shapes.h"

namespace quorvel {
namespace {

constexpr int MostParticles = 1'000'000;
constexpr int MostMarkerCells = 10'000;
constexpr p3D Nowhere{-1, -1, -1};

// A few spheres are round. Thousands are coarser, or a frame would take seconds without a graphics card.
int SphereSlices(std::size_t particles) {
  constexpr double QuadsInAll = 150'000;
  return std::clamp(static_cast<int>(std::sqrt(2 * QuadsInAll / (particles + 1))), 8, 30);
}

}  // namespace

TParticlelayer3D::TParticlelayer3D(TMapLayout3D& layout3D, const TSpeciallayer3D& speciallayer3D,
                                   const TDatalayer3D& datalayer3D)
    : TBaselayer3DTriple(layout3D), assignedSpeciallayer3D(&speciallayer3D), assignedDatalayer3D(&datalayer3D) {
  ResetLayerSettings();
}

void TParticlelayer3D::ResetLayerSettings() {
  ClearLayer(0);
  Visible = AnimationRunning = false;
  refreshfrequency = 50;
  NrParticles2Use = 5000;
  InsertLocation = StartEverywhere;
  InsertSpecialID = 888;
  ParticleArealimit = {1, 999, 1, 999, 1, 999};
  Particle = {};
}

void TParticlelayer3D::CreateInletList(int code) {
  SpecialLocations = MarkerCells(*assignedSpeciallayer3D, code);
  if (SpecialLocations.size() > MostMarkerCells)
    SpecialLocations.erase(SpecialLocations.begin() + MostMarkerCells - 1, SpecialLocations.end() - 1);
  for (p3D& p : SpecialLocations) p = {p.x + 0.5f, p.y + 0.5f, p.z + 0.5f};
}

void TParticlelayer3D::StartFrom(int location) {
  const int lastX = x_grids() - 1, lastY = y_grids() - 1;
  TViewport3D& area = ParticleArealimit;
  area = {1, lastX, 1, lastY, 1, location == StartEverywhere ? area.z2 : z_grids()};
  if (location == StartWest) area.x2 = 1;
  if (location == StartEast) area.x1 = lastX;
  if (location == StartNorth) area.y1 = lastY;
  if (location == StartSouth) area.y2 = 1;
  InsertLocation = location;
  if (AnimationRunning) InitAnimation();
}

p3D TParticlelayer3D::StartPoint() const {
  if (InsertLocation < StartAtMarkers)
    return RandomFreePoint(*assignedSpeciallayer3D, ParticleArealimit).value_or(Nowhere);
  return SpecialLocations.empty() ? Nowhere : SpecialLocations[RandomBelow(SpecialLocations.size())];
}

void TParticlelayer3D::InitAnimation() {
  MakeParticleDisplaylist();
  Particles3D.clear();
  if (InsertLocation >= StartAtMarkers) {
    CreateInletList(InsertSpecialID);
    if (SpecialLocations.empty()) {
      NrParticles2Use = 0;
      return;
    }
  }
  Particles3D.resize(std::clamp(NrParticles2Use, 0, MostParticles));
  for (p3D& p : Particles3D) p = StartPoint();
  AnimationRunning = true;
}

p3D TParticlelayer3D::MoveParticle(const p3D& position, float speed) const {
  const auto [u, v, w] = At(position);
  const auto step = [&](float divisor) {
    return InCells(*Layout3D, position, {u / divisor, v / divisor, w / divisor});
  };
  const p3D next = Drifted(position, step(speed), Particle.turbulence);
  if (!IsObstacleCode(assignedSpeciallayer3D->At(next))) return next;
  return SlideAlongWalls(*assignedSpeciallayer3D, position, next, step(10 * speed));
}

bool TParticlelayer3D::IsDead(const p3D& p) const {
  return !Layout3D->isIn3DDomain(p) || p.x > x_grids() - 1 || p.y > y_grids() - 1 || p.z > z_grids() - 1;
}

Rgba TParticlelayer3D::ColourAt(const p3D& p) const {
  const float value = assignedDatalayer3D->At(p);
  float opacity = 1;
  if (Particle.Fade && value < Particle.FadeMinValue)
    opacity = 0;
  else if (Particle.Fade && value < Particle.FadeMaxValue)
    opacity = (value - Particle.FadeMinValue) / (Particle.FadeMaxValue - Particle.FadeMinValue);
  return ToRgba(
      Particle.UseDataColor ? assignedDatalayer3D->Legend.GetBrushColorNRGB(value) : Color2NRGB(Particle.color),
      1 - opacity);
}

std::vector<Copy> TParticlelayer3D::Particleanimation(bool move) {
  std::vector<Copy> shown;
  const int count = std::min<int>(NrParticles2Use, Particles3D.size());
  for (int n = 0; n < count; ++n) {
    p3D& p = Particles3D[n];
    if (IsDead(p)) {
      if (!Particle.ReplaceDead) continue;
      p = StartPoint();
    }
    if (move) p = MoveParticle(p, Particle.speed);
    if (Layout3D->isIn3DDomain(p)) shown.push_back({ToVector(Layout3D->toMetersModelWorld(p)), ColourAt(p)});
  }
  return shown;
}

Mesh TParticlelayer3D::BuildGeometry() {
  Batch shape{.finish = Particle.UseDataColor ? Finish::Keyed : Finish::Plain, .translucent = Particle.Fade};
  if (Particle.Form == CrossedSquares) {
    for (const Side side : {HighX, HighY, HighZ}) {
      const QVector3D half = (QVector3D(1, 1, 1) - OutwardNormal(side)) / 2;
      shape.AddQuad(Box{-half, half}.Face(side), OutwardNormal(HighZ), White);  // equally bright from all sides
    }
  } else if (Particle.Form == Sphere) {
    shape.primitive = Primitive::Triangles;
    shape.closed = true;
    AddSphere(shape, {}, 0.5f, SphereSlices(Particles3D.size()), White);
  }
  return MeshOf(shape);
}

}  // namespace quorvel
