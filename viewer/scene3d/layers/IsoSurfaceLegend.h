#pragma once

#include <array>
#include <string>
#include <vector>

#include "viewer/map2d/layers/BaseLayer.h"

namespace quorvel {

struct TIsosurface {
  float levelValue = 0;
  std::string levelName = {};  // at most MaxIsoLevelName characters
  bool showMesh = false;       // the edges of its triangles instead of their faces
  bool visible = false;
  int color = 0;
  float transparency = 0;  // 0 to 1
};
inline constexpr int MaxIsoLevelName = 40;
inline constexpr int MaxIsoSurfaces = 10;

// The levels of the iso-surface layer, and their box on the page.
class TIsoSurfaceLayerLegend : public TBaseLayerLegend {
 public:
  explicit TIsoSurfaceLayerLegend(TMapLayout& layout2D) : TBaseLayerLegend(layout2D) { ResetSettings(); }

  int nrSurfaces;  // of IsoSurface in use
  std::array<TIsosurface, MaxIsoSurfaces> IsoSurface;
  bool UseLevelValueAsCaption;

  void ResetSettings();
  bool AddSurface();  // appends a new level; false when there is no room
  std::vector<TIsosurface> VisibleSurfaces() const;

  int GetHeight() const override;
  void Plot(bool mode3D) override;
};

}  // namespace quorvel
