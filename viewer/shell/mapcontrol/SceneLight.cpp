#include "viewer/shell/mapcontrol/SceneLight.h"

#include <algorithm>

namespace quorvel {

void SceneLight::ReadDiffuse() {
  const auto& diffuse = scene_.light_diffuse;
  const float largest = std::max({diffuse[0], diffuse[1], diffuse[2]});
  shading_ = RoundToPage(largest * 100);
  const auto component = [&](int n) { return std::max(0, RoundToPage(255 * diffuse[n] / largest)); };
  if (largest > 0) color_ = MakeColor(component(0), component(1), component(2));
}

void SceneLight::SetDiffuse(int color, int shading) {
  color_ = color;
  shading_ = shading;
  const auto share = [=](int component) { return component / 255.f * (shading / 100.f); };
  scene_.light_diffuse = {share(RedOf(color)), share(GreenOf(color)), share(BlueOf(color)), 1};
}

int SceneLight::Brightness() const { return RoundToPage(scene_.light_ambient[1] * 100); }

void SceneLight::SetBrightness(int brightness) { std::fill_n(scene_.light_ambient.begin(), 3, brightness / 100.f); }

void SceneLight::SetZenith(int angle) {
  scene_.Sunheight3D = 90 - angle;
  scene_.light_verticalAngle = angle - 90;
}

void SceneLight::SetDirection(int angle) {
  scene_.SunPosition3D = angle;
  scene_.light_horizontalAngle = 180 - angle;
}

}  // namespace quorvel
