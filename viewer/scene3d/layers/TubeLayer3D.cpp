#include "viewer/scene3d/layers/TubeLayer3D.h"

#include "common/text/Numbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/scene3d/geometry/Shapes.h"

namespace quorvel {
namespace {

constexpr int MostTubes = 20'000;
constexpr std::size_t MostVertices = 1001;  // of a tube
// More take gigabytes, and minutes to draw.
constexpr std::size_t MostVerticesInAll = 500'000, MostCorners = 10'000'000;
constexpr int Slices = 10;

// Cylinders, with a sphere at both ends of the tube and at each joint that bends enough to gape.
void AddTube(Batch& batch, const tTube3D& tube, const TMapLayout3D& layout) {
  constexpr float CosineOfABend = 0.97f;
  QVector3D direction;
  for (std::size_t n = 0; n + 1 < tube.vertices.size(); ++n) {
    const tTubeVerticeData &vertex = tube.vertices[n], &next = tube.vertices[n + 1];
    if (!layout.isIn3DDomain(vertex.point) || !layout.isIn3DDomain(next.point)) continue;
    const QVector3D from = ToVector(layout.toMetersModelWorld(vertex.point));
    const QVector3D to = ToVector(layout.toMetersModelWorld(next.point));
    const Rgba colour = ToRgba(vertex.color, vertex.Transparency);
    if (from != to) {
      const QVector3D before = std::exchange(direction, (to - from).normalized());
      if (QVector3D::dotProduct(before, direction) < CosineOfABend)
        AddSphere(batch, from, 0.99f * vertex.Radius, Slices, colour);
      AddCylinder(batch, from, to, vertex.Radius, Slices, colour);
    }
    if (n + 2 == tube.vertices.size()) AddSphere(batch, to, 0.99f * vertex.Radius, Slices, colour);
  }
}

}  // namespace

float tTube3D::SegmentLength(const TMapLayout3D& layout, int n) const {
  return ToVector(layout.toMetersModelWorld(vertices[n].point))
      .distanceToPoint(ToVector(layout.toMetersModelWorld(vertices[n + 1].point)));
}

float tTube3D::PartialLength(const TMapLayout3D& layout, int n) const {
  float length = 0;
  for (int segment = 0; segment < n && segment + 1 < std::ssize(vertices); ++segment)
    length += SegmentLength(layout, segment);
  return length;
}

Ttubelayer3D::Ttubelayer3D(TMapLayout3D& layout3D, const TSpeciallayer3D& speciallayer3D,
                           const TDatalayer3D& datalayer3D, const TParticlelayer3D& particlelayer3D)
    : TBaselayer3D(layout3D),
      assignedSpeciallayer3D(&speciallayer3D),
      assignedDatalayer3D(&datalayer3D),
      assignedParticleLayer3D(&particlelayer3D) {
  ResetLayerSettings();
}

void Ttubelayer3D::ResetLayerSettings() {
  ClearLayer(0);
  Visible = false;
  SpecialLocations.clear();
  TubeSettings = {};
  NrTubesToShow = 400;
  InsertLocation = StartEverywhere;
  InsertSpecialID = 0;
  TubeArealimit = {0, 0, 0, 0, 0, 0};
}

void Ttubelayer3D::ClearLayer(float value) {
  TBaselayer3D::ClearLayer(value);
  FreeTubes();
}

void Ttubelayer3D::FreeTubes() {
  Tubes3D.clear();
  DiscardGeometry();
}

std::optional<p3D> Ttubelayer3D::StartPoint() const {
  TViewport3D box = Layout3D->WholeGrid();
  switch (InsertLocation) {
    case StartWest:
      box.x2 = 1;
      break;
    case StartEast:
      box.x1 = box.x2 - 1;
      break;
    case StartNorth:
      box.y1 = box.y2 - 1;
      break;
    case StartSouth:
      box.y2 = 1;
      break;
    case StartAtMarkers:
      return SpecialLocations[RandomBelow(SpecialLocations.size())];
  }
  return RandomFreePoint(*assignedSpeciallayer3D, box);
}

std::optional<p3D> Ttubelayer3D::NextTubePoint(const p3D& p) const {
  if (!Layout3D->isIn3DDomain(p)) return std::nullopt;
  auto step = assignedParticleLayer3D->At(p);
  for (float& part : step) part *= TubeSettings.VirtTimeStep;
  step = InCells(*Layout3D, p, step);
  p3D next = Drifted(p, step, TubeSettings.turbulence);
  if (std::abs(next.x - p.x) + std::abs(next.y - p.y) + std::abs(next.z - p.z) < 0.01f) return std::nullopt;
  if (IsObstacleCode(assignedSpeciallayer3D->At(next))) next = SlideAlongWalls(*assignedSpeciallayer3D, p, next, step);
  return Layout3D->isIn3DDomain(next) ? std::optional(next) : std::nullopt;
}

tTube3D Ttubelayer3D::TraceTube(const p3D& start) const {
  tTube3D tube{{{start}}};
  float length = 0;
  while (const auto next = NextTubePoint(tube.vertices.back().point)) {
    tube.vertices.push_back({*next});
    length += tube.SegmentLength(*Layout3D, tube.vertices.size() - 2);
    if (length > TubeSettings.maxTubeLength || tube.vertices.size() == MostVertices) break;
  }
  return tube;
}

void Ttubelayer3D::FinishTube(tTube3D& tube) const {
  if (tube.vertices.size() < 2) return;
  const float length = tube.GetTubeLength(*Layout3D);
  float travelled = 0;
  for (int n = 0; n < std::ssize(tube.vertices); ++n) {
    tTubeVerticeData& vertex = tube.vertices[n];
    if (n > 0) travelled += tube.SegmentLength(*Layout3D, n - 1);
    vertex.Radius = TubeSettings.TubeRadius;
    vertex.Transparency =
        TubeSettings.useMotionEffect && length > 0 ? 1 - travelled / length : TubeSettings.Transparency;
    if (!TubeSettings.UseDataColor)
      vertex.color = Color2NRGB(TubeSettings.color);
    else if (Layout3D->isIn3DDomain(vertex.point))
      vertex.color = assignedDatalayer3D->Legend.GetBrushColorNRGB(assignedDatalayer3D->At(vertex.point));
    else
      vertex.color = {1, 1, 1};
  }
}

void Ttubelayer3D::GenerateTubes() {
  FreeTubes();
  Layout3D->Set3DXYZBounds();  // after an extraction no render may have measured the grid yet
  SpecialLocations.clear();
  if (InsertLocation == StartAtMarkers) {
    SpecialLocations = MarkerCells(*assignedSpeciallayer3D, InsertSpecialID);
    if (SpecialLocations.empty()) return;
  }
  std::size_t vertices = 0;
  for (int n = 0; n < std::min(NrTubesToShow, MostTubes) && vertices < MostVerticesInAll; ++n) {
    MainWindow().SetStatus("Generating Tubular Bell " + IntText(n) + "...", wmBusyGeneral);
    const auto start = StartPoint();
    if (!start) continue;
    FinishTube(Tubes3D.emplace_back(TraceTube(*start)));
    vertices += Tubes3D.back().vertices.size();
  }
  MainWindow().SetStatus("", wmIdle);
}

void Ttubelayer3D::RebuildTubes() {
  if (Tubes3D.empty()) GenerateTubes();
  for (tTube3D& tube : Tubes3D) FinishTube(tube);
  DiscardGeometry();
}

Mesh Ttubelayer3D::BuildGeometry() {
  RebuildTubes();
  Batch batch{.primitive = Primitive::Triangles,
              .finish = TubeSettings.UseDataColor ? Finish::Keyed : Finish::Plain,
              .translucent = TubeSettings.useMotionEffect || TubeSettings.Transparency > 0,
              .closed = true};
  for (const tTube3D& tube : Tubes3D)
    if (batch.vertices.size() < MostCorners) AddTube(batch, tube, *Layout3D);
  return MeshOf(batch);
}

}  // namespace quorvel
