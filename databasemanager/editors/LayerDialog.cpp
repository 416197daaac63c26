#include "databasemanager/editors/LayerDialog.h"

#include "databasemanager/editors/ProfileDrawing.h"
#include "databasemanager/editors/SectionDrawings.h"

namespace quorvel {

namespace {

constexpr int FieldWidth = 70, SourceWidth = 220;

}  // namespace

LayerDialog::LayerDialog(const char* name, TQvDatabase& database, LayerSession& session)
    : Dialog(name, ("Edit " + session.Item.Collection().ItemDisplayName()).c_str()),
      session_(session),
      database_(database) {
  OnAccept = [this] { return Confirm(); };
}

QWidget* LayerDialog::Source(const char* name, const std::string& title, tQvCollectionID kind,
                             const std::string& hint) {
  auto* tree = Named(name, new TQvDataItemTree(database_, kind, {.PackageMode = true}));
  tree->FullExpand();
  tree->setDragEnabled(!session_.ReadOnly);
  tree->setMinimumWidth(SourceWidth);
  QWidget* note = session_.ReadOnly
                      ? WithRole("error", "This " + session_.Item.Collection().ItemDisplayName() + " is read only.")
                      : WithRole("note", hint);
  return Stack({WithRole("strong", title), tree, Row({Picture("info-circle", 16), note})});
}

QWidget* LayerDialog::LayerSource() {
  const tQuorItemsCollection& kind = session_.Item.Collection();
  const std::string layers = kind.SubItems()->ItemsDisplayName();
  return Source("QvDataItemTree1", layers, kind.Kind().LayerKind,
                "Drag " + layers + " onto the " + kind.ItemDisplayName());
}

QWidget* LayerDialog::AutoColour(const std::string& whichLayer) {
  const std::string caption =
      "Autoassign color from " + whichLayer + " " + session_.Item.Collection().SubItems()->ItemDisplayName();
  autoColour_ = Named("cbAutoColor", new QCheckBox(caption.c_str()));
  autoColour_->setChecked(session_.HasLayerColour());
  return autoColour_;
}

LayerPanel* LayerDialog::LayersPanel(const char* name, QSize smallest, LayerPanel::Draw draw) {
  return new LayerPanel(name, smallest, draw, session_.Item.Kind().LayerKind, [this](int layer, tQuorDataItem& item) {
    session_.DropOnLayer(layer, item);
    if (layer < std::ssize(thicknesses_)) thicknesses_[layer]->setText(session_.Text(ThicknessField(layer)).c_str());
    Refresh();
  });
}

QWidget* LayerDialog::Field(const char* name, const NumberField& number) {
  auto* edit = Named(name, new FilteredEdit(Keys::Real));
  edit->setFixedWidth(FieldWidth);
  edit->setEnabled(!session_.ReadOnly);
  edit->setText(session_.Text(number).c_str());
  const auto show = [this, edit](const std::string& text) {
    if (edit->text() != text.c_str()) edit->setText(text.c_str());
    Refresh();
  };
  connect(edit, &QLineEdit::textEdited,
          [this, number, show](const QString& text) { show(session_.Typed(number, text.toStdString())); });
  edit->OnExit = [this, number, show, edit] { show(session_.Left(number, edit->text().toStdString())); };
  return edit;
}

QWidget* LayerDialog::ThicknessFields() {
  for (const char* name : {"LabeledEdit1", "LabeledEdit2", "LabeledEdit3"})
    thicknesses_.push_back(static_cast<FilteredEdit*>(Field(name, ThicknessField(thicknesses_.size()))));
  return Row({thicknesses_[0], "m", Spring(), thicknesses_[1], "m", Spring(), thicknesses_[2], "m"});
}

void LayerDialog::SetLayerContent(Item content, QSize size) {
  SetContent({Growing(content.widget)}, {}, size);
  OkButton()->setEnabled(!session_.ReadOnly);
  findChild<QTreeWidget*>()->setFocus();  // a field that has the focus counts as left at the first click
  Refresh();
}

// Enter confirms from within a field, which is checked as if it had been left. The user sees what that corrects.
bool LayerDialog::Confirm() {
  if (auto* edit = dynamic_cast<FilteredEdit*>(focusWidget())) {
    const QString typed = edit->text();
    edit->OnExit();
    if (edit->text() != typed) return false;
  }
  session_.Accept(autoColour_ && autoColour_->isChecked());
  return true;
}

void LayerDialog::Refresh() {
  if (autoColour_) autoColour_->setEnabled(session_.CanTakeLayerColour());
  update();
}

TEditProfileDialog::TEditProfileDialog(TQvDatabase& database, LayerSession& session)
    : LayerDialog("TEditProfileDialog", database, session) {
  const auto& profile = static_cast<const tProfile&>(session.Item);
  QWidget* panel = LayersPanel("QvProfilePanel1", {320, 400}, [&profile](PanelSize size, int target, int underMouse) {
    return DrawProfile(size, profile, target, underMouse);
  });
  QWidget* left = Stack({WithRole("strong", "Profile"), panel, AutoColour("topmost")});
  SetLayerContent(Split(Qt::Horizontal, {left, LayerSource()}), {700, 600});
}

TEditWallDialog::TEditWallDialog(TQvDatabase& database, LayerSession& session)
    : LayerDialog("TEditWallDialog", database, session) {
  const auto& wall = static_cast<const tWall&>(session.Item);
  QWidget* panel =
      LayersPanel("QvWallPanel1", {400, 320}, [&wall](PanelSize size, int, int) { return DrawWall(size, wall); });
  QWidget* left = Stack({WithRole("strong", "Wall"), ThicknessFields(), panel, AutoColour("outer")});
  SetLayerContent(Split(Qt::Horizontal, {left, LayerSource()}), {780, 520});
}

}  // namespace quorvel
