#include "viewer/shell/mapcontrol/MapControl.h"

#include "common/text/Numbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/MapBitmap.h"
#include "viewer/shell/mapcontrol/pages/Pages.h"
#include "windows/Keyboard.h"
#include "windows/Theme.h"

namespace quorvel {
namespace {

constexpr int ZoomSteps = 20;
constexpr float ZoomRange = 5;

// The last position would give the factor 0.
float ZoomAt(int position) { return (ZoomSteps - std::min(position, ZoomSteps - 1)) * ZoomRange / ZoomSteps; }
int PositionOf(float zoom) { return RoundToWhole((1 - zoom / ZoomRange) * ZoomSteps); }

}  // namespace

TfrmMapControl::TfrmMapControl(TVistrelMap& map) : MapEditor(map) {
  setObjectName("TfrmMapControl");
  for (const auto pages : {IntroPages, LayoutPages, LayerPages, SpecialPages, ScenePages, FlowPages})
    for (const Item& page : pages(*this)) pc_mapControl->addWidget(page.widget);

  auto* update = Button(Command("btUpdate", "Update", "arrow-repeat", [this] { RefreshAllData(); }));
  auto* tools = Stack({Row({update, WithRole("note", "Right click selects/deselects ")}), ZoomPanel()});
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins({});
  layout->setSpacing(0);
  for (QWidget* panel : {tools, TreePanel()}) {
    panel->layout()->setContentsMargins(12, 0, 12, panel == tools ? 6 : 0);
    layout->addWidget(panel);
  }
  // Tree and pages share the height, unless the tree is folded away.
  pc_mapControl->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Ignored);
  layout->addWidget(pc_mapControl);

  Copy3DSettingstoGUI();
  CopySettingstoGUI();
  BuildMapTree();
}

QWidget* TfrmMapControl::ZoomPanel() {
  auto* slider = Named("tb_zoom", new QSlider(Qt::Horizontal));
  slider->setRange(1, ZoomSteps);
  slider->setPageStep(1);
  slider->setToolTip("Zoom");
  connect(slider, &QSlider::valueChanged, [this](int position) {
    if (ControlsReady) Attempt([&] { MainWindow().setzoom(ZoomAt(position)); });
  });
  Settings2D.BeforeFill.push_back([slider] {
    if (ZoomAt(slider->value()) != ZoomFactor) slider->setValue(PositionOf(ZoomFactor));
  });
  const auto step = [slider](const char* name, const char* caption, const char* icon, int steps) {
    return IconButton(Command(name, caption, icon, [=] { slider->setValue(slider->value() + steps); }));
  };
  return Row({step("bt_Zoomout", "-", "zoom-out", -1), slider, step("bt_Zoomin", "+", "zoom-in", 1)});
}

QWidget* TfrmMapControl::TreePanel() {
  tv_map->setHeaderHidden(true);
  tv_map->setRootIsDecorated(false);
  tv_map->setIndentation(16);
  tv_map->setContextMenuPolicy(Qt::CustomContextMenu);
  connect(tv_map, &QTreeWidget::itemSelectionChanged, this, &TfrmMapControl::ShowPageForSelectedNode);
  connect(tv_map, &QTreeWidget::customContextMenuRequested,
          [this](QPoint position) { Attempt([&] { ToggleLayerAtTreePos(position); }); });
  connect(tv_map, &QTreeWidget::itemChanged, [this](QTreeWidgetItem* item) {  // a click on its mark
    if (ControlsReady) Attempt([&] { ToggleTreeNodeFlag(item); });
  });
  Settings2D.BeforeFill.push_back([this] { SetTreeNodeStates(); });
  Settings3D.BeforeFill.push_back([this] { SetTreeNodeStates(); });
  return RollOut("Map Table of Content", {{tv_map}});
}

void TfrmMapControl::BuildMapTree() {
  const QScopedValueRollback guard(ControlsReady, false);
  tv_map->clear();
  nodes_ = MapTreeNodes(Map);
  std::vector<QTreeWidgetItem*> parents{tv_map->invisibleRootItem()};
  for (int index = 0; const MapTreeNode& node : nodes_) {
    parents.resize(node.depth + 1);
    auto* item = new QTreeWidgetItem(parents.back(), {node.caption});
    item->setData(0, Qt::UserRole, index++);
    if (node.icon) item->setIcon(0, Icon(node.icon));
    parents.push_back(item);
  }
  SetTreeNodeStates();
  tv_map->expandAll();
  tv_map->setCurrentItem(tv_map->topLevelItem(0));
}

const MapTreeNode& TfrmMapControl::NodeOf(const QTreeWidgetItem* item) const {
  return nodes_[item->data(0, Qt::UserRole).toInt()];
}

void TfrmMapControl::SetTreeNodeStates() {
  for (QTreeWidgetItemIterator item(tv_map); *item; ++item)
    if (const bool* visible = NodeOf(*item).visible) (*item)->setCheckState(0, *visible ? Qt::Checked : Qt::Unchecked);
}

void TfrmMapControl::ShowPageForSelectedNode() {
  for (const QTreeWidgetItem* item : tv_map->selectedItems())
    if (const char* page = NodeOf(item).page) pc_mapControl->setCurrentWidget(pc_mapControl->findChild<QWidget*>(page));
}

void TfrmMapControl::ToggleLayerAtTreePos(QPoint position) {
  QTreeWidgetItem* item = tv_map->itemAt(position);
  if (item && NodeOf(item).visible)
    ToggleTreeNodeFlag(item);
  else
    RefreshAllData();
}

void TfrmMapControl::ToggleTreeNodeFlag(QTreeWidgetItem* item) {
  bool& visible = *NodeOf(item).visible;
  const auto showMarks = qScopeGuard([this] {  // also when a page refuses a text and nothing has been switched
    const QScopedValueRollback guard(ControlsReady, false);
    SetTreeNodeStates();
  });
  Change([&] { visible = !visible; });
  tv_map->scrollToItem(item);
}

// "Update" is the default button.
void TfrmMapControl::keyPressEvent(QKeyEvent* event) {
  if (!IsEnter(*event)) return QWidget::keyPressEvent(event);
  Attempt([this] { RefreshAllData(); });
}

}  // namespace quorvel
