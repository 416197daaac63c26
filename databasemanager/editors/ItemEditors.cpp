#include "databasemanager/editors/ItemEditors.h"

#include "databasemanager/editors/LayerDialog.h"
#include "databasemanager/editors/SelectDialogs.h"
#include "databasemanager/editors/traffic/TrafficDialog.h"
#include "databasemanager/views/EditPropertyDialog.h"
#include "databasemanager/views/PropertyRows.h"
#include "windows/Theme.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

void EditValue(TQvDatabase& database, tQuorDataItem& item, int pix, const tQuorPropertyDescriptor& descriptor) {
  const bool readOnly = !descriptor.Editable || IsReadOnly(database, &item);
  if (const auto value = TEditPropertyDialog::Execute(descriptor, item.GetPropertyValue(pix), readOnly))
    ChangeProperty(database, &item, pix, *value);
}

// Identifier and name are called the same in all kinds.
void EditHead(TQvDatabase& database, tQuorDataItem& item, int pix, const char* name, const char* description) {
  tQuorPropertyDescriptor descriptor = item.Kind().Properties[pix];
  descriptor.Name = name;
  descriptor.Units = "Characters";
  descriptor.Description = description;
  EditValue(database, item, pix, descriptor);
}

void InSession(TQvDatabase& database, tQuorDataItem& item, void (*editor)(TQvDatabase&, LayerSession&)) {
  {
    LayerSession session(dynamic_cast<tQuorDataItemSandwich&>(item), !item.IsUserItem() && !DeveloperMode);
    editor(database, session);
  }
  if (item.Changed) database.NotifyClients();
}

template <class Editor>
void Run(TQvDatabase& database, LayerSession& session) {
  Editor(database, session).Run();
}

}  // namespace

void EditID(TQvDatabase& database, tQuorDataItem& item) {
  EditHead(database, item, IDProperty, "Database-ID", "Unique DatabaseID for the Item.");
}

void EditName(TQvDatabase& database, tQuorDataItem& item) {
  EditHead(database, item, NameProperty, "Description", "Short descritive name for the item.");
}

void EditColour(TQvDatabase& database, tQuorDataItem& item) {
  if (IsReadOnly(database, &item)) return;
  QColorDialog::setCustomColor(0, ToQColor(item.Color()));  // the way back after trying others
  const auto colour = User().ChooseColour(item.Color());
  if (!colour || colour == item.Color()) return;
  item.SetColor(*colour);
  database.NotifyClients();
}

void EditProperty(TQvDatabase& database, tQuorDataItem& item, int pix) {
  const tQuorPropertyDescriptor& descriptor = item.Kind().Properties[pix];
  switch (descriptor.SpecialGUIID) {
    case guiid_Default:
      return EditValue(database, item, pix, descriptor);
    case guiid_PlantLAD:
      return User().Tell(Severity::Information, "I require my own very special Plant-LAD-Profile Dialog!!!");
    case guiid_Plant3DLAD:
      return User().Tell(
          Severity::Information,
          "I require my own very special Plant3D-LAD-Profile Dialog to fill out a 3D Matrix with dimensions:" +
              SizeText(std::get<TLADMatrixDyn>(item.GetPropertyValue(pix))));
    case GUIID_SingleWallMaterial:
      return InSession(database, item, EditSingleWallMaterial);
    case GUIID_SimplePlant:
      return InSession(database, item, EditSimplePlant);
    case GUIID_Soil:
      return InSession(database, item, EditSoil);
  }
}

void EditLayers(TQvDatabase& database, tQuorDataItem& item) {
  switch (item.Kind().ID) {
    case qvProfiles:
      return InSession(database, item, Run<TEditProfileDialog>);
    case qvWalls:
      return InSession(database, item, Run<TEditWallDialog>);
    case qvGreenings:
      return InSession(database, item, Run<TEditGreeningDialog>);
    case qvSingleWalls:
      return InSession(database, item, EditSingleWallMaterial);
    default:
      return;
  }
}

void EditTraffic(TQvDatabase& database, tQuorDataItem& item, TrafficToolbox& toolbox) {
  auto* source = dynamic_cast<tSource*>(&item);
  if (IsReadOnly(database, source) || !TDlgTrafficEmission::execute(toolbox, *source)) return;
  source->Changed = true;
  database.NotifyClients();
}

}  // namespace quorvel
