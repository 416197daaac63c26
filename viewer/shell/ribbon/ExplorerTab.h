#pragma once

#include "viewer/scene3d/render/Picking.h"
#include "viewer/shell/MainForm.h"
#include "viewer/shell/MapView.h"
#include "windows/Layout.h"

namespace quorvel {

// The ribbon's page "Map Explorer": the values under the mouse, layer by layer, grid editing and the mask.
class ExplorerTab {
 public:
  ExplorerTab(TQuor_mainform& window, MapCursor& cursor, MapView& view);

  void Refresh();                          // after the map has been replaced
  void ShowReadOut();                      // after the cursor has moved
  void ShowPick(const PickReadOut& pick);  // in a 3D map
  void FocusDataValue();                   // so that the user can type over it

  Items Groups;

 private:
  QWidget* CursorGroup(MapView& view);
  QWidget* LayerGroup(const char* caption, const Items& fields, QLabel* unit, const Items& buttons);
  QLineEdit* ValueEdit(MapCursor::Value value, const char* name, const char* hint);
  QLabel* UnitLabel(MapCursor::Value value, const char* name);
  QWidget* EditGroup();
  QWidget* MaskGroup();

  TQuor_mainform& window_;
  MapCursor& cursor_;
  TVistrelMap& map_ = *GlobalMap;
  bool editing_ = false;  // as last shown

  std::array<QLineEdit*, MapCursor::ValueCount> edits_{};
  std::array<QLabel*, MapCursor::ValueCount> units_{};
  QLabel *kooGrid, *kooReal, *l_facadelayerunit, *l_editRemark;
  QLineEdit* E_facade;
  QWidget *helperMark_, *editButtons_, *tb_viewfacade3d;
  QAction *btShowGrids, *bt_MarkSpecials;
  std::vector<QWidget*> groups2D_;
};

}  // namespace quorvel
