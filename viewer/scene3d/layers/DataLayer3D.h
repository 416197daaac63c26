#pragma once

#include "viewer/map2d/layers/DataLegend.h"
#include "viewer/scene3d/layers/SpecialLayer3D.h"

namespace quorvel {

// Which cells the data layer shows, and how. A camera path changes these along its way.
struct TDatalayer3DSettings {
  struct Bounds {
    float high = 0, low = 0;
    bool operator==(const Bounds&) const = default;
  };

  TViewport3D Viewport = {};
  float ShrinkDataVolume3D = 0;   // per cent of a cell's size
  bool SelectByLocation = false;  // only the cells of Viewport
  bool SelectbyValue = false;     // only the values of selectionValue
  Bounds selectionValue = {};
  float Transparency = 0;  // 0 to 1

  bool operator==(const TDatalayer3DSettings&) const = default;
};

// The settings at the part t of the way from a to b. Switches change half-way.
TDatalayer3DSettings InterpolateDatalayer3DSettings(const TDatalayer3DSettings& a, const TDatalayer3DSettings& b,
                                                    float t);

// A variable in the volume, drawn as boxes in the colours of its legend; cells without a value are left out. Selected
// cells that hang together form a body, of which only the outer walls are drawn.
class TDatalayer3D : public TBaselayer3D {
 public:
  TDatalayer3D(TMapLayout3D& layout3D, const TSpeciallayer3D& speciallayer3D);

  Field3<int> markedcells;  // of the last drawing: the number of each cell's body, 0 where it was not selected
  TDatalayerLegend Legend;
  const TSpeciallayer3D* assignedSpeciallayer3D;
  bool ShowBorders = false;
  TDatalayer3DSettings Settings;
  bool OptimizeToVisualData = true;  // the range of values is that of Settings.Viewport
  bool NoZDataVolume3D = false;      // only the bottom of each cell is drawn

  void ResetLayerSettings() override;
  void SetFullViewport() { Settings.Viewport = Layout3D->WholeGrid(); }
  void FindMinMax() override;  // also for the legend, which is fitted to it

 private:
  Mesh BuildGeometry() override;
  void LabelSelectedCells(const TViewport3D& box);
  unsigned FindVisibleWalls(int i, int j, int k) const;  // a bit for each Side
};

}  // namespace quorvel
