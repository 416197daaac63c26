#pragma once

#include "viewer/map2d/layers/BaseLayer.h"

namespace quorvel {

class TSymbollayerLegend : public TBaseLayerLegend {
 public:
  enum { ExceedingFull = 1, ExceedingRed = 2, ExceedingEmpty = 3 };  // drawoptionexceeing
  static constexpr int MaxSymbols = 11;

  explicit TSymbollayerLegend(TMapLayout& layout) : TBaseLayerLegend(layout) { ResetSettings(); }

  float normalizevalue;  // fills a whole symbol
  TColor Symbolcolor;
  int drawoptionexceeing;  // what a larger value does
  float scalesymbol;       // diameter as a share of the cell's smaller side
  int numbersymbols;       // in the legend

  void ResetSettings();
  void Plot(bool Mode3d) override;
  int GetHeight() const override { return Visible ? 80 * numbersymbols : 0; }
};

// A pie in each cell, whose sector shows the value as a share.
class TSymbollayer : public TBaseMaplayer {
 public:
  explicit TSymbollayer(TMapLayout& layout) : TBaseMaplayer(layout), legend(layout) {}

  TSymbollayerLegend legend;

  void ResetLayerSettings() override;
  void DrawLayer() override;

 private:
  void DrawGrid(int x, int y, float value);
};

}  // namespace quorvel
