#pragma once

#include <string>
#include <vector>

#include "databasemanager/items/Database.h"

namespace quorvel {

// A line in the list of an item's properties.
struct PropertyRow {
  int pix;
  std::string name, value;
  bool isChoice;
  std::vector<std::string> pickList;  // of a choice, unless the item is read-only
};

bool IsReadOnly(const TQvDatabase& database, const tQuorDataItem* item);  // true without an item
std::vector<PropertyRow> PropertyRows(const TQvDatabase& database, const tQuorDataItem* item);

// Gives the property the value and tells the views, unless the item is read-only or has that value.
void ChangeProperty(TQvDatabase& database, tQuorDataItem* item, int pix, const tPropertyValue& value);

}  // namespace quorvel
