#include "databasemanager/views/PropertyRows.h"

namespace quorvel {

bool IsReadOnly(const TQvDatabase& database, const tQuorDataItem* item) {
  return !item || database.ReadOnly || (item->IsSystemItem() && !DeveloperMode);
}

std::vector<PropertyRow> PropertyRows(const TQvDatabase& database, const tQuorDataItem* item) {
  std::vector<PropertyRow> rows;
  for (int pix = 0; item && pix < std::ssize(item->Kind().Properties); ++pix) {
    const tQuorPropertyDescriptor& property = item->Kind().Properties[pix];
    if (!property.Visible) continue;
    rows.push_back({pix, std::string(property.Name), item->GetDataString(pix), property.DataType == edtCHOICE,
                    Captions(IsReadOnly(database, item) ? "" : property.Choices)});
  }
  return rows;
}

void ChangeProperty(TQvDatabase& database, tQuorDataItem* item, int pix, const tPropertyValue& value) {
  if (IsReadOnly(database, item) || value == item->GetPropertyValue(pix)) return;
  item->SetPropertyValue(pix, value);
  database.NotifyClients();
}

}  // namespace quorvel
