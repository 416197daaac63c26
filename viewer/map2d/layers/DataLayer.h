#pragma once

#include "viewer/map2d/layers/DataLegend.h"
#include "viewer/map2d/layers/SpecialLayer.h"

namespace quorvel {

// A grid that is not drawn, for the layer calculator.
struct tHelperData {
  Field2<float> Data;
  std::string Name, VarName;
};

// A value for each cell, drawn as its colour.
class TDatalayer : public TBaseMaplayer {
 public:
  explicit TDatalayer(TMapLayout& layout);

  TDatalayerLegend Legend;
  const TSpeciallayer* assignedSpeciallayer = nullptr;
  tHelperData HelperData1, HelperData2;

  void ClearLayer() override;
  void ResetLayerSettings() override;
  void FindMinMax() override;  // also of the legend, which is fitted
  void DrawLayer() override;

  TColor GetDataColor(int x, int y) const { return Legend.GetStepColor(Data(x, y)); }
};

}  // namespace quorvel
