#pragma once

#include <memory>
#include <string>

#include "viewer/map2d/layers/BaseLayer.h"

namespace quorvel {

class MetafilePicture;

// A cross on each cell's centre while the layout's Showgrids is on.
class TMarkuplayer : public TGraphiclayer {
 public:
  explicit TMarkuplayer(TMapLayout& layout) : TGraphiclayer(layout) { Layout.Showgrids = false; }

  void Drawlayer();
};

// A drawing, such as a site plan, stretched over the map core.
class TWMFlayer : public TGraphiclayer {
 public:
  using TGraphiclayer::TGraphiclayer;

  std::shared_ptr<const MetafilePicture> overlayWMF;
  bool WMFpresent = false;
  std::string WMFName;
  int wmf_top = 0, wmf_bottom = 0, wmf_left = 0, wmf_right = 0;  // how far it reaches beyond the core, page units
  int wmf_orgx = 0, wmf_orgy = 0;                                // its shift
  bool DrawWMFFirst = false;                                     // below the layers instead of above them

  void ResetLayerSettings();
  void DrawLayer();

  // A file that doesn't exist only leaves its name. A damaged one raises std::runtime_error and changes nothing.
  void AssignWMFFile(const std::string& filename);
  void DeleteWMFFile();
};

}  // namespace quorvel
