#pragma once

#include <string>

#include "databasemanager/views/ItemTree.h"

namespace quorvel {

// What a collection window says about its kind and about the object that is selected in its tree.

struct KindInfo {
  const char *title, *description;
};
KindInfo InfoOfKind(tQvCollectionID kind);

std::string StatusText(const ItemTree& tree);    // the file, with "*" while there are changes
std::string RemarkText(const ItemTree& tree);    // what can be done
std::string BasePageText(const ItemTree& tree);  // shown while no item is selected
std::string SaveCaption(const ItemTree& tree);   // of the command that writes the selected database to a file

}  // namespace quorvel
