#pragma once

#include <QtWidgets>

#include "viewer/shell/mapcontrol/MapEditor.h"
#include "viewer/shell/mapcontrol/MapTree.h"

namespace quorvel {

// The panel beside the map: the zoom, the parts of the map as a tree, and the settings of the selected part.
class TfrmMapControl : public QWidget, public MapEditor {
 public:
  explicit TfrmMapControl(TVistrelMap& map);

  void BuildMapTree();

 private:
  QWidget* ZoomPanel();
  QWidget* TreePanel();
  void ShowPageForSelectedNode();
  void ToggleLayerAtTreePos(QPoint position);
  void ToggleTreeNodeFlag(QTreeWidgetItem* item);
  void SetTreeNodeStates();
  const MapTreeNode& NodeOf(const QTreeWidgetItem* item) const;
  void keyPressEvent(QKeyEvent* event) override;

  std::vector<MapTreeNode> nodes_;
  QTreeWidget* tv_map = Named("tv_map", new QTreeWidget);
  QStackedWidget* pc_mapControl = Named("pc_mapControl", new QStackedWidget);
};

}  // namespace quorvel
