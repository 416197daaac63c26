#include "viewer/map2d/layers/DataLayer.h"

#include "viewer/map2d/page/Canvas.h"

namespace quorvel {

TDatalayer::TDatalayer(TMapLayout& layout) : TBaseMaplayer(layout), Legend(layout) {
  ResetLayerSettings();
  ClearLayer();
}

void TDatalayer::ClearLayer() {
  ClearGrid(Data);
  for (tHelperData* helper : {&HelperData1, &HelperData2}) {
    ClearGrid(helper->Data);
    helper->Name.clear();
    helper->VarName.clear();
  }
}

void TDatalayer::ResetLayerSettings() {
  Visible = true;
  Legend.ResetSettings();
}

void TDatalayer::FindMinMax() {
  const bool skipObstacles = Legend.ignorespecials && assignedSpeciallayer;
  FindMinMaxOf([&](int i, int j) {
    return !Legend.IsNoData(Data(i, j)) && !(skipObstacles && IsObstacleCode(assignedSpeciallayer->Data(i, j)));
  });
  Legend.FitTo(MinValue, MaxValue);
}

void TDatalayer::DrawLayer() {
  if (!Visible) return;
  FindMinMax();
  Field2<TColor> colors(Layout.x_grids, Layout.y_grids);
  for (int i = 0; i < Layout.x_grids; ++i) {
    for (int j = 0; j < Layout.y_grids; ++j) {
      const bool outside = !Layout.isinPlotarea(i, j);
      const bool drawn = !Legend.IsNoData(Data(i, j)) && (!outside || Layout.Drawgray);
      colors(i, j) = drawn ? Legend.GetStepColor(Data(i, j), outside) : clNone;
    }
  }
  Layout.mycanvas->Mode = Layout.DrawTransparent ? PenMode::Mask : PenMode::Copy;  // and stays so for the next layers
  Layout.mycanvas->FillCells(Layout.ColumnEdges(), Layout.RowEdges(), colors);
}

}  // namespace quorvel
