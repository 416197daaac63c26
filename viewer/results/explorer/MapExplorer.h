#pragma once

#include "viewer/results/explorer/Exploration.h"
#include "viewer/results/filemap/DatafilemapGraphics.h"
#include "windows/Form.h"
#include "windows/tables/SheetView.h"

namespace quorvel {

// The window of the map explorer.
class TDlgMapExplorer : public ToolWindow {
 public:
  explicit TDlgMapExplorer(QWidget* owner = nullptr);

  // Opens it for a cell of the 2D map, with its row as the axis counts it, or for an element of the 3D scene.
  void startup(int i, int j, int k, int kind);

 private:
  QWidget* ElementGroup();
  QWidget* RangeGroup();
  QWidget* SheetGroup();
  Setting<int> AxisOfChosenVariable();
  bool Collect(GridElement picked);
  void SelectPalette();
  void FillVariableList();
  void RefreshDisplay();

  Exploration exploration_;
  Form form_;
  TDatafilemapGraphics* fileMap_ = new TDatafilemapGraphics(exploration_.fileMap);
  QScrollArea* days_ = Scrolling(fileMap_);
  QListWidget* clVariables = Named("clVariables", new QListWidget);
  SheetView* datavars_grid = Named("datavars_grid", new SheetView);
  Chart* chart_ = Named("Chart", new Chart);
};

}  // namespace quorvel
