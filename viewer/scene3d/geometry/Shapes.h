#pragma once

#include "viewer/scene3d/geometry/Mesh.h"

namespace quorvel {

// Round bodies with smooth normals, for a batch of indexed triangles. Slices are the pieces around them.
void AddSphere(Batch& batch, const QVector3D& centre, float radius, int slices, Rgba colour);
void AddCylinder(Batch& batch, const QVector3D& from, const QVector3D& to, float radius, int slices, Rgba colour);

}  // namespace quorvel
