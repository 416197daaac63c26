#pragma once

#include "viewer/scene3d/MapLayout3D.h"

namespace quorvel {

// The light of a scene as the user sets it. Shading and brightness are per cent, angles degrees.
class SceneLight {
 public:
  explicit SceneLight(TSceneSettings3D& scene) : scene_(scene) {}

  // The diffuse light is the colour times the shading. Both are kept here, for a light that is off has no colour.
  void ReadDiffuse();
  int Color() const { return color_; }
  int Shading() const { return shading_; }
  void SetColor(int color) { SetDiffuse(color, shading_); }
  void SetShading(int shading) { SetDiffuse(color_, shading); }

  int Brightness() const;
  void SetBrightness(int brightness);
  int Zenith() const { return 90 - scene_.Sunheight3D; }  // from straight above to the sun
  void SetZenith(int angle);
  int Direction() const { return scene_.SunPosition3D; }
  void SetDirection(int angle);

 private:
  void SetDiffuse(int color, int shading);

  TSceneSettings3D& scene_;
  int color_ = clWhite, shading_ = 100;
};

}  // namespace quorvel
