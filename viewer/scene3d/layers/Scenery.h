#pragma once

#include <array>
#include <string>

#include "viewer/scene3d/layers/Layer3D.h"

namespace quorvel {

// What surrounds the model and what it stands on.

// The base floor and the floor grid; the 3D layout has their settings.
class TFloor3D : public TLayer3D {
 public:
  using TLayer3D::TLayer3D;

 private:
  bool IsShown() const override { return true; }
  Mesh BuildGeometry() override;
};

// A box of sky pictures around the viewer, and a wide plane under the model. The plane is the layer's geometry.
class TSkybox3D : public TLayer3D {
 public:
  using TLayer3D::TLayer3D;

  bool ShowPlane = true;
  bool SkyImagesLoaded = false;
  // West, north, below, above, east and south; in sys.basedata/skyboxtextures. tools/sky.py paints them.
  std::array<std::string, 6> SkyBoxName{"bluesky.jpg", "bluesky.jpg", "down.bmp",
                                        "Up.jpg",      "bluesky.jpg", "bluesky.jpg"};

  void ResetLayerSettings();
  bool SkyBoxAvailable() const;  // all six files exist
  void LoadSkyBox();             // hides the layer when it can't

  // The box, which turns with the view but never moves; null while it is not shown.
  SharedMesh Sky() const { return Visible ? sky_ : nullptr; }

 private:
  bool IsShown() const override { return Visible && SkyImagesLoaded && ShowPlane; }
  Mesh BuildGeometry() override;
  void GenerateSkyBox(float width, float height, float depth);

  std::array<QImage, 6> images_;
  SharedMesh sky_;
};

// A picture, such as an aerial photograph, stretched over the model area with its top to the north.
class TTexture3D : public TLayer3D {
 public:
  using TLayer3D::TLayer3D;

  std::string Texture;      // its file; empty for none
  float textureheight = 0;  // m

  void ResetLayerSettings();  // without a picture
  bool TextureLoaded() const { return !Texture.empty() && Texture == triedFile_ && !image_.isNull(); }
  void GetTexture();       // reads the file, and tells the user when it can't
  void GetTextureIfNew();  // the same, unless that file has been tried already

 private:
  bool IsShown() const override { return Visible && TextureLoaded(); }
  Mesh BuildGeometry() override;

  std::string triedFile_;
  QImage image_;
};

}  // namespace quorvel
