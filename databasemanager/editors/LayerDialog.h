#pragma once

#include <vector>

#include "databasemanager/editors/LayerPanel.h"
#include "databasemanager/editors/LayerSession.h"
#include "databasemanager/views/FilteredEdit.h"
#include "databasemanager/views/ItemTreeView.h"
#include "windows/Dialog.h"

namespace quorvel {

// What the editors of profiles, walls and greenings are made of.
class LayerDialog : public Dialog {
 protected:
  LayerDialog(const char* name, TQvDatabase& database, LayerSession& session);

  // A tree of the items that count in a kind, to drag from, under a title and above a hint.
  QWidget* Source(const char* name, const std::string& title, tQvCollectionID kind, const std::string& hint);
  // The same for the kind of the item's layers, and the box by which the item takes the colour of the first.
  QWidget* LayerSource();
  QWidget* AutoColour(const std::string& whichLayer);
  LayerPanel* LayersPanel(const char* name, QSize smallest, LayerPanel::Draw draw);
  QWidget* Field(const char* name, const NumberField& number);
  QWidget* ThicknessFields();

  void SetLayerContent(Item content, QSize size);

  LayerSession& session_;

 private:
  bool Confirm();
  void Refresh();

  TQvDatabase& database_;
  std::vector<FilteredEdit*> thicknesses_;
  QCheckBox* autoColour_ = nullptr;
};

class TEditProfileDialog : public LayerDialog {
 public:
  TEditProfileDialog(TQvDatabase& database, LayerSession& session);
};

class TEditWallDialog : public LayerDialog {
 public:
  TEditWallDialog(TQvDatabase& database, LayerSession& session);
};

class TEditGreeningDialog : public LayerDialog {
 public:
  TEditGreeningDialog(TQvDatabase& database, LayerSession& session);

 private:
  QWidget* PlantPart(QCheckBox* hasSubstrate);
  QWidget* SubstratePart();
  QWidget* GreeningProperties();
  QWidget* SubstrateProperties();
};

}  // namespace quorvel
