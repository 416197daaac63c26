#pragma once

#include "viewer/map2d/layers/DataLayer.h"

namespace quorvel {

class TVectorlayerLegend : public TBaseLayerLegend {
 public:
  static constexpr float DefaultScaling = 0.2f;

  explicit TVectorlayerLegend(TMapLayout& layout) : TBaseLayerLegend(layout) { ResetSettings(); }

  bool useRandomVectors;  // arrows from random points instead of the cells' centres
  int NrRandomVectors;
  float scaling;  // what one page unit of an arrow stands for; 0 counts as the default
  int NrArrows;   // in the legend
  TColor Color;
  bool PlotZero;
  bool FillVectorHeads;
  bool UseDatacolors;

  void ResetSettings();
  float Scaling() const { return scaling != 0 ? scaling : DefaultScaling; }

  void Plot(bool Mode3d) override;
  int GetHeight() const override { return Visible ? 40 * ArrowsShown() - 36 : 0; }

 private:
  int ArrowsShown() const { return std::clamp(NrArrows, 0, 40); }  // longer ones leave no room for their labels
};

// Arrows. Data holds the x components, Data2 those along the labelled y axis.
class TVectorlayer : public TBaseMaplayer {
 public:
  explicit TVectorlayer(TMapLayout& layout) : TBaseMaplayer(layout), Legend(layout) { ClearGrid(Data2); }

  TVectorlayerLegend Legend;
  Field2<float> Data2;
  TDatalayer* AssignedDatalayer = nullptr;

  void ClearLayer() override;
  void ResetLayerSettings() override;
  void DrawLayer() override;
  bool hasData() const override { return HasValues(Data) || HasValues(Data2); }

 private:
  class Arrows;
  void DrawGridVectors(Arrows& arrows) const;
  void DrawRandomVectors(Arrows& arrows, int count) const;
  void DrawVectorArrow(Arrows& arrows, int px, int py, int i, int j) const;
};

}  // namespace quorvel
