#pragma once

#include <array>
#include <vector>

#include "viewer/map2d/page/MapLayout.h"
#include "viewer/scene3d/Camera.h"
#include "viewer/scene3d/Viewport3D.h"
#include "viewer/scene3d/geometry/Box.h"

namespace quorvel {

// Floor, light and material of the scene, with their defaults. Colours of four numbers are RGBA.
struct TSceneSettings3D {
  float GroundSurfaceZLevel = 0;  // height of the floor; every render sets it
  float mouse2ShiftFactor = 300;  // pixels of mouse travel for one metre
  bool ShowFloorGrid3D = true;
  bool ShowBaseFloor3D = true;
  int BaseFloorColor3D = 0x808080;
  bool Light3D = true;
  int Sunheight3D = 45, SunPosition3D = 135;  // degrees, as the settings page shows them
  float light_verticalAngle = -45;            // degrees by which a light from the south is turned about the x axis
  float light_horizontalAngle = 0;            // and then about the z axis
  std::array<float, 4> mat_specular{0.1f, 0.1f, 0.1f, 0.1f};
  float mat_shininess = 0;
  std::array<float, 4> light_diffuse{1, 1, 1, 1};
  std::array<float, 4> light_ambient{0.5f, 0.5f, 0.5f, 1};
};

// The third dimension of a map. Cells count i to the east, j to the north and k upwards. The scene is measured in
// metres, with the middle of the model's bottom at the origin.
class TMapLayout3D : public TSceneSettings3D {
 public:
  explicit TMapLayout3D(TMapLayout& layout2D);

  TMapLayout* Layout2DContext;  // has the horizontal grid
  int z_grids = 1;
  float delta_z = 1;
  std::vector<float> zspacing;  // z_grids + 1 entries, the last one unused
  TCamera Camera;

  // Set3DXYZBounds finds these.
  std::vector<float> absheight, absX, absY;  // the grid lines, in metres from the first one
  float maxdx = 0, maxdy = 0, maxdz = 0;     // the model's extent
  float halfx = 0, halfy = 0;                // where its south-west corner lies in the scene

  void ResetMap3DSettings(int zz, float dz);
  void Set3DXYZBounds();  // after every change of the grid

  TViewport3D WholeGrid() const;
  bool isIn3DDomain(int i, int j, int k) const { return WholeGrid().Contains(i, j, k); }
  bool isIn3DDomain(const p3D& p) const;

  // From a grid position (cell index and fraction) to the scene; (-1, -1, -1) outside the grid.
  p3D toMetersLeft(const p3D& p) const;  // the lowest corner of its cell
  p3D toMetersModelWorld(const p3D& p) const;

  Box CellBox(int i, int j, int k) const {
    return {{halfx + absX[i], halfy + absY[j], absheight[k]},
            {halfx + absX[i + 1], halfy + absY[j + 1], absheight[k + 1]}};
  }
  Box ModelArea(float height) const { return {{halfx, halfy, height}, {-halfx, -halfy, height}}; }
};

}  // namespace quorvel
