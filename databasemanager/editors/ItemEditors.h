#pragma once

#include "databasemanager/editors/traffic/TrafficToolbox.h"
#include "databasemanager/items/Database.h"

namespace quorvel {

// Each opens the editor that fits and tells the views when it has changed the item. An item that may not be changed is
// only shown, or nothing happens.
void EditID(TQvDatabase& database, tQuorDataItem& item);
void EditName(TQvDatabase& database, tQuorDataItem& item);
void EditColour(TQvDatabase& database, tQuorDataItem& item);
void EditProperty(TQvDatabase& database, tQuorDataItem& item, int pix);
void EditLayers(TQvDatabase& database, tQuorDataItem& item);                            // of a layered item
void EditTraffic(TQvDatabase& database, tQuorDataItem& item, TrafficToolbox& toolbox);  // of a source

}  // namespace quorvel
