#pragma once

#include "viewer/scene3d/layers/FacadeLayer3D.h"
#include "viewer/scene3d/layers/IsoSurfaceLayer3D.h"
#include "viewer/scene3d/layers/Scenery.h"
#include "viewer/scene3d/layers/TubeLayer3D.h"

namespace quorvel {

// Set by whoever changes 3D data or settings: the next render builds the geometry of all layers anew, and clears it.
inline bool Recompile3D = true;

// The three-dimensional half of a map document: its layout and layers, wired to each other.
// The one made last is the one that Scene() returns, and that the 3D view shows.
class TScene3D {
 public:
  TScene3D(TMapLayout& layout2D, TSpeciallayer& speciallayer2D);
  TScene3D(const TScene3D&) = delete;
  ~TScene3D() { current_ = outer_; }
  friend TScene3D& Scene();

  bool is3DMode = false;  // the map is shown as this scene
  TMapLayout3D Maplayout3D;
  TSpeciallayer3D Special3D;
  TColorpalette datalayer3DPalette, Facade3DPalette;
  TDatalayer3D Datalayer3D{Maplayout3D, Special3D};
  TFacadelayer3D FacadeLayer3D{Maplayout3D, Special3D};
  TParticlelayer3D Particle3D{Maplayout3D, Special3D, Datalayer3D};
  Ttubelayer3D TubeLayer3D{Maplayout3D, Special3D, Datalayer3D, Particle3D};
  TIsosurfaceLayer3D IsoSurfaceLayer3D{Maplayout3D, Special3D};
  TFloor3D Floor3D{Maplayout3D};
  TTexture3D Texture3D{Maplayout3D};
  TSkybox3D Skybox3D{Maplayout3D};
  Field3<float> Templayer3D;  // memory of the layer calculator: lasts from map to map, in its own size

  // Sizes all arrays to one more than these counts. Values stay; new cells are empty.
  void setLength3D(int xx, int yy, int zz);
  void Release3DArrays();  // for a 2D map; also stops the particles
  // Layout and layers of a new 3D map with the present MapGridsX, MapGridsY and MapGridsZ.
  void Reset3DScene(int zz, float dz);
  void Clear3DData();  // all layers; also stops the particles
  void FindMinMax3DAllLayers();

  // False when the data layer has these settings already. Others may bring another range of values, and with it other
  // colours: of the data, and of the tubes that share its legend.
  bool ShowDataWith(const TDatalayer3DSettings& settings);

  // By layer code: 10 data, 11 to 13 the wind's components, 14 special, 15 iso-surfaces; 20 the facades' three values.
  // Other codes, and cells outside the arrays, are ignored.
  void SetData(int code, int i, int j, int k, float value);
  void SetDataTriple(int code, int i, int j, int k, const std::array<float, 3>& values);
  void ClearData3D(int code);  // to 0; not the facades

 private:
  void ForEachLayer(const auto& visit);

  static inline TScene3D* current_ = nullptr;
  TScene3D* outer_;
};

inline TScene3D& Scene() { return *TScene3D::current_; }
inline TCamera& SceneCamera() { return Scene().Maplayout3D.Camera; }

}  // namespace quorvel
