#include "databasemanager/editors/SelectDialogs.h"

#include "databasemanager/views/ItemTreeView.h"
#include "windows/Dialog.h"

namespace quorvel {

namespace {

struct Texts {
  const char *name, *caption, *header;
};

class SelectDialog : public Dialog {
 public:
  SelectDialog(const Texts& texts, TQvDatabase& database, tQvCollectionID kind, bool readOnly,
               const DialogButtons& buttons = {})
      : Dialog(texts.name, texts.caption), tree_(new TQvDataItemTree(database, kind, {.SortByItemID = false})) {
    tree_->setDragDropMode(QTreeView::NoDragDrop);
    tree_->setEditTriggers(QTreeView::NoEditTriggers);
    tree_->FullExpand();
    SetContent({Stack({texts.header, tree_})}, buttons, {420, 480});
    tree_->OnItemSelect = [this, readOnly] { OkButton()->setEnabled(!readOnly && tree_->Tree.SelectedItem()); };
    tree_->OnDblClick = [this] { OkButton()->click(); };
    tree_->OnItemSelect();
  }

  tQuorDataItem* Choose() { return Run() ? tree_->Tree.SelectedItem() : nullptr; }

 private:
  TQvDataItemTree* tree_;
};

}  // namespace

void EditSingleWallMaterial(TQvDatabase& database, LayerSession& singleWall) {
  SelectDialog dialog({"TEditSingleWallDialog", "Select Single Wall Material", "Select material for Single Wall"},
                      database, qvMaterials, singleWall.ReadOnly);
  tQuorDataItem* material = dialog.Choose();
  if (!material) return;
  singleWall.DropOnLayer(0, *material);
  singleWall.Item.SetColor(material->Color());
  singleWall.Accept();
}

void EditSimplePlant(TQvDatabase& database, LayerSession& greening) {
  SelectDialog dialog({"TEditSimplePlantDialog", "Select Plant for Greening", "Select Simple Plant for Greening"},
                      database, qvPlants, greening.ReadOnly);
  tQuorDataItem* plant = dialog.Choose();
  if (!plant) return;
  greening.DropPlant(*plant);
  greening.Accept();
}

void EditSoil(TQvDatabase& database, LayerSession& greening) {
  auto* remove = Named("btRemove", new QPushButton("Remove Substrate"));
  remove->setAutoDefault(false);
  SelectDialog dialog({"TEditSoilDialog", "Select Soil Substrate for Greening", "Select Soil Substrate for Greening"},
                      database, qvSoils, greening.ReadOnly, {.ok = "Set Substrate", .left = {remove}});
  QObject::connect(remove, &QPushButton::clicked, [&] {
    greening.SetHasSubstrate(false);
    greening.Accept();
    dialog.reject();  // no soil is chosen
  });
  const tQuorDataItem* soil = dialog.Choose();
  if (!soil) return;
  for (int layer = 0; layer < greening.Item.SubItemCount(); ++layer) greening.DropOnLayer(layer, *soil);
  greening.SetHasSubstrate(true);
  greening.Accept();
}

}  // namespace quorvel
