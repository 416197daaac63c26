#pragma once

namespace quorvel {

struct TCameraPosition {
  float vertical = -45;  // degrees by which the scene is tilted about the x axis
  float horizontal = 0;  // degrees by which it is turned about the z axis
  // How far the scene is shifted, in metres. In the global view after the turns, so that tz runs along the line of
  // sight; in the first-person view before them, so that the viewer stands at (-tx, -ty, -tz).
  float tx = 0, ty = 0, tz = -150;
  float ViewerPosx = 0, ViewerPosy = 0;  // where the viewer is over the ground; UpdateCameralocation finds it
};

// The camera of the 3D scene. In the global view the scene turns about its centre in front of the viewer; in the
// first-person view the viewer stands in the scene and turns about himself. Steps are metres or degrees.
class TCamera {
 public:
  TCameraPosition Position;
  bool globalview = true;

  void ResetSettings();
  void Switchviewmode();                   // the picture stays the same
  TCameraPosition GlobalPosition() const;  // the same picture in terms of the global view
  void UpdateCameralocation();             // also brings both angles into [0, 360)

  void moveforward(float step);
  void moveright(float step);
  void moveup(float step);
  void zoomin(float step);
  void LookUp(float step);
  void Lookright(float step);
  void movebackward(float step) { moveforward(-step); }
  void moveleft(float step) { moveright(-step); }
  void movedown(float step) { moveup(-step); }
  void zoomout(float step) { zoomin(-step); }
  void LookDown(float step) { LookUp(-step); }
  void LookLeft(float step) { Lookright(-step); }

  void changeHeight(float change);  // lifts the scene, which lowers the viewer

 private:
  void Shift(double x, double y, double z);
};

// The position at the part t of the way from a to b. Angles take the shorter arc and may leave [0, 360).
TCameraPosition InterpolateCameraPosition(const TCameraPosition& a, const TCameraPosition& b, float t);

}  // namespace quorvel
