#pragma once

#include <optional>
#include <string>

#include "viewer/scene3d/Scene3D.h"

namespace quorvel {

// The facade element under the mouse, which the view marks.
inline constexpr int NothingPicked = -1;
inline int PickedWallKind = NothingPicked;  // 0 X wall, 1 Y wall, 2 roof
inline std::array<int, 3> PickedCell{-1, -1, -1};

// What the main window shows of a pick.
struct PickReadOut {
  std::string kooGrid = "(no 3D element found)";
  std::string kooReal = {};
  std::string caption = "Facade";     // of the facade's tool bar
  std::string value = {}, unit = {};  // empty without a facade value
};

// Picks what the last render shows at a pixel of its picture. A pick looks through lines and all that is translucent.
PickReadOut Pick3DFacadeElement(int x, int y);
// The same for a point of the scene.
PickReadOut PickAtPoint(const TScene3D& scene, const std::optional<QVector3D>& point);

// A red frame on both sides of the picked face; null without one. A pick that was made in another grid is dropped.
SharedMesh DrawPickedElementMarker(const TMapLayout3D& layout);

}  // namespace quorvel
