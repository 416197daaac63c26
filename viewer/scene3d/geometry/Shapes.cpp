#include "viewer/scene3d/geometry/Shapes.h"

#include <cmath>
#include <numbers>

namespace quorvel {
namespace {

constexpr float Pi = std::numbers::pi_v<float>;

// Closes the gap between the last two rings of vertices. They run counter-clockwise as seen from the later one.
void JoinLastRings(Batch& batch, int slices) {
  const std::uint32_t upper = batch.vertices.size() - slices, lower = upper - slices;
  for (int n = 0; n < slices; ++n) {
    const int next = (n + 1) % slices;
    batch.indices.insert(batch.indices.end(),
                         {lower + n, lower + next, upper + next, lower + n, upper + next, upper + n});
  }
}

}  // namespace

void AddSphere(Batch& batch, const QVector3D& centre, float radius, int slices, Rgba colour) {
  const int stacks = slices / 2;
  for (int ring = 0; ring <= stacks; ++ring) {
    const float latitude = Pi * ring / stacks - Pi / 2;
    const float across = std::cos(latitude), up = std::sin(latitude);
    for (int n = 0; n < slices; ++n) {
      const float longitude = 2 * Pi * n / slices;
      const QVector3D outwards(across * std::cos(longitude), across * std::sin(longitude), up);
      batch.vertices.push_back({centre + radius * outwards, colour, outwards});
    }
    if (ring > 0) JoinLastRings(batch, slices);
  }
}

void AddCylinder(Batch& batch, const QVector3D& from, const QVector3D& to, float radius, int slices, Rgba colour) {
  const QVector3D axis = (to - from).normalized();
  const QVector3D aside = std::abs(axis.z()) < 0.9f ? QVector3D(0, 0, 1) : QVector3D(1, 0, 0);
  const QVector3D u = QVector3D::normal(aside, axis), v = QVector3D::crossProduct(axis, u);
  for (const QVector3D& end : {from, to})
    for (int n = 0; n < slices; ++n) {
      const float angle = 2 * Pi * n / slices;
      const QVector3D outwards = std::cos(angle) * u + std::sin(angle) * v;
      batch.vertices.push_back({end + radius * outwards, colour, outwards});
    }
  JoinLastRings(batch, slices);
}

}  // namespace quorvel
