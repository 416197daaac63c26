#pragma once

#include <QMatrix4x4>
#include <optional>

#include "viewer/scene3d/geometry/Mesh.h"

namespace quorvel {

// All that the renderer needs for one picture of the scene.

// The window through which the camera looks, on the near plane.
struct Frustum {
  static constexpr float Near = 1, Far = 10000;
  float left, right, bottom, top;

  static Frustum OfPicture(QSize size);
  Frustum Part(QSize size, QRect pixels) const;  // of a picture of that size; its rows count from the top
};

struct Lighting {
  bool on = true;
  QVector3D towardsLight{0, 0, 1};  // in the scene
  QVector3D ambient = {}, diffuse = {};
  QVector3D specular = {};  // of surfaces with the plain finish
  float shininess = 0;
};

struct DrawItem {
  SharedMesh mesh;  // may be null
  // Of two faces in one plane, that with the lower rank is seen. Lines always win.
  int rank = 0;
  // The mesh is drawn once for each copy, in its colour and scaled by the size.
  std::optional<std::vector<Copy>> copies = {};
  float size = 1;
};

struct Eye {
  QMatrix4x4 modelView;
  std::array<bool, 3> colours{true, true, true};  // which of red, green and blue it sees
  SharedMesh sky = {};                            // behind everything; turns with the view, but doesn't move
  std::vector<DrawItem> items = {};
};

struct Frame {
  Lighting lighting;
  std::vector<Eye> eyes;  // two for a stereo picture
};

// How far away the opaque surfaces of a picture are.
struct DepthPicture {
  QSize size;
  Frustum frustum = {};
  QMatrix4x4 modelView;
  std::vector<float> depths;  // from 0 on the near plane to 1 on the far one, row by row from the top

  // The point of the scene that is seen at a pixel; nothing where there is only the background.
  std::optional<QVector3D> UnprojectScreenPoint(int x, int y) const;
};

}  // namespace quorvel
