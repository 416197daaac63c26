#pragma once

#include <QImage>
#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "viewer/map2d/layers/ContourLayer.h"
#include "viewer/map2d/layers/Overlays.h"
#include "viewer/map2d/layers/ParticleLayer.h"
#include "viewer/map2d/layers/SymbolLayer.h"
#include "viewer/scene3d/Scene3D.h"

namespace quorvel {

// The page and its 2D layers, wired to each other.
struct TMap2D {
  TMap2D();

  TMapLayout Maplayout;
  TColorpalette DataPalette;
  TDatalayer Datalayer{Maplayout};
  TSpeciallayer Speciallayer{Maplayout};
  TWMFlayer WMFlayer{Maplayout};
  TVectorlayer Vectorlayer{Maplayout};
  TContourLayer Contourlayer{Maplayout};
  TMarkuplayer Markuplayer{Maplayout};
  TParticlelayer Particlelayer{Maplayout};
  TSymbollayer Symbollayer{Maplayout};
  Field2<float> Templayer;  // memory of the layer calculator and of scripts: lasts from map to map, in its own size
};

// The map document. Its arrays follow MapGridsX, MapGridsY and MapGridsZ; row 0 is the top row.
class TVistrelMap : public TMap2D, public TScene3D {
 public:
  static constexpr int MaxDescriptionLines = 101;

  TVistrelMap();

  std::array<std::string, MaxDescriptionLines> MapDescription;
  int MapDescriptionLines = 0;

  // As at the program's start: a 2D map of one cell, without link and scenes. What a new map, a map file and an import
  // into a new map begin with, so that nothing of the map before is left in them but the calculator's memory.
  void InitMap();
  void ReadDefaultPalettes();

  // --- Sizing: each to the counts + 1. Cells that both sizes have keep their values. ---
  void setLength1D(int xx, int yy) { Maplayout.SizeArrays(xx, yy); }
  void setLength2D(int xx, int yy);
  void SizeArrays();  // all of them to the map's grid counts; those of the 3D layers only in a 3D map

  // An empty map with the page, or page and scene, at their defaults. The caller has set the map's grid counts.
  void SetDefault2DMap(int xx, int yy, float dx, float dy);
  void SetDefault3Dmap(int xx, int yy, int zz, float dx, float dy, float dz);

  // --- Cells by LayerCode. Codes that name no such array and cells outside it are passed over. ---
  Field2<float>* Grid2D(int code);       // null for a code that names no 2D array
  TBaseLayerLegend* LegendOf(int code);  // null for a code that has no legend of its own
  void ForEachValue(int code, const std::function<void(float)>& visit);
  bool IsFilled(int code);  // a cell of it holds a value: neither 0 nor missing
  void SetData(int code, int i, int j, float value);
  using TScene3D::SetData;
  void ClearData(int code);
  void Clear2DData();  // of all layers, and the mask

  // --- Drawing ---
  enum class SceneDetail { AsOnScreen, ForPaper };
  void PlotMap(SceneDetail detail = SceneDetail::AsOnScreen);  // on the layout's mycanvas, see PageCanvas
  void PlotOn(QImage& picture);                                // a white page that fills the picture, and the map on it

  // --- Output. Failures raise std::runtime_error. ---
  void printmap(QPaintDevice& printer, int sc);  // at sc percent of the largest size that fits; below 1 is 100
  void maptoWMF(const std::string& name);        // a plain metafile for ".WMF", else an enhanced one
  void maptoCLP();

 private:
  void PlotLayers2D();
  void PlotView3D(SceneDetail detail);
  std::vector<TBaseLayerLegend*> ArrangeLegends();  // around the middle of the core; returns the visible ones
  void PlotLegends(int top);
};

// The one map of the viewer; the main window makes it at its start and frees it at its end.
inline std::unique_ptr<TVistrelMap> GlobalMap;

}  // namespace quorvel
