#include "viewer/shell/ribbon/ExplorerTab.h"

#include "viewer/base/ViewerGlobals.h"
#include "viewer/shell/MapCommands.h"
#include "viewer/shell/ribbon/CommandTabs.h"
#include "viewer/shell/ribbon/MaskMenu.h"
#include "viewer/shell/tools/HistogramWindow.h"

namespace quorvel {
namespace {

constexpr int FieldWidth = 88;

// Widths are fixed, or the ribbon would jump with every move of the mouse.
QLineEdit* ReadOutEdit(const char* name, const char* hint) {
  auto* edit = Named(name, new QLineEdit);
  edit->setFixedWidth(FieldWidth);
  edit->setReadOnly(true);
  edit->setToolTip(hint);
  edit->setStatusTip(hint);
  return edit;
}

QWidget* DeleteButton(const char* name, TBaseMaplayer& layer) {
  return IconButton(Command(name, "Delete the data of this layer", "trash", [&layer] { ClearMapLayer(layer); }));
}

}  // namespace

ExplorerTab::ExplorerTab(TQuor_mainform& window, MapCursor& cursor, MapView& view) : window_(window), cursor_(cursor) {
  using enum MapCursor::Value;
  const auto histogram = [&window](const char* name, LayerCode code) {
    return IconButton(Command(name, "Histogram of this layer", "bar-chart",
                              [&window, code] { window.Tool<TfrmHistogram>().BuildLayerHistogram(code); }));
  };
  helperMark_ = WithHint("The Datalayer contains additional data on the Helperlayers ", Picture("layers-half", 14));
  auto* data =
      LayerGroup("Data", {ValueEdit(Data, "E_data", "Value at cursor on Data Layer"), Named("helperMark", helperMark_)},
                 UnitLabel(Data, "l_datalayerunit"),
                 {DeleteButton("bt_DelDatalayer", map_.Datalayer), histogram("bt_HistoDatalayer", lcData)});
  auto* special =
      LayerGroup("Special", {ValueEdit(Special, "e_special", "Value at cursor on Special Layer")},
                 UnitLabel(Special, "l_specialName"), {DeleteButton("bt_DelSpeciallayer", map_.Speciallayer)});
  auto* vector =
      LayerGroup("Vector",
                 {ValueEdit(VectorU, "E_vecU", "Values at cursor on Vector Layers"),
                  ValueEdit(VectorV, "E_vecv", "Values at cursor on Vector Layers")},
                 UnitLabel(VectorU, "l_vectorlayerunit"), {DeleteButton("bt_DelVectorlayer", map_.Vectorlayer)});
  auto* contour =
      LayerGroup("Contour", {ValueEdit(Contour, "e_dataContour", "Value at cursor on Isoline Layer")},
                 UnitLabel(Contour, "l_contourlayerunit"),
                 {DeleteButton("bt_DelContourlayer", map_.Contourlayer), histogram("bt_HistoContourlayer", lcContour)});
  auto* symbol =
      LayerGroup("Symbol", {ValueEdit(Symbol, "e_symbol", "Value at cursor on Symbol Layer")},
                 UnitLabel(Symbol, "l_symbollayerunit"),
                 {DeleteButton("bt_DelSymbollayer", map_.Symbollayer), histogram("bt_HistoSymbollayer", lcSymbol)});
  E_facade = ReadOutEdit("E_facade", "Value at cursor on Facade");
  l_facadelayerunit = ElidedLabel("l_facadelayerunit");
  tb_viewfacade3d = Named("tb_viewfacade3d", LayerGroup("Facade 3D", {E_facade}, l_facadelayerunit,
                                                        {histogram("bt_HistoFacadelayer", lcFacade)}));
  auto *edit = EditGroup(), *mask = MaskGroup();
  Groups = {CursorGroup(view), data, special, vector, contour, symbol, tb_viewfacade3d, edit, mask};
  groups2D_ = {data, vector, contour, symbol, edit, mask};
}

QWidget* ExplorerTab::CursorGroup(MapView& view) {
  kooGrid = ElidedLabel("kooGrid");
  kooReal = ElidedLabel("kooReal");
  auto* position = Stack({kooGrid, kooReal});
  position->setFixedWidth(170);
  btShowGrids = Switch("btShowGrids", "Show grid center in map", "plus", [this](bool down) {
    map_.Maplayout.Showgrids = down;
    MapChanged = true;
    window_.Redrawmap();
  });
  auto* rectangle = Switch("sb_markgrid", "Show cursor position as rectangle", "bounding-box",
                           [&view](bool down) { view.ShowCursorRect = down; });
  return ToolGroup("Cursor", {Column({IconButton(btShowGrids), IconButton(rectangle)}), position});
}

QWidget* ExplorerTab::LayerGroup(const char* caption, const Items& fields, QLabel* unit, const Items& buttons) {
  auto* values = Stack({Row(fields), WithRole("note", unit)});
  return ToolGroup(caption, {values, Column(buttons)});
}

QLineEdit* ExplorerTab::ValueEdit(MapCursor::Value value, const char* name, const char* hint) {
  return edits_[value] = ReadOutEdit(name, hint);
}

QLabel* ExplorerTab::UnitLabel(MapCursor::Value value, const char* name) { return units_[value] = ElidedLabel(name); }

QWidget* ExplorerTab::EditGroup() {
  auto* apply = Command("bt_okedit", "Apply", "check2", [this] {
    MapCursor::Texts typed;
    std::ranges::transform(edits_, typed.begin(), [](QLineEdit* edit) { return edit->text().toStdString(); });
    cursor_.ApplyEditing(typed);
  });
  auto* cancel = Command("bt_canceledit", "Cancel", "x-lg", [this] {
    cursor_.Gonoediting();
    window_.Redrawmap();
  });
  for (QLineEdit* edit : edits_) QObject::connect(edit, &QLineEdit::returnPressed, apply, &QAction::trigger);
  editButtons_ = Column({Button(Hinted("Copy changes to map", apply)), Button(cancel)});
  l_editRemark = Named("l_editRemark", Note("Right-Click on map to edit"));
  auto* content = Column({l_editRemark, editButtons_});
  content->setFixedWidth(FieldWidth);
  return ToolGroup("Edit map", {content});
}

QWidget* ExplorerTab::MaskGroup() {
  auto* points = Switch("bt_EditSpecialMarkers", "Set/Unset points", "grid-3x3",
                        [this](bool down) { cursor_.TogglingMask = down; });
  bt_MarkSpecials = Switch("bt_MarkSpecials", "Show mask ", "eye", [this](bool down) {
    map_.Speciallayer.legend.showMask = down;
    MapChanged = true;
    window_.Redrawmap();
  });
  return ToolGroup("Mask", {Column({Button(points), Button(bt_MarkSpecials)}), MaskOperationsButton()});
}

void ExplorerTab::Refresh() {
  for (QWidget* group : groups2D_) group->setVisible(!map_.is3DMode);
  tb_viewfacade3d->setVisible(map_.is3DMode);
  helperMark_->setVisible(!map_.Datalayer.HelperData1.Name.empty());
  btShowGrids->setChecked(map_.Maplayout.Showgrids);
  bt_MarkSpecials->setChecked(map_.Speciallayer.legend.showMask);
  ShowPick({.caption = "Facade 3D"});
  ShowReadOut();
}

void ExplorerTab::ShowReadOut() {
  if (std::exchange(editing_, cursor_.EditingGrid) && editing_) return;  // the user is typing
  kooGrid->setText(cursor_.kooGrid.c_str());
  kooReal->setText(cursor_.kooReal.c_str());
  for (int n = 0; n < MapCursor::ValueCount; ++n) {
    edits_[n]->setText(cursor_.Values[n].c_str());
    edits_[n]->setEnabled(cursor_.CursorCell.has_value());
    edits_[n]->setReadOnly(!editing_);
    if (units_[n]) units_[n]->setText(cursor_.Units[n].c_str());
  }
  editButtons_->setVisible(editing_);
  l_editRemark->setVisible(!editing_);
}

void ExplorerTab::FocusDataValue() {
  edits_[MapCursor::Data]->setFocus();
  edits_[MapCursor::Data]->selectAll();
}

void ExplorerTab::ShowPick(const PickReadOut& pick) {
  kooGrid->setText(pick.kooGrid.c_str());
  kooReal->setText(pick.kooReal.c_str());
  E_facade->setText(pick.value.c_str());
  E_facade->setEnabled(!pick.value.empty());
  l_facadelayerunit->setText(pick.unit.c_str());
  tb_viewfacade3d->findChild<QLabel*>({}, Qt::FindDirectChildrenOnly)->setText(pick.caption.c_str());
}

}  // namespace quorvel
